#pragma once

#include <string>

#include "engine/scene/Node.h"

namespace game {

/// The landscape behind the login and the role screens: mountains that slowly drift against each
/// other, mist between them, and whatever the season lets fall.
class CliffView : public engine::Node {
public:
    /// What lies nearest: the cliff with the wanderer on it, or the ledge that a role stands on.
    enum class Front { Cliff, Ledge };

    explicit CliffView(Front front);

private:
    /// `sway` is how far the layer moves to either side, in `seconds` there and back.
    void addLayer(const std::string& name, float sway, double seconds);
};

}  // namespace game
