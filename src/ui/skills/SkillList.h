#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/widget/ListView.h"

namespace game {

/// The list of the skill screen: a row for each skill, and below them the ultimates as tiles, three
/// abreast. Both are copies of the two faces in "UISkillItem.json", and are tagged with their
/// class.
class SkillList {
public:
    /// `tapped` hears the class of the item that the player has selected.
    SkillList(const engine::Node* root, std::function<void(int skillClass)> tapped);
    SkillList(const SkillList&) = delete;

    /// These classes in place of all others, from the top and with the first row selected.
    void show(const std::vector<int>& rows, const std::vector<int>& tiles = {});
    /// Writes every item anew from what the role knows and owns now.
    void refresh();

private:
    std::shared_ptr<engine::Widget> makeItem(const char* face, int skillClass);
    void onItemTouch(int skillClass, engine::TouchPhase phase);
    /// Frames the selected item, and the one under a finger.
    void showFrames(int pressed = 0);

    engine::ListView& mList;
    const float mWidth;
    const std::shared_ptr<engine::Widget> mFaces;
    const std::function<void(int)> mTapped;
    std::map<int, engine::Widget*> mItems;
    int mSelected = 0;
};

}  // namespace game
