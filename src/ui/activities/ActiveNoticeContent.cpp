/*
 * Fills the notice panel from one entry of the activity list, whose texts bring their own size and
 * colour. The list is emptied first, so the same panel can be filled again.
 */
#include "src/ui/activities/ActiveNoticeContent.h"

#include "engine/draw/TextureCache.h"
#include "src/base/NumberHelpers.h"
#include "src/ui/activities/rows/NoticeRows.h"

namespace game {

using namespace engine;

void ActiveNoticeContent::setData(const Value& entry) {
    constexpr int SmallestSize = 8;
    constexpr int LargestSize = 96;
    constexpr int UsualSize = 20;
    auto& list = part<ListView>("lv_content");
    list.removeAllItems();
    list.jumpToTop();
    for (const std::string field : {"textTitle", "textTime", "content"}) {
        const std::string text = entry[field].text();
        if (text.empty()) continue;
        // Looked up under names such as "textTitleSize"; where no size from 8 to 96 can be read,
        // 20 is used.
        const auto size = wholeIn(entry[field + "Size"], SmallestSize, LargestSize);
        list.append(make<ActivenoticeItem>(text, entry[field + "Color"].text(),
                                           static_cast<float>(size.value_or(UsualSize))));
    }
    // Lasts to the end of the function, so it covers the award blocks but not the texts above.
    const TextureFormatScope fullColour;
    for (const auto& [place, block] : entry["awardContent"].entries()) {
        list.append(make<ActiveAwardItemT>(block));
    }
}

}  // namespace game
