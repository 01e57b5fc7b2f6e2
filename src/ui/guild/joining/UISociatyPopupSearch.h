#pragma once

#include "src/ui/stack/UIPanel.h"

namespace game {

/// A box over the list of guilds that asks for a name to search.
class UISociatyPopupSearch : public UIPanel {
public:
    explicit UISociatyPopupSearch(std::function<void(const std::string& name)> search)
        : mSearch(std::move(search)) {}

protected:
    void onEnter() override;

private:
    const std::function<void(const std::string&)> mSearch;
};

}  // namespace game
