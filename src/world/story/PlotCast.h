#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/Node.h"

namespace engine {
class Sprite;
}

namespace game {

class Entity;
struct PlotAction;
struct PlotActor;
struct PlotEffect;
struct PlotIcon;
struct PlotMove;

/// The actors of one cut-scene on the running map, and what its rows tell them to do. An order for
/// somebody who is not there does nothing.
class PlotCast : public engine::Owner {
public:
    /// His entity id is "npc" and the row's number.
    void addEntity(const PlotActor& actor);
    /// Its entity id is "EFFECTPlOT" and the row's number. It leaves by itself unless it loops.
    void playEffects(const PlotEffect& effect);
    void removeEntity(const std::string& entityId);
    void moveEntity(const PlotMove& move, double seconds);
    /// `onCue` is called from within the movement's frame "specialPlay".
    void playAction(const PlotAction& action, std::function<void()> onCue);
    /// On the bone "dagu" of an effect: a picture, "$2" for the hero's second skill, or none.
    void addIconOnEntity(const PlotIcon& icon);

    /// The hero's victory figure makes room for actors, also when it comes after them.
    void hideVictoryFigure() const;
    /// All who were added leave, and the victory figure is back.
    void dismiss();

private:
    Entity* engage(Entity* actor);

    std::vector<std::string> rolePool;
    std::map<std::string, engine::Weak<engine::Sprite>> mIcons;
    bool mHasShownPeople = false;
};

}  // namespace game
