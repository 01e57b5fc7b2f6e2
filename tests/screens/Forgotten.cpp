#include "tests/screens/Forgotten.h"

#include <cctype>
#include <filesystem>
#include <set>

#include "engine/data/Json.h"
#include "engine/file/Files.h"
#include "engine/play/Seen.h"
#include "engine/widget/Button.h"

namespace game {
namespace {

using namespace engine;

constexpr const char* UnwrittenText = "  ";
/// In place of "res/".
constexpr const char* UnsetPicture = "res//";

/// The names of what code may leave as the layout has it.
const std::set<std::string> MayStay = {
    // Only some pieces have them.
    "labSlot", "labSkill1", "labSkill2",
    // Cells without a hero or a piece in them.
    "roleHeadIcon", "labStep", "labFull", "labUnknown",
    // Whoever offers a quest speaks in a box of his own.
    "dialogueText",
    // He is always the same, and is named because he can be tapped.
    "ImgRole",
    // There are no pets yet.
    "BtnSacrifice", "BtnRestOrBattle", "BtnRank"};

bool isToBeWritten(const std::string& text) {
    const std::size_t first = text.find_first_not_of(' ');
    return first == text.npos || text == "—" ||
           std::isdigit(static_cast<unsigned char>(text[first]));
}

void putPlaceholders(Value& widget) {
    for (const auto& [place, child] : widget["children"].entries())
        putPlaceholders(widget.at("children").at(place));
    if (!widget.has("name")) return;
    const std::string kind = widget["kind"].text(), picture = widget["picture"].text();
    const bool isOfItemOrHero =
        picture.starts_with("res/icon/") || picture.starts_with("res/public/bag_box");
    if ((kind == "text" || kind == "digits") && isToBeWritten(widget["text"].text())) {
        widget.set("text", UnwrittenText);
    } else if (kind == "image" && isOfItemOrHero) {
        widget.set("picture", UnsetPicture + picture.substr(4));
    } else if (kind == "image" && picture.empty() && !widget.has("children")) {
        widget.set("picture", UnsetPicture + std::string("public/one_pixel_transparent.png"));
    }
}

/// The names that lead there from the screen.
std::string placeOf(const Node& node, const Node& screen) {
    if (&node == &screen) return screen.className();
    const std::string holder = placeOf(*node.parent(), screen);
    return node.name().empty() ? holder : holder + " > " + node.name();
}

}  // namespace

const std::map<std::string, std::string>& layoutsWithPlaceholders() {
    static const auto all = [] {
        std::map<std::string, std::string> layouts;
        const std::filesystem::path package = PACKAGE_FOLDER;
        for (const auto& file : std::filesystem::recursive_directory_iterator(package / "res/ui")) {
            if (file.path().extension() != ".json") continue;
            Value layout = *readJson(readWhole(file));
            putPlaceholders(layout);
            layouts[file.path().lexically_relative(package)] = writeJson(layout);
        }
        return layouts;
    }();
    return all;
}

std::vector<std::string> forgottenOn(const Node& screen) {
    std::vector<std::string> forgotten;
    for (const Node* node : allShown(screen)) {
        if (node->name().empty() || MayStay.contains(node->name()) || !isWithinReach(*node))
            continue;
        const auto* picture = dynamic_cast<const Picture*>(node);
        const auto* button = dynamic_cast<const Button*>(node);
        const std::string place = placeOf(*node, screen);
        if (textOf(*node) == UnwrittenText) forgotten.push_back("no code writes the text " + place);
        if (picture && picture->picture().starts_with(UnsetPicture))
            forgotten.push_back("no code sets the picture " + place);
        if (button && button->isTouchEnabled() && button->isBright() && !button->hasTouchListener())
            forgotten.push_back("no code hears a tap on " + place);
    }
    return forgotten;
}

}  // namespace game
