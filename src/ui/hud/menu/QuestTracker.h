#pragma once

#include "engine/scene/Node.h"

namespace engine {
class Button;
class Widget;
}  // namespace engine

namespace game {

struct PlotQuestRow;

/// What a tap on the tracker asks for.
class QuestErrands {
public:
    virtual ~QuestErrands() = default;
    virtual void sendTaskAccept(int questId) = 0;
    /// The tracker takes no further tap until it is told `setBtnEnabled`.
    virtual void sendTaskFinish(int questId) = 0;
    virtual void goTask(int questId) = 0;
};

/// The part of the menu that names the next quest and does with one tap what that needs: accept it,
/// go there, hand it in. It glows when the quest is done, and a hand points new players to it.
class QuestTracker : public engine::Owner {
public:
    /// From this level on there is no hand.
    static constexpr int LIMIT_EFFECT_LEVEL = 8;
    // Of the glow and the hand, among the children of the layout.
    static constexpr int CompleteEffectTag = 776;
    static constexpr int PointerTag = 777;

    explicit QuestTracker(engine::Widget& layout);
    /// Shows the present quest, and follows quests and level from now on.
    void start();

    void setBtnEnabled(bool isEnabled);
    /// Nothing once the hand is gone.
    void showPointer(bool isShown);

private:
    /// Shows the quest that the cache names, or that there is none left.
    void initTrackInfo();
    void onRoleChanged() {
        showLimit();
        checkIfShowEffect();
    }
    void checkIfShowEffect();
    void showNoQuest();
    /// The level that it is lacking, if any.
    void showLimit();
    void onTapped();
    void runLastTask();
    /// Whether the quest needs a higher level to be taken.
    bool taskLimit() const;
    void showCompleteEffect(bool isShown);
    void addEffect(const char* figure, int tag, engine::Point offset, int z);

    engine::Widget& mLayout;
    engine::Button& rightUp_btn;
    const PlotQuestRow* lastTaskData = nullptr;
};

}  // namespace game
