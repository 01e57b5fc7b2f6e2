/*
 * Hands each notice to the shared `Tips` as a line of a single run, with a colour only for red.
 */
#include "src/ui/common/Notices.h"

#include "engine/base/Services.h"
#include "src/base/Tips.h"

namespace game {

using namespace engine;

void showNotice(const std::string& text, double seconds) {
    the<Tips>().showRoleTips({{text}}, seconds);
}

void showRedNotice(const std::string& text, double seconds) {
    the<Tips>().showRoleTips({{text, colors::Red}}, seconds);
}

}  // namespace game
