/*
 * Draws a key combination as a row of small pictures, choosing each file by key and look.
 */
#include "src/ui/skills/SkillKeys.h"

#include <cctype>

namespace game {

using namespace engine;

std::shared_ptr<Picture> createSkillCombineImg(char key, KeyLook look, float x) {
    auto image = make<Picture>();
    setKeyLook(*image, key, look);
    image->setContentSize({COMBINEWIDTH, COMBINEWIDTH});
    image->setAnchor({0, 0});
    image->setPosition({x, 3});
    return image;
}

void setKeyLook(Picture& image, char key, KeyLook look) {
    // Another character leaves the picture as it was.
    if (std::string_view("ABC+").find(key) == std::string_view::npos) return;
    const auto stem = static_cast<char>(std::tolower(key));
    // 'A' with `KeyLook::Done` gives "a_s.png"; `tolower` leaves the plus unchanged.
    image.setPicture("res/ui/UISkill/" + std::string{stem, '_', static_cast<char>(look)} + ".png");
}

void showCombination(Node& holder, std::string keys) {
    holder.removeAllChildren();
    // "AAB" becomes "AA+B", drawn at 0, 29, 58 and 87. A single key gets no plus, and an empty
    // string just clears the holder.
    if (keys.size() > 1) keys.insert(keys.size() - 1, "+");
    float x = 0;
    for (const char key : keys) {
        holder.addChild(createSkillCombineImg(key, KeyLook::Lit, x));
        x += COMBINEWIDTH;
    }
}

}  // namespace game
