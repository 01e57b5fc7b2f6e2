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

}  // namespace

UIRoleTips::Line UIRoleTips::makeLine(const std::vector<TipLine>& notice) const {
    if (mIsObtainItemMode) {
        auto layer = make<Node>();
        auto text = game::makeLine(notice, FontSize);
        const float oneLine = text->contentSize().height;
        text->setBox({ObtainWidth, 0});
        text->setOutline(2);
        // What wraps grows upwards from the base, where the next notice will stand.
        text->setAnchor({0.5f, 0});
        text->setPosition({0, -oneLine / 2});
        layer->addChild(text);
        return {layer, layer.get(), 20 + text->contentSize().height - oneLine};
    }
    auto cell =
        the<Layouts>().load("res/ui/UIRoleTipsCell/UIRoleTipsCell.export", Layouts::Form::Binary);
    Node* frame = findNodeByName(cell.get(), "tipsFrame");
    const Node* place = findNodeByName(cell.get(), "cell_txtPos");
    if (frame == nullptr || place == nullptr) return {};
    auto text = game::makeLine(notice, FontSize);
    text->setAnchor({0.5f, 0.5f});
    text->setPosition(place->position());
    frame->addChild(text, 1);
    return {cell, frame, 45};
}

void UIRoleTips::setRoleTips(const std::vector<TipLine>& notice, double seconds) {
    constexpr double RiseSeconds = 0.8;
    constexpr float Rise = 60;
    if (tipsCellTable.size() >= MostLines) {
        tipsCellTable.front()->removeFromParent();
        tipsCellTable.pop_front();
    }
    const Line line = makeLine(notice);
    if (!line.node) return;
    for (const auto& older : tipsCellTable) older->setY(older->y() + line.room);
    line.frame->setCascading(true);
    Node* const plain = line.node.get();
    line.frame->runAction(act::sequence(
        act::wait(seconds),
        act::together(act::moveBy(RiseSeconds, {0, Rise}), act::fadeOut(RiseSeconds)),
        act::call([this, plain] {
            std::erase_if(tipsCellTable,
                          [plain](const auto& shown) { return shown.get() == plain; });
            removeChild(plain);
        })));
    tipsCellTable.push_back(line.node);
    addChild(line.node);
}

}  // namespace game
