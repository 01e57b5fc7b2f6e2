/*
 * Fills one character sheet from either of two sources: the live `DTRole`, or a copy of another
 * player's description. Whether `mOther` holds a value decides between them, and `shownRole` hides
 * the choice from the code that needs only the common record. Only the own sheet registers for
 * notifications, and these redraw the worn pieces and the labels from the caches.
 */
#include "src/ui/character/UIRole.h"

#include <cmath>

#include "src/rules/growth/Experience.h"
#include "src/rules/growth/GuildRules.h"
#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/social/ChatText.h"
#include "src/ui/bag/BagActions.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lists/ScrollArrows.h"
#include "src/ui/items/ItemDetail.h"
#include "src/ui/items/UIBagMoney.h"

namespace game {

using namespace engine;

namespace {

constexpr std::pair<const char*, Attr> SheetAttributes[] = {
    {"labPhys", Attr::physicalAttack},
    {"labMagic", Attr::magicAttack},
    {"labPhysAbs", Attr::physicalAbsorb},
    {"labMagAbs", Attr::magicAbsorb},
    {"labCrit", Attr::crit},
    {"labToughness", Attr::toughness},
    {"labHitTar", Attr::hitTarget},
    {"labElusion", Attr::elusion},
    {"labHP", Attr::maxHp},
    {"labFatal", Attr::fatal},
};

/// "123" for 123.9; "12%" and "12.5%".
std::string sheetValue(Attr key, double value) {
    // The key's type decides both the rounding and the form of the text: a percentage of 12.46 is
    // rounded to 12.5, other values lose their fraction, and anything below 0 is shown as 0.
    const int type = the<AttributeMgr>().getValueTypeByKey(key);
    const bool isPercent = type == AttributeRow::ValueTypeIs::percentage;
    value = std::max(value, 0.0);
    return amountText(type, isPercent ? std::round(value * 10) / 10 : std::floor(value));
}

/// Of another player the server may not tell it.
std::string guildOf(const RoleRecord& role) {
    if (!role.mGuildName.empty()) return tamed(role.mGuildName, LongestGuildName);
    // A guild id without a name means that he is in a guild which is not known here; only id 0
    // means none.
    return role.guildID == 0 ? "[未加入公会]" : "[不详]";
}

}  // namespace

UIRole::UIRole(const Value& arguments) {
    const DTRole& own = the<DTRole>();
    const std::int64_t playerId = arguments["playerId"].whole(own.mPlayerID);
    if (playerId == own.mPlayerID) return;
    // `mOtherPlayer` may still describe somebody else. Then the sheet starts from an empty record
    // that carries just the id asked for, rather than showing the wrong man's data.
    const bool isDescribed = own.mOtherPlayer && own.mOtherPlayer->playerId == playerId;
    mOther = isDescribed ? *own.mOtherPlayer : OtherPlayer();
    mOther->playerId = playerId;
}

const RoleRecord& UIRole::shownRole() const {
    // `DTRole` is itself a `RoleRecord`, so both branches give a reference and nothing is copied.
    return mOther ? mOther->record : the<DTRole>();
}

void UIRole::onEnter() {
    UIBase::onEnter();
    tellGuide();
    updateLabel();
    whenTapped("btnReturn", [this] { close(); });
    const RoleRecord& role = shownRole();
    setPicture(root, "imgHero", role.getProfessionTexture());
    mHero.emplace(*widget("hero"));
    if (const auto* hero = the<Tables>().TB_createRole.find(role.profession)) {
        mHero->show(hero->armature, {.scale = 1.45});
    }
    mWorn.emplace(root, "btnBody", [this](int slot) { onBodySlot(slot); });
    mWorn->show(role.mBodyGrid);
    setUpDetails();
    // What follows is for the own sheet alone. `onRoleChanged` reads `DTRole` directly and uses
    // `mWorn`, so it may be registered only here, after `mWorn` has been made.
    if (mOther) return;
    UIBagMoney::addTo(*this);
    the<NotifyMgr>().reg(DTRole::POWER_CHANGED, callback<&UIRole::updateFighting>(this));
    for (const char* event : {DTRole::CHANGED, DTRole::WORN}) {
        the<NotifyMgr>().reg(event, callback<&UIRole::onRoleChanged>(this));
    }
}

void UIRole::updateLabel() {
    const RoleRecord& role = shownRole();
    setText(root, "role_name", role.name);
    setText(root, "role_level", "Lv." + std::to_string(role.mLevel));
    setText(root, "labPlayerID", mOther ? mOther->playerId : the<DTRole>().mPlayerID);
    setText(root, "labZhanLi", mOther ? mOther->fighting : getCurrentFighting());
    setText(root, "labProfession", role.getProfessionStr());
    setText(root, "labUnion", guildOf(role));
    showExperience();
    showAttributes();
}

void UIRole::showExperience() {
    const RoleRecord& role = shownRole();
    // The table holds running totals, and the bar wants the part within this level. With 1000 at
    // the end of the level before, 1500 at the end of this one and 1200 gained, it shows 200 /
    // 500; with 1700 it stays at 500 / 500.
    const std::int64_t begin = experienceAtEndOf(role.profession, role.mLevel - 1).value_or(0);
    const std::int64_t span = experienceAtEndOf(role.profession, role.mLevel).value_or(0) - begin;
    // At the last level it goes on growing.
    const std::int64_t gained = std::min(role.exp - begin, span);
    setText(root, "labEXP", std::to_string(gained) + " / " + std::to_string(span));
    widget<LoadingBar>("barEXP")->setPercent(
        percentOf(static_cast<double>(gained), static_cast<double>(span)));
}

void UIRole::showAttributes() {
    // Fetched once, so that all labels come from the same set of values.
    const FinalAttributeMap values = mOther ? mOther->attribute : getCurrentPlayerStaticAttribute();
    for (const auto& [label, key] : SheetAttributes) {
        setText(root, label, sheetValue(key, values[key]));
    }
}

void UIRole::onRoleChanged() {
    mWorn->show(the<DTRole>().mBodyGrid);
    updateLabel();
}

void UIRole::setUpDetails() {
    showScrollArrows(*widget<ScrollView>("role_scr_details"), *widget("role_img_arrowsup"),
                     *widget("role_img_arrowsdown"));
}

void UIRole::onBodySlot(int slot) {
    const ItemRecord* item = shownRole().getBodyItem(slot);
    // A slot can hold a record whose count is 0; it counts as empty.
    if (item == nullptr || item->itemCount <= 0) return;
    if (mOther) {
        // Another player's piece is passed as a record, while the own one is named by its slot.
        showItem({.mode = ItemMode::LOOKUPOTHER, .item = *item});
    } else {
        showWornItem(slot, ItemMode::LOOKUP);
    }
}

}  // namespace game
