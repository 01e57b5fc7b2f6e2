/*
 * Hangs one bubble on an actor and fills it with either a line of text or a row of face pictures.
 * The static getter finds the bubble by the node name that the constructor sets, so the two must
 * agree on it. A new bubble stays hidden until setDialogue has something to show.
 */
#include "src/ui/story/BulleItem.h"

#include <array>

#include "engine/file/Files.h"
#include "engine/layout/Layouts.h"
#include "src/base/NodeHelpers.h"
#include "src/base/StringHelpers.h"
#include "src/ui/common/lines/Lines.h"
#include "src/world/entity/Entity.h"
#include "src/world/story/PlotText.h"

namespace game {

using namespace engine;

namespace {

constexpr std::string_view FacesMark = "@icon";
constexpr std::array FaceParts = {"Image1", "image2", "image3"};
/// From the top of the head to the bubble's middle, past the name.
constexpr float BubbleAboveHead = 90;

Texts facePicturesOf(std::string_view pieces) {
    Texts pictures;
    // For "@12@07" the pieces 12 and 07 each become a path. An empty piece passes the digit test,
    // so the file check decides on it.
    for (const std::string& piece : split(pieces, "@")) {
        if (piece.find_first_not_of("0123456789") != std::string::npos) continue;
        const std::string path = "res/ui/Chat/expression/" + piece + ".png";
        if (the<Files>().exists(path)) pictures.push_back(path);
    }
    pictures.resize(std::min(pictures.size(), FaceParts.size()));
    return pictures;
}

}  // namespace

BulleItem& BulleItem::of(Entity& actor) {
    if (auto* carried = findNodeByName<BulleItem>(&actor, "bubble")) return *carried;
    BulleItem* bubble = actor.add(make<BulleItem>());
    bubble->setPosition({0, actor.bodyHeight() + BubbleAboveHead});
    return *bubble;
}

BulleItem::BulleItem() {
    const auto layout =
        the<Layouts>().load("res/ui/BulleItem/BulleItem.export", Layouts::Form::Binary);
    check(layout != nullptr, "BulleItem has no layout");
    mLayout = add(layout);
    setName("bubble");
    setContentSize(mLayout->contentSize());
    setAnchor({0.5f, 0.5f});
    setVisible(false);
}

void BulleItem::setDialogue(const std::string& text) {
    // An empty text changes nothing, not even the visibility; hiding is up to the caller.
    if (text.empty()) return;
    const std::size_t mark = text.find(FacesMark);
    const bool showsFaces = mark != std::string::npos;
    const Texts faces = showsFaces ? facePicturesOf(text.substr(mark + FacesMark.size())) : Texts();
    Widget* row = partOf(mLayout, "imagLayer");
    row->setVisible(showsFaces);
    const float pitch = row->contentSize().width / FaceParts.size();
    // Centres the faces that are shown. In a row 300 wide the pitch is 100: two faces stand at 100
    // and 200, a single one at 150.
    float x = (row->contentSize().width - pitch * (static_cast<float>(faces.size()) - 1)) / 2;
    for (std::size_t place = 0; place < FaceParts.size(); ++place, x += pitch) {
        auto* face = partOf<Picture>(row, FaceParts[place]);
        face->setVisible(place < faces.size());
        if (place < faces.size()) face->setPicture(faces[place]);
        face->setX(x);
    }
    setText(mLayout, "dialogue", showsFaces ? "" : plotLine(text));
    setVisible(true);
}

}  // namespace game
