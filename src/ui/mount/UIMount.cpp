/*
 * Draws the mount list and the panels of the selected mount from the role's records, the tables
 * and the bag, and turns taps into requests. Entering wires the buttons, builds the list and then
 * draws; a new selection, or one of the two registered events, draws again through showSelected. A
 * request changes nothing here by itself, so its effect shows when such an event arrives.
 * mIsFeeding picks the panel and what a tap on a slot does, and mRows must exist before the
 * selected mount is asked for.
 */
#include "src/ui/mount/UIMount.h"

#include <algorithm>

#include "src/rules/fight/FightingPower.h"
#include "src/state/bag/DTBag.h"
#include "src/state/growth/UIMountMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/AttributeRows.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/items/ItemDetail.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

namespace {

using Bonuses = std::vector<AttributeValue>;

constexpr int SlotsInPanel = 3;
// Slots 1 to 3 lie in the star panel and 4 to 6 in the feed panel. setUpButtons wires them in one
// run, so the two groups must stay adjacent.
constexpr int FirstStarSlot = 1;
constexpr int FirstFeedSlot = 4;

/// Without stars and levels for one that the role does not own.
MountRecord ownMount(int mountId) {
    const auto& owned = the<UIMountMgr>().mountData.all_mount;
    MountRecord mount = owned.contains(mountId) ? owned.at(mountId) : MountRecord();
    // Set for an unowned mount as well, because the star and level rows are looked up by this id.
    mount.mount_id = mountId;
    return mount;
}

// With star 2 and `further` 1 this asks for the row of star 3. Callers take null one step ahead as
// the top.
const MountStarRow* starRowOf(const MountRecord& mount, int further = 0) {
    return the<AttributeSources>().mountStarRow(mount.mount_id, mount.star + further);
}

const MountLevRow* levRowOf(const MountRecord& mount, int further = 0) {
    return the<AttributeSources>().mountLevRow(mount.mount_id, mount.lev + further);
}

template <class Row>
Bonuses bonusesOf(const Row* row) {
    return row ? row->add_property : Bonuses();
}

Bonuses allBonusesOf(const MountRecord& mount) {
    Bonuses all = bonusesOf(starRowOf(mount));
    std::ranges::copy(bonusesOf(levRowOf(mount)), std::back_inserter(all));
    return all;
}

/// What the next row of one track gives, and what the other track adds to those same attributes.
Bonuses togetherWith(const Bonuses& next, const Bonuses& other) {
    // If the next row gives attack 50 and the other track attack 30 and defence 20, the result is
    // attack 50 and attack 30. Defence does not change in this step; without the 30 the step would
    // look smaller than it is.
    Bonuses all = next;
    std::ranges::copy_if(other, std::back_inserter(all), [&](const AttributeValue& one) {
        return std::ranges::count(next, one.attribute, &AttributeValue::attribute) > 0;
    });
    return all;
}

void fillMountRow(Widget& row, const MountRow& mount) {
    setPicture(&row, "img_ico", "res/mount/ui/" + mount.mount_ui_pic + ".png");
    const MountStarRow* next = starRowOf(ownMount(mount.mount_id), 1);
    // Progress is towards the next star, measured by the first item of its cost. At the top star,
    // or for a cost without items, both counts are 0.
    const bool hasCost = next != nullptr && !next->up_cost.items.empty();
    const int needed = hasCost ? next->up_cost.items.front().count : 0;
    const int held =
        hasCost ? the<DTBag>().getItemCountByItemID(next->up_cost.items.front().id) : 0;
    setText(&row, "lb_progress", fractionText(held, needed));
    partOf<LoadingBar>(&row, "pb_level")->setPercent(percentOf(held, needed));
}

/// The three slots from `first` on, each tagged with its item. Food has no count that is needed.
void setPropItems(const Node* root, int first, const std::vector<ItemCount>& items) {
    const DTBag& bag = the<DTBag>();
    for (int index = 0; index < SlotsInPanel; ++index) {
        const std::string number = std::to_string(first + index);
        Picture* const slot = partOf<Picture>(root, "img_prop_" + number);
        slot->setVisible(index < std::ssize(items));
        if (!slot->isVisible()) continue;
        const auto [id, needed] = items[index];
        // The tap handler from setUpButtons reads the item back from this tag.
        slot->setTag(id);
        slot->setPicture(bag.getQualityTexture(id));
        setPicture(slot, "img_propIco_" + number, bag.getIcon(id));
        showItemName(slot, "lb_propName_" + number, id);
        Text& count = *partOf<Text>(slot, "lb_propCount_" + number);
        const int held = bag.getItemCountByItemID(id);
        if (first == FirstFeedSlot) {
            count.setText("*" + std::to_string(held));
        } else {
            showHeldOfNeeded(count, held, needed);
        }
    }
}

}  // namespace

void UIMount::onEnter() {
    UIBase::onEnter();
    setUpButtons();
    setUpList();
    showSelected();
    // The bag counts too, as rows and slots show how many items are held.
    for (const char* event : {UIMountMgr::UPDATED, DTBag::GRID_CHANGED}) {
        the<NotifyMgr>().reg(event, callback<&UIMount::updateMountData>(this));
    }
}

void UIMount::setUpButtons() {
    // The selection is looked up at the tap, not while wiring, when mRows is still empty. Without
    // a selected mount the tap does nothing.
    const auto aboutMount = [this](const std::string& button, auto request) {
        whenTapped(button, [this, request] {
            if (const MountRow* row = selectedMount()) request(the<UIMountMgr>(), row->mount_id);
        });
    };
    whenTapped("btn_back", [this] { close(); });
    whenTapped("btn_upLevel", [this] {
        mIsFeeding = !mIsFeeding;
        showSelected();
    });
    aboutMount("btn_show", [](UIMountMgr& mounts, int id) {
        if (mounts.mountData.cur_mount_id == id) {
            mounts.sendMountRest(id);
        } else {
            mounts.sendMountUse(id);
        }
    });
    aboutMount("btn_upStar", [](UIMountMgr& mounts, int id) {
        // Star 0 stands for a mount not yet activated, in line with the button's title in setStar.
        if (ownMount(id).star == 0) {
            mounts.sendActiveMount(id);
        } else {
            mounts.sendMountStarUp(id);
        }
    });
    for (int number = FirstStarSlot; number < FirstFeedSlot + SlotsInPanel; ++number) {
        Widget* const slot = widget("img_prop_" + std::to_string(number));
        slot->setTouchEnabled(true);
        // Whoever taps twice feeds twice.
        addCallBackToGUIButton(slot, [this](Widget& tapped) {
            const int id = static_cast<int>(tapped.tag());
            // In the star panel a tap explains the item; in the feed panel it sends the item as
            // food for the selected mount.
            if (!mIsFeeding) {
                showItem({.item = {.itemID = id}});
            } else if (const MountRow* row = selectedMount()) {
                the<UIMountMgr>().sendMountLevUp(row->mount_id, id);
            }
        });
    }
}

void UIMount::setUpList() {
    mRows.emplace(*widget<ListView>("lv_mount"), *loadPart("res/ui/UIMount_Item.json"),
                  [](Widget& row, RowList::Id id, int) {
                      fillMountRow(row, *the<Tables>().TB_mount.find(static_cast<int>(id)));
                  });
    mRows->whenSelected([this](RowList::Id) { showSelected(); }, "img_on");
    std::vector<RowList::Id> ids;
    for (const MountRow* row : UIMountMgr::getTBMountFoProfession(the<DTRole>().profession)) {
        ids.push_back(row->mount_id);
    }
    mRows->show(ids);
    // Without a first selection both panels would stay hidden until the player picks a row.
    if (!ids.empty()) mRows->select(ids.front());
}

const MountRow* UIMount::selectedMount() const {
    return the<Tables>().TB_mount.find(static_cast<int>(mRows->selected().value_or(0)));
}

void UIMount::updateMountData() {
    mRows->refresh();
    showSelected();
}

void UIMount::showSelected() {
    const MountRow* row = selectedMount();
    const MountRecord mount = ownMount(row ? row->mount_id : 0);
    // Names the panel that a tap leads to, not the one on show.
    widget<Button>("btn_upLevel")->setTitle(mIsFeeding ? "升星" : "培养");
    widget("p_upStar")->setVisible(row != nullptr && !mIsFeeding);
    widget("p_feed")->setVisible(row != nullptr && mIsFeeding);
    setLabel(mount);
    if (row == nullptr) return;
    setText(root, "lb_mount_name", row->name);
    if (mIsFeeding) {
        setFeed(mount);
    } else {
        setStar(mount);
    }
    setPanel(row->mount_ui_pic);
    setShowBtn(*row, mount);
}

void UIMount::setLabel(const MountRecord& mount) {
    // The next row of the track on show, plus what the other track gives already. At the top of
    // the track this is empty.
    const Bonuses next =
        mIsFeeding ? togetherWith(bonusesOf(levRowOf(mount, 1)), bonusesOf(starRowOf(mount)))
                   : togetherWith(bonusesOf(starRowOf(mount, 1)), bonusesOf(levRowOf(mount)));
    showAttributeRows(root, attributeSteps(allBonusesOf(mount), next, "_"));
}

void UIMount::setStar(const MountRecord& mount) {
    showStarRow(root, "img_star_", [&](int star) { return star <= mount.star; });
    // starRowOf adds the mount's own star again: at star 2, slot 5 passes 3 and so asks for row 5.
    showStarRow(root, "img_star_s_",
                [&](int star) { return starRowOf(mount, star - mount.star) != nullptr; });
    const MountStarRow* next = starRowOf(mount, 1);
    Button* const button = widget<Button>("btn_upStar");
    setBtnState(button, next != nullptr);
    button->setTitle(next == nullptr ? "满星" : mount.star == 0 ? "激活" : "升星");
    widget("lb_gold")->setVisible(next != nullptr);
    setText(root, "lb_gold_count", next ? std::to_string(next->up_cost.money) : "");
    setPropItems(root, FirstStarSlot, next ? next->up_cost.items : std::vector<ItemCount>());
}

void UIMount::setFeed(const MountRecord& mount) {
    setText(root, "lb_level", mount.lev);
    setText(root, "lb_fighting",
            the<FightingPower>().getFighting(
                the<AttributeMgr>().format_add_Attribute(allBonusesOf(mount))));
    // Experience is measured against the next level's row; without one the text is MAX and the bar
    // full.
    const MountLevRow* next = levRowOf(mount, 1);
    setText(root, "lb_Progress", next ? fractionText(mount.exp, next->up_exp) : "MAX");
    widget<LoadingBar>("pb_progress")
        ->setPercent(next ? percentOf(static_cast<double>(mount.exp), next->up_exp) : 100);
    setPropItems(root, FirstFeedSlot, next ? next->up_cost : std::vector<ItemCount>());
    widget("labFeedHint")->setVisible(next != nullptr);
}

void UIMount::setPanel(const std::string& picture) {
    // The name is stored and compared in one step. Redrawing the same mount leaves its figure
    // alone, or its animation would restart with each change in the bag.
    if (std::exchange(mShownPicture, picture) == picture) return;
    Widget* const holder = widget("p_mount");
    holder->removeAllChildren();
    const auto figure =
        createArmature("res/mount/ui/" + picture + "/" + picture + ".export", picture);
    if (!figure) return;
    figure->setPosition({holder->contentSize().width / 2, 0});
    figure->play("", Armature::Loop::Forever);
    holder->addChild(figure);
}

void UIMount::setShowBtn(const MountRow& row, const MountRecord& mount) {
    const MountData& mounts = the<UIMountMgr>().mountData;
    const bool isRidden = mounts.cur_mount_id == row.mount_id;
    // ownMount yields a record for an unowned mount too, so ownership is checked apart from the
    // stars. With use_star 3 and star 2 the button is disabled and its title names the 3 stars; a
    // ridden mount keeps it enabled for the rest request.
    const bool mayRide = mounts.all_mount.contains(row.mount_id) && mount.star >= row.use_star;
    Button* const button = widget<Button>("btn_show");
    setBtnState(button, isRidden || mayRide);
    button->setTitle(isRidden  ? "休息"
                     : mayRide ? "骑乘"
                               : "骑乘(" + std::to_string(row.use_star) + "星)");
}

}  // namespace game
