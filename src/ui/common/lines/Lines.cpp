/*
 * Fills labels and pictures found by name under a root, places nodes beside each other, and turns
 * amounts and attributes into coloured text. Coloured lines begin as lists of `TipLine`, which
 * `makeLine` joins into one `RichText` and `showLine` lays into a holder through `fillRow`.
 * Attributes go through `attributeSteps`, which merges two lists into steps whose `runs` are such
 * a list again. Nothing is remembered between calls: all state is in the nodes.
 */
#include "src/ui/common/lines/Lines.h"

#include <algorithm>

#include "src/rules/fight/AttributeMgr.h"
#include "src/ui/common/lines/Amounts.h"

namespace game {

using namespace engine;

namespace {

// The node's own scale counts, since neighbours are placed in the parent's units: 100 wide at
// scale 0.5 takes up 50.
float shownWidth(const Node& node) {
    return node.contentSize().width * node.scaleX();
}

/// None when the list does not name that attribute.
std::optional<double> sumOf(const std::vector<AttributeValue>& values, int attribute) {
    // Stays empty until the first match, so an attribute listed with 0 can be told from one that
    // is not listed.
    std::optional<double> sum;
    for (const AttributeValue& one : values) {
        if (one.attribute == attribute) sum = sum.value_or(0) + one.value;
    }
    return sum;
}

}  // namespace

Text* setText(const Node* root, std::string_view name, const std::string& text,
              std::optional<Color> color) {
    Text* const label = partOf<Text>(root, name);
    label->setText(text);
    if (color) label->setTextColor(*color);
    return label;
}

Text* setText(const Node* root, std::string_view name, std::int64_t number,
              std::optional<Color> color) {
    return setText(root, name, std::to_string(number), color);
}

Picture* setPicture(const Node* root, std::string_view name, const std::string& path) {
    Picture* const picture = partOf<Picture>(root, name);
    if (!path.empty()) picture->setPicture(path);
    return picture;
}

Node* addCentred(Node& holder, std::shared_ptr<Node> node, int z) {
    const Size size = holder.contentSize();
    node->setAnchor({0.5f, 0.5f});
    node->setPosition({size.width / 2, size.height / 2});
    return holder.add(std::move(node), z);
}

void placeAfter(Node& node, const Node& before, float gap) {
    // The right edge, reckoned from the anchor: at x 100, anchored at 0.5 and 40 wide, `before`
    // ends at 120.
    const float end = before.x() + (1 - before.anchor().x) * shownWidth(before);
    // Adding the node's own anchor share puts its left edge, not its anchor, at the gap's end.
    // After 120, with a gap of 5, a node 20 wide and anchored at 0.5 gets x 135.
    node.setX(end + gap + node.anchor().x * shownWidth(node));
}

void fillRow(Node& holder, const std::vector<std::shared_ptr<Widget>>& parts, float gap) {
    holder.removeAllChildren();
    float left = 0;
    for (const auto& part : parts) {
        part->setAnchor({0.5f, 0.5f});
        // `left` is where the next part begins. Widths of 40 and 60 with a gap of 10 give centres
        // at 20 and 80. Scales have to be set before this call, because the widths are read here.
        part->setPosition({left + shownWidth(*part) / 2, holder.contentSize().height / 2});
        left += shownWidth(*part) + gap;
        holder.addChild(part);
    }
}

std::shared_ptr<RichText> makeLine(const std::vector<TipLine>& runs, float size) {
    auto line = make<RichText>();
    for (const TipLine& run : runs) line->addText(run.text, run.color, 255, size);
    return line;
}

void showLine(Node& holder, const std::vector<TipLine>& runs, float size) {
    fillRow(holder, {makeLine(runs, size)});
}

std::vector<TipLine> heldOfNeeded(std::int64_t held, std::int64_t needed) {
    return {{std::to_string(held), held >= needed ? colors::Green : colors::Red},
            {"/" + std::to_string(needed), colors::White}};
}

void showHeldOfNeeded(Text& label, std::int64_t held, std::int64_t needed) {
    const std::vector<TipLine> runs = heldOfNeeded(held, needed);
    // Relies on `heldOfNeeded` giving exactly two runs, of which the first has the telling colour.
    label.setText(runs.front().text + runs.back().text);
    label.setTextColor(runs.front().color);
}

std::vector<TipLine> AttributeStep::runs() const {
    std::vector<TipLine> runs = {{name + " ", colors::OldGold}, {value, colors::White}};
    if (next) runs.push_back({" " + *next, colors::Green});
    return runs;
}

std::vector<AttributeStep> attributeSteps(const std::vector<AttributeValue>& now,
                                          const std::vector<AttributeValue>& next,
                                          const std::string& unknown) {
    std::vector<int> named;
    for (const auto* list : {&now, &next}) {
        for (const AttributeValue& one : *list) {
            // The search through `named` keeps the order of first mention, with all of `now`
            // before what only `next` adds.
            if (std::ranges::count(named, one.attribute) == 0) named.push_back(one.attribute);
        }
    }
    std::vector<AttributeStep> steps;
    for (const int attribute : named) {
        const AttributeRow* row = the<Tables>().TB_attribute.find(attribute);
        if (row == nullptr && unknown.empty()) continue;
        const auto text = [type = row ? row->valueType : 0](double value) {
            return amountText(type, value);
        };
        // An attribute that only `next` names starts from 0 here. Without a table row, the text is
        // made with value type 0.
        const std::string value = text(sumOf(now, attribute).value_or(0));
        const auto coming = sumOf(next, attribute);
        // Compared as written, not as numbers: a difference that the text does not show is no
        // change.
        const bool isChange = coming && text(*coming) != value;
        steps.push_back({row ? row->name : unknown, value,
                         isChange ? std::optional(text(*coming)) : std::nullopt});
    }
    return steps;
}

void showPrice(const Node* root, std::string_view name, Currency currency, std::int64_t amount) {
    const Text* const label =
        setText(root, name, amount, heldOf(currency) >= amount ? colors::White : colors::Red);
    // Looked up from the label's parent instead of `root`, so that several prices under one root
    // each get their own sign.
    setPicture(label->parent(), "priceSign", signOf(currency));
}

void setBadge(Widget& button, bool isOn, const std::string& name) {
    constexpr float Inset = 20;
    // The former mark goes in either case, so switching on twice does not stack two, and switching
    // off needs nothing more.
    if (Node* const former = findNodeByName<Node>(&button, name)) former->removeFromParent();
    if (!isOn) return;
    Picture* const badge = button.add(createImage("res/ui/GenericUI/com_warn.png"), 1);
    badge->setName(name);
    // On a button of 100 by 60 this is 80, 40. The size is read now, so a later resize does not
    // move the mark.
    badge->setPosition({button.contentSize().width - Inset, button.contentSize().height - Inset});
}

void showRank(Picture& medal, Text& number, int place) {
    // A place of 0 or less has no medal either, and is written as a number.
    const bool hasMedal = place >= 1 && place <= 3;
    if (hasMedal) medal.setPicture("res/ui/GenericUI/rank_sign_" + std::to_string(place) + ".png");
    medal.setVisible(hasMedal);
    number.setText(std::to_string(place));
    number.setVisible(!hasMedal);
}

}  // namespace game
