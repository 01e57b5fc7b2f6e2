#pragma once

#include <cstdint>
#include <string>

#include "src/ui/activities/rows/ActivityPart.h"

namespace game {

/// An activity as an icon, with how long it lasts and how many rewards wait. The activity centre
/// has buttons instead, so no screen of the game uses it.
class ActiveItem : public ActivityPart {
public:
    /// What `updateAllNews` takes in place of seconds: not begun, and over.
    static constexpr std::int64_t NOTOPEN = -1;
    static constexpr std::int64_t HASOPEN = 0;

    explicit ActiveItem(int activityType);

    void selectOn(bool isSelected) { part("selectState").setVisible(isSelected); }
    /// A day that has begun counts as a whole one.
    void updateAllNews(std::int64_t secondsLeft);
    void updatecountNum();

    /// For whoever shows the selected activity. The dates are empty while the server has told none.
    std::string title_icon;
    std::string startDate;
    std::string endDate;

private:
    const int mType;
    engine::Node* mGlow = nullptr;
};

}  // namespace game
