#include "src/tables/check/Subjects.h"

namespace game {

void checkActivities(Content& content) {
    constexpr int LevelGifts = 8;
    const Tables& tables = content.tables;
    for (const ActivityRow& activity : tables.TB_activity) {
        const auto expect = [&](bool holds, std::string_view what) {
            content.expect(holds, "TB_activity", activity.activityType, what);
        };
        const int panel = activity.uiType;
        expect(panel >= 1 && panel <= 4, "expected a uiType from 1 to 4");
        expect(panel == 2 || panel == 4 || !activity.title_icon.empty(), "expected a title_icon");
        expect(panel == 1 || !activity.activity_icon.empty(), "expected an activity_icon");
        expect(!activity.activity_list.empty(), "expected a reward");
        if (activity.activityType != LevelGifts) continue;
        for (const int id : activity.activity_list) {
            const ActivityrewardRow* gift = tables.TB_activityreward.find(id);
            expect(
                !gift || (gift->gift_value.now > 0 && gift->gift_value.now <= gift->gift_value.old),
                "expected a price, and no lower old one, for gift " + std::to_string(id));
        }
    }
}

}  // namespace game
