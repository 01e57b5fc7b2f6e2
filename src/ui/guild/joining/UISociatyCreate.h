#pragma once

#include "src/ui/common/UIPanel.h"

namespace game {

/// Founds a guild: shows what that costs, checks the name, and on success puts the members' screen
/// in the place of the one it is a part of. The server takes the costs.
class UISociatyCreate : public UIPanel {
public:
    explicit UISociatyCreate(UIBase& screen) : mScreen(screen) {}

protected:
    void onEnter() override;

private:
    void createSociaty(const std::string& name);
    void onAnswer(const engine::Value& answer);

    UIBase& mScreen;
};

}  // namespace game
