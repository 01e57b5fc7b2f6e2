/*
 * Builds each notice as a node, puts it at the base of the stack and lets a timed action raise,
 * fade and remove it. tipsCellTable runs from the oldest line to the newest and must agree with
 * the children, so removal goes through drop. A line's node is pushed by newer lines, while its
 * frame carries the animation.
 */
#include "src/ui/notices/UIRoleTips.h"

#include <algorithm>

#include "engine/base/Services.h"
#include "engine/layout/Layouts.h"
#include "engine/scene/Actions.h"
#include "engine/widget/RichText.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

constexpr std::size_t MostLines = 4;
constexpr float ObtainWidth = 290;
constexpr float FontSize = 20;
constexpr float FrameMargin = 30;
constexpr float MostWidth = 400;

}  // namespace

void UIRoleTips::onEnter() {
    if (mCell) return;
    mCell =
        the<Layouts>().load("res/ui/UIRoleTipsCell/UIRoleTipsCell.export", Layouts::Form::Binary);
}

UIRoleTips::Line UIRoleTips::makeLine(const std::vector<TipLine>& notice) const {
    if (mIsObtainItemMode) {
        auto layer = make<Node>();
        auto text = game::makeLine(notice, FontSize);
        // Measured before the box makes the text wrap, so the growth can be told afterwards. A 24
        // high line that wraps to 48 takes 20 + 24 = 44 of room.
        const float oneLine = text->contentSize().height;
        text->setBox({ObtainWidth, 0});
        text->setOutline(2);
        // What wraps grows upwards from the base, where the next notice will stand.
        text->setAnchor({0.5f, 0});
        text->setPosition({0, -oneLine / 2});
        layer->addChild(text);
        return {layer, layer.get(), 20 + text->contentSize().height - oneLine};
    }
    // Without the model the line has no node, and setRoleTips gives up on it.
    if (!mCell) return {};
    const auto cell = mCell->clone();
    Node* frame = partOf(cell.get(), "tipsFrame");
    const auto text = game::makeLine(notice, FontSize);
    const float oneLine = text->contentSize().height;
    if (text->contentSize().width > MostWidth) text->setBox({MostWidth, 0});
    const Size words = text->contentSize();
    const float growth = words.height - oneLine;
    frame->setContentSize({words.width + 2 * FrameMargin, frame->contentSize().height + growth});
    frame->setY(frame->y() + growth / 2);
    addCentred(*frame, text, 1);
    return {cell, frame, frame->contentSize().height, frame->y()};
}

void UIRoleTips::setRoleTips(const std::vector<TipLine>& notice, double seconds) {
    std::string words;
    for (const TipLine& run : notice) words += run.text;
    const auto said = std::ranges::find(tipsCellTable, words, &Line::words);
    // In obtain mode node and frame are the same, so restarting a line there would throw it back
    // to the base.
    const bool isRefusal =
        !mIsObtainItemMode && !notice.empty() && notice.back().color == colors::Red;
    if (said != tipsCellTable.end() && isRefusal) return stay(*said, seconds);

    if (tipsCellTable.size() == MostLines) drop(tipsCellTable.front().node.get());
    Line line = makeLine(notice);
    if (!line.node) return;
    line.words = words;
    for (const Line& older : tipsCellTable) older.node->setY(older.node->y() + line.room);
    // The fade runs on the frame, and the text inside has to fade with it.
    line.frame->setCascading(true);
    stay(line, seconds);
    addChild(line.node);
    tipsCellTable.push_back(std::move(line));
}

float UIRoleTips::height() const {
    if (tipsCellTable.empty()) return 0;
    const Line& oldest = tipsCellTable.front();
    // The oldest line has been pushed by the rest: three lines of room 40, starting at 0, put it
    // at 80 and give 120.
    return oldest.node->y() + oldest.room;
}

void UIRoleTips::setWaiting(bool isWaiting) {
    setVisible(!isWaiting);
    // Pausing the frame halts its running sequence, so a hidden line keeps the time it has left.
    for (const Line& line : tipsCellTable) isWaiting ? line.frame->pause() : line.frame->resume();
}

void UIRoleTips::stay(const Line& line, double seconds) {
    constexpr double RiseSeconds = 0.8;
    constexpr float Rise = 60;
    // A repeated refusal may be half risen and faded, so the old sequence is stopped and place and
    // opacity are restored before the new one begins.
    line.frame->stopAllActions();
    line.frame->setY(line.restY);
    line.frame->setOpacity(255);
    line.frame->runAction(
        act::sequence(act::wait(seconds),
                      act::together(act::moveBy(RiseSeconds, {0, Rise}), act::fadeOut(RiseSeconds)),
                      act::call([this, node = line.node.get()] { drop(node); })));
}

void UIRoleTips::drop(Node* node) {
    // The table lets go first; the parent still holds the node until removeChild.
    std::erase_if(tipsCellTable, [node](const Line& line) { return line.node.get() == node; });
    removeChild(node);
}

}  // namespace game
