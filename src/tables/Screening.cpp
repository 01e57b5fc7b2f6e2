/*
 * Masks the listed words one after another in a single text, going through the screening rows from
 * 1 up to the first missing number.
 */
#include "src/tables/Screening.h"

#include "engine/base/Log.h"
#include "src/tables/Tables.h"

namespace game {
namespace {

bool mask(const std::string& word, std::string& text) {
    // An empty word would be found at the same spot forever.
    std::size_t at = word.empty() ? text.npos : text.find(word);
    if (at == text.npos) return false;
    engine::log::debug("str = " + word);
    for (; at != text.npos; at = text.find(word, at + word.size())) {
        text.replace(at, word.size(), word.size(), '*');
    }
    return true;
}

}  // namespace

ScreenedText getScreeningMsg(std::string text) {
    bool found = false;
    for (const ScreeningRow* row : engine::the<Tables>().TB_screening.inOrder()) {
        // mask has to stand before `|| found`, or the words after the first hit would stay
        // unmasked.
        for (const std::string& word : row->screening) found = mask(word, text) || found;
    }
    return {found, std::move(text)};
}

}  // namespace game
