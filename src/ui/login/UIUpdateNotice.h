#pragma once

#include <string>

#include "src/ui/stack/UIBase.h"

namespace game {

/// What the operator has to say about a new version.
class UIUpdateNotice : public UIBase {
public:
    explicit UIUpdateNotice(std::string notice)
        : UIBase("res/ui/UIUpdateNotice.json"), mNotice(std::move(notice)) {}

protected:
    void onEnter() override;

private:
    const std::string mNotice;
};

}  // namespace game
