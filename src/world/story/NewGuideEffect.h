#pragma once

#include <memory>
#include <string>

#include "engine/scene/Node.h"

namespace game {

struct GuideEffect;
struct GuideMark;

/// A mark of the guide on the ground of a fight: where to walk, or what to break. It is drawn among
/// the entities by its depth, but is none of them and takes no part in anything.
class NewGuideEffect : public engine::Node {
public:
    explicit NewGuideEffect(const GuideMark& mark);
};

/// The figure of a mark or of the pointer, playing; an empty node when there is no such figure.
std::shared_ptr<engine::Node> makeGuideFigure(const GuideEffect& effect, double quarterTurns);
/// The slip of paper that says what a mark or the pointer means, with its middle at `place`.
std::shared_ptr<engine::Node> makeGuideLabel(const std::string& text, engine::Point place);

}  // namespace game
