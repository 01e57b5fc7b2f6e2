#pragma once

#include <string>
#include <vector>

#include "src/base/NotifyMgr.h"
#include "src/ui/skills/SkillFacts.h"
#include "src/ui/skills/SkillKeys.h"
#include "src/world/resources/FigureLoan.h"

namespace game {

class Player;
class PreviewStage;

/// The part of the skill screen that shows a skill being done: the model plays the blows of its
/// `Section` one after the other, and the key of each lights up in a row below. Figures load in
/// the background, so a skill may begin a moment after it was asked for, and only the latest does.
class SkillPreview : public engine::Owner {
public:
    /// Sets up the stage in the screen's layout. The model comes when its figure has loaded.
    explicit SkillPreview(const engine::Node* root);

    /// Fills the key row for that skill; none empties it.
    void selectSkillPlayinfo(const SkilldataRow* skill);
    /// Plays what the key row shows from its first blow, if it is an active skill. One that is
    /// being cast goes on.
    void playSkillAnimation(const SkillLevRow& skill);
    /// Ends what is playing or loading; the model stands at home again.
    void setRoleRestore();

    /// None while it loads.
    Player* role() const { return mRole.get(); }

private:
    void createRole();
    void playPart();
    void skillEndCallBack(const NotifyEvent& event);
    void showKey(KeyLook look);
    void removeSkillcomPonents();

    engine::Node& mKeyRow;
    PreviewStage* mStage = nullptr;
    engine::Point mHome;
    engine::Weak<Player> mRole;
    FigureLoan mFigures;

    std::vector<std::string> skillCombineIds;
    std::string skillCombineImgs;
    /// The part that is playing, from 0; none at rest and while figures load.
    std::optional<std::size_t> mPart;
    /// Counts the resets, by which a load knows that it is too late.
    int mTurn = 0;
};

}  // namespace game
