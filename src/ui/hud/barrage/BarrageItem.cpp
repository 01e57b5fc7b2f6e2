/*
 * Fills one spoken line into its layout and sets off its whole life as a single action, so whoever
 * adds it need not remove it.
 */
#include "src/ui/hud/barrage/BarrageItem.h"

#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/ColouredText.h"

namespace game {

using namespace engine;

BarrageItem::BarrageItem(const BarrageLine& said) : HudPanel(LayoutFile) {
    constexpr double ShownSeconds = 5;
    constexpr double FadeSeconds = 1;
    const DTRole& role = the<DTRole>();
    widget<Picture>("head")->setPicture(
        said.head == "-1" ? RoleRecord::getProfessionHeadByProfession(role.profession) : said.head);
    std::string speaker = said.speaker;
    // Only the first "@1" gives way to the role's name; a speaker without it is shown as written.
    if (const auto place = speaker.find("@1"); place != std::string::npos) {
        speaker.replace(place, 2, role.name);
    }
    widget<Text>("name")->setText(speaker);
    for (const std::string& line : said.lines)
        addColouredText(*widget<RichText>("words"), line, 20);

    // Both levels pass their opacity on, so that the fade of the panel reaches the texts and the
    // head.
    root->setCascading(true);
    setCascading(true);
    runAction(act::sequence(act::wait(ShownSeconds), act::fadeOut(FadeSeconds), act::removeSelf()));
}

}  // namespace game
