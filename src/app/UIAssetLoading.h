#pragma once

#include <string>

#include "engine/scene/Node.h"

namespace engine {
class Widget;
}

namespace game {

/// Shows how far the resources have been brought up to date, before the game proper begins.
class UIAssetLoading : public engine::Node {
public:
    /// Shows it and starts the update.
    static void create();

    void setString(const std::string& text);
    void setProgress(int percent);

protected:
    void onEnter() override;

private:
    engine::Widget* root = nullptr;
};

}  // namespace game
