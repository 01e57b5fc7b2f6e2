/*
 * Makes a tree of widgets from a parsed layout. `buildWidgets` looks up the maker for a node's
 * kind, lets it create the widget with what is particular to that kind, has `settle` apply what
 * all kinds share, and then does the same for the children. Values are read through small helpers
 * that put a default in place of what can't be used and bring numbers back into bounds, so a bad
 * value does not stop the building. An unknown kind does: it gives up the whole tree.
 */
#include "engine/layout/LayoutBuilder.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/base/Parsing.h"
#include "engine/widget/Widgets.h"

namespace engine {
namespace {

// Files come from outside too: what is out of all bounds is brought back to something that can be
// drawn.
constexpr double Farthest = 100000;

float number(const Value& value, double otherwise, double low = -Farthest, double high = Farthest) {
    const double read = value.number(otherwise);
    // Infinity and NaN give the default, since clamping would let NaN through. Other numbers go to
    // the nearer bound: a font size of 1000 becomes 400, one of 0 becomes 1.
    return static_cast<float>(std::isfinite(read) ? std::clamp(read, low, high) : otherwise);
}

int whole(const Value& value, int otherwise, int low, int high) {
    // Cuts the fraction off, so 2.9 becomes 2 and -2.9 becomes -2. The way leads through a float,
    // which is exact for whole numbers up to 16777216; bounds beyond that would lose digits.
    return static_cast<int>(number(value, otherwise, low, high));
}

Color color(const Value& value, Color otherwise) {
    return colorOf(value.text()).value_or(otherwise);
}

Rect rectangle(const Value& value) {
    // Lists in a layout count from 1. A number that is missing becomes 0.
    return {number(value[1], 0), number(value[2], 0), number(value[3], 0), number(value[4], 0)};
}

HorizontalAlign align(const Value& value) {
    const std::string text = value.text();
    // "left", a missing word and an unknown one all end at the last case.
    return text == "center"  ? HorizontalAlign::Center
           : text == "right" ? HorizontalAlign::Right
                             : HorizontalAlign::Left;
}

VerticalAlign verticalAlign(const Value& value) {
    const std::string text = value.text();
    return text == "center"   ? VerticalAlign::Center
           : text == "bottom" ? VerticalAlign::Bottom
                              : VerticalAlign::Top;
}

float fontSize(const Value& node) {
    // Texts, buttons and edit boxes share this default of 20 and these bounds.
    return number(node["size"], 20, 1, 400);
}

void lookAsTold(Text& text, const Value& node) {
    text.setText(node["text"].text());
    text.setFontSize(fontSize(node));
    text.setFace(faceNamed(node["face"].text()));
    text.setTextColor(color(node["color"], {}));
    // An outline of 0 or less is not passed on at all, and its colour is then ignored. Without a
    // colour of its own it is black.
    if (const float outline = number(node["outline"], 0, 0, 20); outline > 0)
        text.setOutline(outline, color(node["outlineColor"], {0, 0, 0}));
}

std::shared_ptr<Widget> makePanel(const Value&) {
    return make<Panel>();
}

std::shared_ptr<Widget> makeImage(const Value& node) {
    auto image = make<Picture>(node["picture"].text());
    if (node.has("slice")) image->setNineSlice(rectangle(node["slice"]));
    return image;
}

std::shared_ptr<Widget> makeButton(const Value& node) {
    auto button =
        make<Button>(node["picture"].text(), node["pressed"].text(), node["disabled"].text());
    if (node.has("slice")) button->setNineSlice(rectangle(node["slice"]));
    button->setZoomOnPress(node["zoom"].flag(true));
    // The look applies to the title, which is a `Text` inside the button, so a button takes the
    // same keys for it as a text does.
    lookAsTold(button->titleText(), node);
    return button;
}

std::shared_ptr<Widget> makeText(const Value& node) {
    auto text = make<Text>();
    lookAsTold(*text, node);
    text->setAlign(align(node["align"]), verticalAlign(node["valign"]));
    // The lower bound of 0 turns negative widths into 0.
    text->setMaxWidth(number(node["wrap"], 0, 0));
    text->setFitWidth(number(node["fit"], 0, 0));
    // A shadow written as just 2 and -2 gets 160 for its third number and 0 for its fourth.
    if (const Value& shadow = node["shadow"]; shadow.isTable()) {
        text->setShadow({number(shadow[1], 0), number(shadow[2], 0)}, whole(shadow[3], 160, 0, 255),
                        number(shadow[4], 0, 0, 20));
    }
    return text;
}

std::shared_ptr<Widget> makeDigits(const Value& node) {
    const Value& cell = node["cell"];
    const std::string first = node["first"].text("0");
    // Only the first character counts, so "12" gives '1'. An empty string needs its own case,
    // because `front` may not be called on it.
    return make<DigitLabel>(node["text"].text(), node["picture"].text(),
                            Size{number(cell[1], 0, 0), number(cell[2], 0, 0)},
                            first.empty() ? '0' : first.front());
}

std::shared_ptr<Widget> makeBar(const Value& node) {
    auto bar = make<LoadingBar>(node["picture"].text());
    // Without a percent a bar stands at 100, while a slider stands at 0.
    bar->setPercent(number(node["percent"], 100));
    return bar;
}

std::shared_ptr<Widget> makeSlider(const Value& node) {
    auto slider = make<Slider>(node["picture"].text(), node["fill"].text(), node["knob"].text());
    slider->setPercent(number(node["percent"], 0));
    return slider;
}

std::shared_ptr<Widget> makeCheck(const Value& node) {
    auto box = make<CheckBox>(node["picture"].text(), node["tick"].text());
    box->setSelected(node["selected"].flag());
    return box;
}

std::shared_ptr<Widget> makeEdit(const Value& node) {
    auto box = make<EditBox>();
    // Unlike images and buttons, an edit box is given its slice even when the layout has none; it
    // is four zeros then.
    box->setBackground(node["picture"].text(), rectangle(node["slice"]));
    box->setText(node["text"].text());
    box->setPlaceholder(node["placeholder"].text());
    box->setFontSize(fontSize(node));
    box->setTextColor(color(node["color"], {}));
    box->setAlign(align(node["align"]));
    box->setMaxLength(whole(node["max"], 0, 0, 100000));
    box->setNumbersOnly(node["numbers"].flag());
    box->setMultiline(node["multiline"].flag());
    box->setSelecting(node["selecting"].flag());
    return box;
}

void scrollAsTold(ScrollView& view, const Value& node) {
    // Any other word leaves the direction that the view was made with.
    if (node["direction"].text() == "horizontal") view.setDirection(Direction::Horizontal);
    view.setBounce(node["bounce"].flag(true));
}

std::shared_ptr<Widget> makeScroll(const Value& node) {
    auto view = make<ScrollView>();
    scrollAsTold(*view, node);
    return view;
}

std::shared_ptr<Widget> makeList(const Value& node) {
    // Built at the first list and kept for later ones. A gravity that is not in here leaves the
    // list's own setting alone.
    static const std::unordered_map<std::string, Gravity> gravities = {{"left", Gravity::Left},
                                                                       {"center", Gravity::Center},
                                                                       {"right", Gravity::Right},
                                                                       {"bottom", Gravity::Bottom},
                                                                       {"top", Gravity::Top}};
    auto list = make<ListView>();
    scrollAsTold(*list, node);
    list->setItemMargin(number(node["margin"], 0));
    const auto gravity = gravities.find(node["gravity"].text());
    if (gravity != gravities.end()) list->setGravity(gravity->second);
    return list;
}

std::shared_ptr<Widget> makePage(const Value&) {
    return make<PageView>();
}
std::shared_ptr<Widget> makeRich(const Value&) {
    return make<RichText>();
}

// The words a layout may use as "kind"; a new kind needs its maker listed here. The map is filled
// during the program's start, so no initializer of a global in another source file may build
// widgets.
const std::unordered_map<std::string, std::shared_ptr<Widget> (*)(const Value&)> makers = {
    {"panel", makePanel},   {"image", makeImage},   {"button", makeButton}, {"text", makeText},
    {"digits", makeDigits}, {"bar", makeBar},       {"slider", makeSlider}, {"check", makeCheck},
    {"edit", makeEdit},     {"scroll", makeScroll}, {"list", makeList},     {"page", makePage},
    {"rich", makeRich}};

// What every widget may be told, after its kind has had its say.
void settle(Widget& widget, const Value& node) {
    widget.setName(node["name"].text());
    widget.setTag(node["tag"].whole());
    // A side that is not told keeps what the maker gave it: a picture of 64 by 32 with only "w"
    // 100 becomes 100 by 32.
    if (node.has("w") || node.has("h")) {
        const Size own = widget.contentSize();
        widget.setContentSize({number(node["w"], own.width, 0), number(node["h"], own.height, 0)});
    }
    // A text without "h" gets a box of height 0, so "w" 200 alone gives 200 by 0, and neither of
    // them gives 0 by 0.
    if (auto* text = dynamic_cast<Text*>(&widget); text && !node.has("h"))
        text->setBox({number(node["w"], 0, 0), 0});
    // Goes by class and not by kind, so what derives from `Panel` takes these keys too.
    if (auto* panel = dynamic_cast<Panel*>(&widget)) {
        // "shade" counts only together with "back".
        if (node.has("back"))
            panel->setBackground(color(node["back"], {}), whole(node["shade"], 255, 0, 255));
        if (node["clip"].flag()) panel->setClipping(true);
    }
    // Lists come through here as well, since a `ListView` is a `ScrollView`. Without "inner" the
    // size is set to 0 by 0.
    if (auto* view = dynamic_cast<ScrollView*>(&widget)) {
        const Value& inner = node["inner"];
        view->setInnerSize({number(inner[1], 0, 0), number(inner[2], 0, 0)});
        view->jumpToTop();
    }
    // Anchor, scale and touch are set only when told, so that each class keeps its own default.
    // Position, rotation, opacity and tint are set in any case, to their defaults if need be.
    if (const Value& anchor = node["anchor"]; anchor.isTable())
        widget.setAnchor({number(anchor[1], 0), number(anchor[2], 0)});
    widget.setPosition({number(node["x"], 0), number(node["y"], 0)});
    if (node.has("scale")) widget.setScale(number(node["scale"], 1));
    widget.setRotation(number(node["rotation"], 0));
    widget.setOpacity(whole(node["opacity"], 255, 0, 255));
    widget.setColor(color(node["tint"], {}));
    widget.setVisible(!node["hidden"].flag());
    if (node.has("touch")) widget.setTouchEnabled(node["touch"].flag());
    if (node["dim"].flag()) widget.setBright(false);
}

}  // namespace

std::shared_ptr<Widget> buildWidgets(const Value& node, const std::string& path) {
    const std::string kind = node["kind"].text();
    const auto maker = makers.find(kind);
    // One unknown kind, however deep, makes every call above it return nothing too, so the caller
    // gets a complete tree or none.
    if (maker == makers.end()) {
        log::complain("layout " + path + " has a widget of the unknown kind \"" + kind + "\"");
        return nullptr;
    }
    auto widget = maker->second(node);
    settle(*widget, node);
    const Value& children = node["children"];
    for (std::size_t i = 1; i <= children.length(); ++i) {
        auto child = buildWidgets(children[i], path);
        if (!child) return nullptr;
        // The child's place in the drawing order stands in its own node, not in its parent's, and
        // is 0 when missing.
        widget->addContent(std::move(child), whole(children[i]["z"], 0, -10000, 1000000));
    }
    return widget;
}

}  // namespace engine
