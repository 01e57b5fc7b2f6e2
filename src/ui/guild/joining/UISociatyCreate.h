#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// Founds a guild: shows what that costs and checks the name. The server takes the costs.
class UISociatyCreate : public UIPanel {
protected:
    void onEnter() override;

private:
    void createSociaty(const std::string& name);
    void onAnswer(const std::string& name, const engine::Value& answer);
};

}  // namespace game
