/*
 * Draws spoken lines, interludes and colour flashes for a cut-scene, and also serves as a simple
 * talk window for an NPC. The three ways of speaking all end in say, which differs only by which
 * side has a portrait. npcDialogue reuses ask for its line and adds one button through offer. Two
 * flags separate the uses: one closes the window on a touch, the other decides whether touches
 * stop here.
 */
#include "src/ui/story/PlotDialogue.h"

#include <array>

#include "src/base/NumberHelpers.h"
#include "src/tables/Tables.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/story/PlotMgr.h"
#include "src/world/story/PlotText.h"

namespace game {

using namespace engine;

namespace {

/// By an NPC's `functionType`.
constexpr std::array PlainTalkScreens = {"",           "",         "UISmithy",   "UIPet",
                                         "UIHeroBook", "UIUpDown", "UITollgate", "UITollgate"};

/// How far a line stands off the middle, away from whoever speaks it.
constexpr float PastPortrait = 140;

// Clamped before narrowing, since 256 would otherwise wrap to 0.
std::uint8_t channelOf(int value) {
    return static_cast<std::uint8_t>(std::clamp(value, 0, 255));
}

}  // namespace

void PlotDialogue::onEnter() {
    UIBase::onEnter();
    target = widget<Panel>("flash");
}

bool PlotDialogue::onTouch(const Touch& touch) {
    // Only the start of a touch closes the talk, so moving or lifting the finger does not close it
    // again.
    if (mIsNpcTalk && touch.phase == TouchPhase::Began) close();
    return mTakesTouches;
}

void PlotDialogue::ask(const std::string& speaker, const std::string& line) {
    say(PlotMgr::getHalfIconPath(speaker), "", line);
}

void PlotDialogue::answer(const std::string& speaker, const std::string& line) {
    say("", PlotMgr::getHalfIconPath(speaker), line);
}

void PlotDialogue::aside(const std::string& line) {
    say("", "", line);
}

void PlotDialogue::say(const std::string& left, const std::string& right, const std::string& line) {
    for (const auto& [name, portrait] : {std::pair{"icon1", left}, {"icon2", right}}) {
        widget<Picture>(name)->setPicture(portrait);
        widget(name)->setVisible(!portrait.empty());
    }
    auto* words = widget<Text>("DlgText");
    words->setText(plotLine(line));
    // With a background 800 wide, a speaker on the left puts the line at 540, one on the right at
    // 260, and an aside at 400.
    words->setX(widget("DialogueBg")->contentSize().width / 2 + (left.empty() ? 0 : PastPortrait) -
                (right.empty() ? 0 : PastPortrait));
    setDialogueBgVisible(true);
}

void PlotDialogue::interlude(const PlotInterlude& interlude) {
    // The spoken line gives way to the interlude; the next say shows it again without clearing the
    // interlude.
    setDialogueBgVisible(false);
    setText(root, "interludeTf", plotInterlude(interlude.text));
    widget("interludeBg")->setOpacity(interlude.opacity);
}

void PlotDialogue::changerRenderTexture(const PlotFlash& flash) {
    target->setBackground({channelOf(flash.red), channelOf(flash.green), channelOf(flash.blue)},
                          255);
    // A fade still running would go on setting the opacity alongside the new one.
    target->stopAllActions();
    target->runAction(act::fadeTo(flash.seconds, flash.opacity));
}

void PlotDialogue::setDialogueBgVisible(bool isVisible) {
    widget("DialogueBg")->setVisible(isVisible);
}

void PlotDialogue::npcDialogue(const Value& message) {
    const Value& talk = message["p"];
    const std::string speaker = talk["npc_id"].text();
    mIsNpcTalk = true;
    // A message with both functionType and task is treated as a function talk.
    if (talk.has("functionType")) {
        ask(speaker, talk["text"].text());
        // A number outside the table falls back to 0, whose name is empty, so the button then only
        // closes the talk. Number 2 opens UISmithy.
        const int function =
            wholeIn(talk["functionType"], 0, std::ssize(PlainTalkScreens) - 1).value_or(0);
        offer("buyBtnSure", [this, screen = std::string(PlainTalkScreens[function])] {
            close();
            if (!screen.empty()) the<UIMgr>().openByType(screen);
        });
    } else if (talk.has("task")) {
        ask(speaker, talk["task"]["name"].text());
        const Value& quest = talk["task"]["quest"];
        // Only an explicit false means that the quest can be accepted; any other status offers to
        // submit it.
        const bool isOffered = quest["quest_status"] == Value(false);
        // Built now and captured by value, because the tap comes after this call and must not
        // refer to the message.
        const Value request =
            Value::table({{"npc_id", talk["npc_id"]}, {"quest_id", quest["quest_id"]}});
        offer(isOffered ? "btn00" : "btn01", [this, isOffered, request] {
            send(isOffered ? protocolno::COMMON_SCENE_ACCEPT_NPC_QUEST
                           : protocolno::COMMON_SCENE_SUBMIT_NPC_QUEST,
                 request);
        });
    }
}

/// The button's three pictures are numbered behind `pictures`.
void PlotDialogue::offer(const std::string& pictures, std::function<void()> deed) {
    // For "btn00" the files are btn001.png, btn002.png and btn003.png.
    const std::string stem = "res/ui/Plot/" + pictures;
    auto* button = widget<Button>("FunBtn");
    button->setPictures(stem + "1.png", stem + "2.png", stem + "3.png");
    button->setVisible(true);
    addCallBackToGUIButton(button, [deed = std::move(deed)](Widget&) { deed(); });
}

}  // namespace game
