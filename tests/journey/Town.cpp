/*
 * Plays the errands in town through the same taps a person would make, and judges them by what has
 * changed in the bag, the role or the scene. `callOn` walks to somebody and opens his counter; the
 * others start from that open screen. Whetstones have to be bought before `whetWeapon` can use
 * them up.
 */
#include "tests/journey/Town.h"

#include "engine/play/Seen.h"
#include "src/state/bag/DTBag.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/role/Npc.h"
#include "src/world/scene/SceneMgr.h"
#include "tests/journey/Growing.h"
#include "tests/journey/Pastimes.h"
#include "tests/journey/Sight.h"

namespace journey {

namespace {

constexpr int Whetstone = 14010001;
constexpr int Snack = 14000001;

// The cast relies on everything listed as NPC being an `Npc`.
Entity* personHere(int personId) {
    for (Entity* person : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::NPC)) {
        if (static_cast<const Npc*>(person)->npcId == personId) return person;
    }
    return nullptr;
}

bool buy(Hands& hands, int itemId, int count) {
    const int held = the<DTBag>().getItemCountByItemID(itemId);
    hands.follow("tap text " + the<DTBag>().getName(itemId));
    hands.tap("action");
    // The first piece needs no tap, so three whetstones take two taps on `btnAdd`. With 2 held
    // before, only exactly 5 afterwards counts as bought.
    for (int more = 1; more < count; ++more) hands.tap("btnAdd");
    hands.tap("btnSure");
    return the<DTBag>().getItemCountByItemID(itemId) == held + count;
}

}  // namespace

bool standsHere(int personId) {
    return personHere(personId) != nullptr;
}

void callOn(Hands& hands, int personId) {
    constexpr float WithinEarshot = 120;
    // Further up he would walk into a door.
    constexpr float MiddleOfStreet = 100;
    constexpr int MostStrides = 600;
    // Looks the person up afresh at each use, because the game runs on between strides and he or
    // the hero may be gone by then.
    const auto person = [personId]() -> Entity& {
        if (hero() == nullptr || !standsHere(personId)) throw Stuck("there is nobody to call on");
        return *personHere(personId);
    };
    // Only the distance sideways counts, and 120 exactly is near enough.
    for (int strides = 0; std::abs(person().x() - hero()->x()) > WithinEarshot; ++strides) {
        if (strides == MostStrides) throw Stuck("he can't get to " + std::to_string(personId));
        hands.walkTowards({person().x(), MiddleOfStreet});
    }
    // He has to stand still before the tap, which aims at the middle of the person's box: one from
    // 100 with width 40 is tapped at 120.
    hands.steer({});
    hands.wait(1);
    const engine::Rect body = AnimationBoxMgr::getWorldBoxs(person()).at(0);
    hands.tap(engine::Point{body.x + body.width / 2, body.y + body.height / 2});
    hands.wait(2);
    // The ferryman shows his map without a word.
    if (topScreen() != "UINpcDialogue") return;
    hands.follow("tap text " + the<Tables>().TB_npc.find(std::to_string(personId))->functionDesc);
}

bool buyWhetstones(Hands& hands) {
    return buy(hands, Whetstone, 3);
}

bool whetWeapon(Hands& hands) {
    // An empty slot counts as level 0.
    const auto level = [] { return role().getBodyItem(1) ? role().getBodyItem(1)->itemStr : 0; };
    const int before = level();
    hands.tap("btnBody1");
    hands.tap("CheckBox1");
    hands.tap("btnAutoStr");
    // Whether the stones run out or the wait does makes no difference here; the weapon's level
    // decides.
    hands.waitUntil([] { return the<DTBag>().getItemCountByItemID(Whetstone) == 0; }, 30);
    hands.wait(3);
    hands.tap("btnClose");
    return level() > before;
}

bool dine(Hands& hands) {
    if (!buy(hands, Snack, 1)) return false;
    hands.closeScreen();
    tapInMenu(hands, "beibao");
    const auto stamina = role().energy;
    return useItem(hands, Snack) && role().energy > stamina;
}

bool takeFerry(Hands& hands) {
    const int here = the<SceneMgr>().getSceneId();
    // Leaves the loop with the first town that isn't this one, so later rows are never tried. The
    // hero is asked for too, since there is none between two maps.
    for (const WorldMapRow& town : the<Tables>().TB_worldMap) {
        if (town.id == here) continue;
        hands.tap(town.townIcon);
        hands.agree();
        return hands.waitUntil([&] { return the<SceneMgr>().getSceneId() == town.id && hero(); });
    }
    return false;
}

}  // namespace journey
