/*
 * Lists the ways to obtain an item, each with a button that leads there or a word on when it
 * opens. The constructor turns the sources in the item's table rows into `Way` values, and
 * `onEnter` hands these to the list, which fills one row for each. Story levels, elite levels and
 * synthesis are built by functions of their own; the other ways come from one fixed table. Whether
 * a way is open is settled at construction, and the rows show that moment.
 */
#include "src/ui/items/UIBagGetMethodProfile.h"

#include <array>
#include <map>

#include "src/rules/quests/QuestRules.h"
#include "src/state/bag/DTBag.h"
#include "src/state/challenges/DTPVP.h"
#include "src/state/challenges/EliteMgr.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/role/DTRole.h"
#include "src/state/service/CacheMall.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

using Way = UIBagGetMethodProfile::Way;

using Kind = ItemSource::WayIs;

/// A place that has one name for every item.
struct FixedWay {
    const char* name;
    /// The button of the main menu that has to be unlocked, if any.
    std::string menuKey;
    std::function<void(int itemId)> go;
    // The hero's level from which it is open. With 0 none is asked, and the hint comes from the
    // menu button instead.
    int level = 0;
};

std::function<void(int)> opening(const char* screen) {
    // The name is kept as a bare pointer, so it must outlive the function, as the string literals
    // in `fixedWays` do.
    return [screen](int) {
        the<UIMgr>().makeRoomFor(screen);
        the<UIMgr>().openByType(screen);
    };
}

void goToArena(int) {
    the<UIMgr>().makeRoomFor("UIPVP");
    the<DTPVP>().sendGetPlayers();
}

void goToMall(int itemId) {
    the<UIMgr>().makeRoomFor("UIShopGold");
    // The mall opens with the answer to this request, so the room for it is made beforehand.
    the<CacheMall>().sendGetGoods(itemId);
}

const std::map<int, FixedWay>& fixedWays() {
    // Static, so that the entries stay in place: `wayTo` keeps a reference to one of them inside
    // its callback.
    static const std::map<int, FixedWay> ways = {
        {Kind::worldEvents, {"世界事件", "shijieshijian", opening("UIWorldEvent")}},
        {Kind::labyrinth, {"迷宫", "dixiamigong", opening("UILabyrinth")}},
        {Kind::dailyQuests, {"日常任务", "", opening("UITask"), 32}},
        {Kind::lottery, {"在线翻牌", "fanpai", opening("UIOnlineTrunCard")}},
        {Kind::mall, {"商城", "shangcheng", goToMall}},
        {Kind::arena, {"竞技场", "jingjichang", goToArena}},
        {Kind::worldBosses, {"世界BOSS", "shijieboss", opening("UIWorldBoss")}},
        {Kind::signIn, {"每日签到", "qiandao", opening("UISign")}},
        {Kind::teamCopies, {"多人副本", "duorenfuben", opening("UIteamRoom")}},
        {Kind::dailyGoals, {"目标", "", opening("UIEveryDayTask")}},
    };
    return ways;
}

bool isUnlocked(const std::string& menuKey) {
    return menuKey.empty() || the<OpenIconMgr>().checkIfInOpenList(menuKey);
}

std::string chapterWord(int chapterId) {
    static constexpr std::array words = {"序章",   "第一章", "第二章", "第三章", "第四章", "第五章",
                                         "第六章", "第七章", "第八章", "第九章", "第十章"};
    const GamecharpterRow* chapter = the<Tables>().TB_gamecharpter.find(chapterId);
    if (chapter == nullptr) return "";
    // Text that is no number gives -1 and, like a number above 10, is shown as it stands. The text
    // 3 becomes 第三章, and 0 the prologue, 序章.
    const std::int64_t number = Value(chapter->charpterNum).whole(-1);
    return number >= 0 && number < std::ssize(words) ? words[number] : chapter->charpterNum;
}

void goToStoryLevel(int levelId) {
    const DoorRow* door = the<CacheFuben>().getDoorDataByFubenID(levelId);
    if (door == nullptr) return;
    Value chapters = Value::list({});
    for (const int chapter : door->charpterList) chapters.append(chapter);
    the<UIMgr>().makeRoomFor("UITollgate");
    the<UIMgr>().openByType("UITollgate",
                            Value::table({{"chapters", chapters}, {"level", levelId}}));
}

Way storyWay(int levelId) {
    const GamelevelRow* level = the<Tables>().TB_gamelevel.find(levelId);
    // An unknown level still gets its row, with the bare name and the other fields as `Way` itself
    // sets them.
    if (level == nullptr) return {"主线副本"};
    std::string name = "主线副本·" + chapterWord(level->belongChapterId);
    if (!level->fubenName.empty()) name += "·" + level->fubenName;
    // Picks the reason to show while it is closed, the level first. If 25 is needed, a hero of 20
    // reads about the level, while one of 30 is told to finish the chapter before.
    const bool isOfLevel = the<DTRole>().mLevel >= level->needRoleLevel;
    return {name, the<CacheFuben>().isOpen(levelId), [levelId] { goToStoryLevel(levelId); },
            isOfLevel ? "通关前一章后开启" : levelAhead(level->needRoleLevel)};
}

Way eliteWay(int levelId) {
    const CreamlevelRow* level = the<Tables>().TB_creamlevel.find(levelId);
    const auto* chapter =
        level ? the<Tables>().TB_creamchapter.find(level->belongChapterId) : nullptr;
    // This covers a missing level too, since its chapter is then never looked up. Below, both rows
    // can be read without a test.
    if (chapter == nullptr) return {"精英副本"};
    return {"精英副本·" + chapter->chapterName + "·" + level->fubenName,
            the<DTRole>().mLevel >= level->needLevel,
            [levelId] {
                the<UIMgr>().makeRoomFor("UIEliteCopy");
                the<EliteMgr>().goToEliteLevel(levelId);
            },
            levelAhead(level->needLevel)};
}

Way synthesisWay(int itemId) {
    // Open at any level, so it carries no hint. The screen is given the item's id as its argument.
    return {"合成", true, [itemId] {
                the<UIMgr>().makeRoomFor("UIHeCheng");
                the<UIMgr>().openByType("UIHeCheng", itemId);
            }};
}

void fillWay(Widget& row, const Way& way) {
    setText(&row, "lbMethodName", way.name);
    Button* const button = partOf<Button>(&row, "btnGo");
    setBtnState(button, way.isOpen);
    setText(&row, "lbWhenOpen", way.whenOpen)->setVisible(!way.isOpen);
    if (way.isOpen) {
        // The callback takes its own copy of `go` and so does not lean on the `Way` that was
        // passed in. A closed way gets no callback, only another title.
        addCallBackToGUIButton(button, [go = way.go](Widget&) { go(); });
    } else {
        button->setTitle("未开启");
    }
}

}  // namespace

Way UIBagGetMethodProfile::wayTo(const ItemSource& source, int itemId) {
    // These three need the source's target or the item itself and have no entry in `fixedWays`, so
    // they are settled before the lookup.
    if (source.way == Kind::level) return storyWay(source.target);
    if (source.way == Kind::eliteLevel) return eliteWay(source.target);
    if (source.way == Kind::synthesis) return synthesisWay(itemId);
    const auto found = fixedWays().find(source.way);
    if (found == fixedWays().end()) return {};
    const FixedWay& way = found->second;
    // A way with a level of its own is explained by that level: the daily quests, at 32, have no
    // menu key to ask about.
    std::string whenOpen =
        way.level > 0 ? levelAhead(way.level) : the<OpenIconMgr>().whenOpen(way.menuKey);
    std::erase(whenOpen, '\n');
    // The key and the level must both allow it; an empty key and a level of 0 each pass.
    return {way.name, isUnlocked(way.menuKey) && the<DTRole>().mLevel >= way.level,
            [&way, itemId] { way.go(itemId); }, whenOpen};
}

UIBagGetMethodProfile::UIBagGetMethodProfile(int itemId) {
    // Takes a row of either table, as both have the same list of sources. An id found in neither
    // adds nothing, and `mWays` stays empty.
    const auto addWays = [this, itemId](const auto* row) {
        if (row == nullptr) return;
        for (const ItemSource& source : row->fubenIdAdd) mWays.push_back(wayTo(source, itemId));
    };
    addWays(the<DTBag>().isEquip(itemId));
    addWays(the<DTBag>().isProps(itemId));
}

void UIBagGetMethodProfile::onEnter() {
    UIPanel::onEnter();
    the<NewGuideMgr>().checkIfOpenGuide(getType());
    // Rows are filled by their index into `mWays`, which must therefore be complete by now and
    // stay unchanged while the list is shown.
    mRows.emplace(*widget<ListView>("ListView_way"), *widget("way_item_model"),
                  [this](Widget& row, RowList::Id, int index) { fillWay(row, mWays[index]); });
    mRows->showCount(mWays.size());
    widget("labNoWays")->setVisible(mWays.empty());
}

}  // namespace game
