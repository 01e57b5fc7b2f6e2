/*
 * Shows what a person says, together with links built from the server's answer. The constructor
 * first drops quests that the tables lack, so later code can count and list the rest as they are.
 * `onEnter` then takes one of three paths: plain words, the world map at once, or words with a
 * list of links sized to its content. A tapped link closes the window and runs its deed, which for
 * the person's own screen goes through `openFunction` to `openDestination`.
 */
#include "src/ui/people/UINpcDialogue.h"

#include <algorithm>
#include <array>

#include "src/base/NumberHelpers.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/ColouredText.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/people/UIFindNpc.h"
#include "src/ui/quests/Destinations.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/story/PlotMgr.h"

namespace game {

using namespace engine;

namespace {

/// By `functionType`, from 1.
constexpr std::array NpcScreens = {"UIShop",
                                   "UISmithy",
                                   "UIPet",
                                   "UIHeroBook",
                                   "UIPVP",
                                   "UIPVP",
                                   "UITollgate",
                                   "UISkill",
                                   "UIBag",
                                   "UIShopGold",
                                   "UISociatyWithoutJoin",
                                   "UISociatyAlreadyJoin",
                                   "UIWorldMap"};
/// Opens at once, without a word.
constexpr int WorldMapFunction = 13;
// Decides the tag in `addQuestLink`: 16009999 is still marked as a main quest, 16010000 is the
// first side quest.
constexpr int FirstSideQuest = 16010000;
constexpr float LinkTextSize = 25;
/// More have to be scrolled to.
constexpr std::size_t LinksInSight = 5;

/// Without quests that the tables do not know, for `UITask` has none of them either.
Value withKnownQuests(Value talk) {
    Value known = Value::list({});
    for (const auto& [place, quest] : talk["task"].entries()) {
        if (the<Tables>().TB_plotQuest.has(whole(quest["quest_id"]))) known.append(quest);
    }
    return talk.set("task", known);
}

}  // namespace

// The filtering happens here because `mTalk` is const and can't be changed afterwards.
UINpcDialogue::UINpcDialogue(Value talk)
    : UIBase("res/ui/NPCDialogue.json"), mTalk(withKnownQuests(std::move(talk))) {}

void UINpcDialogue::onEnter() {
    UIBase::onEnter();
    constexpr double ReadingSeconds = 1.5;
    // For the first 1.5 seconds `mIsRead` stays false, and a touch that closes the window in that
    // time makes `onTouch` hold back a quick second tap as well.
    runAction(act::sequence(act::wait(ReadingSeconds), act::call([this] { mIsRead = true; })));
    const std::string npcId = mTalk["npc_id"].text();
    const int function = whole(mTalk["functionType"]);
    widget<Picture>("halfIcon")->setPicture(PlotMgr::getHalfIconPath(npcId));
    // The count is taken after unknown quests were dropped, so a person whose quests are all
    // unknown and who keeps no screen just speaks. The list of links isn't filled or shown on this
    // path.
    if (function == 0 && mTalk["task"].size() == 0) {
        setText(root, "dialogueText", mTalk["text"].text());
        return;
    }
    // This comes before the links are built, so quests of such a person aren't listed.
    if (function == WorldMapFunction) {
        close();
        return openFunction(function);
    }

    const NpcRow* npc = the<Tables>().TB_npc.find(npcId);
    setText(root, "dialogueText", npc ? npc->talkDesc : "");
    for (const auto& [place, quest] : mTalk["task"].entries()) addQuestLink(quest);
    // Function 1 is found at place 0, `UIShop`. Function 0 has no place, so a person with quests
    // alone gets no link of his own.
    if (indexIn(Value(function), NpcScreens)) {
        addLink("#0xFFA500" + mTalk["text"].text() + "（点击进入）", npc ? npc->funIconPath : "",
                [this, function] { openFunction(function); });
    }

    auto* links = widget<ListView>("links");
    // The list is as high as its links, up to five. If a link is 40 high and the margin is 10, the
    // pitch is 50: two links make 100, and seven make 250 with two left to scroll to.
    const float pitch = widget("link")->contentSize().height + links->itemMargin();
    const auto shown = static_cast<float>(std::min(links->items().size(), LinksInSight));
    links->setContentSize({links->contentSize().width, pitch * shown});
    // A position refers to the anchor, so the share of the height below it is added to keep the
    // lower edge on `linksFoot`. With an anchor of 0.5 and a height of 250 the list is placed 125
    // above the foot and grows upwards.
    links->setPosition(widget("linksFoot")->position() +
                       Point{0, pitch * shown * links->anchor().y});
    links->setVisible(true);
}

bool UINpcDialogue::onTouch(const Touch& touch) {
    // Closing at the first phase means that the later phases of the same touch do nothing here.
    if (touch.phase != TouchPhase::Began) return true;
    close();
    if (!mIsRead) the<Touches>().missSecondTap(UIFindNpc::TalkingPace);
    return true;
}

void UINpcDialogue::addQuestLink(const Value& quest) {
    const int id = whole(quest["quest_id"]);
    // Exactly `false` means that the quest can be taken, in red; each other value is shown in
    // green as ready to hand in.
    const bool isOffered = quest["quest_status"] == Value(false);
    const std::string colour = isOffered ? "#0xFF0000" : "#0x009100";
    // The colour codes stand inside the text and hold until the next one: tag and ending share the
    // colour of the state, and the name between them is pale yellow.
    addLink(colour + (id < FirstSideQuest ? "[主线]" : "[支线]") + "#0xFFFFE0" +
                quest["name"].text() + colour + (isOffered ? "[可接]" : "[完成]"),
            "res/icon/npc/quest.png", [id] { the<UIMgr>().openByType("UITask", id); });
}

void UINpcDialogue::addLink(const std::string& colouredText, const std::string& icon,
                            std::function<void()> deed) {
    // `link` is the pattern for each row and isn't put into the list itself. `onEnter` measures
    // the same widget for the pitch, so its height must fit the rows.
    const std::shared_ptr<Widget> link = widget("link")->clone();
    link->setVisible(true);
    partOf<Picture>(link.get(), "point4")->setPicture(icon);
    fillRow(*partOf(link.get(), "words"), {createRichTextByString(colouredText, LinkTextSize)});
    // The deed is moved into the callback because it runs at a later tap, long after this call has
    // returned.
    addCallBackToGUIButton(link.get(), [this, deed = std::move(deed)](Widget&) {
        close();
        deed();
    });
    widget<ListView>("links")->append(link);
}

void UINpcDialogue::openFunction(int function) const {
    const auto place = indexIn(Value(function), NpcScreens);
    if (!place) return;
    std::string type = NpcScreens[*place];
    Value arguments;
    if (type.starts_with("UISociaty")) {
        // Functions 11 and 12 both end here, and the role's present `guildID` decides between the
        // two screens, whichever number the server sent.
        type = the<DTRole>().guildID > 0 ? "UISociatyAlreadyJoin" : "UISociatyWithoutJoin";
    } else if (type == "UIShop") {
        // The server's `shop_id` has several uses: a shop's id here, the chapters for `UITollgate`
        // and the page for `UISkill`. Other screens are opened with empty arguments.
        arguments = Value::table({{"shop_id", mTalk["shop_id"]}, {"npc_id", mTalk["npc_id"]}});
    } else if (type == "UITollgate") {
        arguments = Value::table({{"chapters", mTalk["shop_id"]}});
    } else if (type == "UISkill") {
        arguments = Value::table({{"page", mTalk["shop_id"]}});
    }
    openDestination(type, arguments);
}

}  // namespace game
