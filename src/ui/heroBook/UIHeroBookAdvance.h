#pragma once

#include "src/tables/Tables.h"
#include "src/ui/stack/UIPanel.h"

namespace game {

/// A page of the hero book: the conditions for activating that book, or what it gives and how far
/// it is trained. Its button asks for an activation whatever the conditions say, but for no
/// training that the bag cannot pay.
class UIHeroBookAdvance : public UIPanel {
public:
    UIHeroBookAdvance() : UIPanel("res/ui/UIHeroBookItem1.json") {}

    /// Draws that book. One without rows leaves the page blank.
    void setData(int bookId);

protected:
    void onEnter() override;

private:
    void showConditions(const HerobookRow& book);
    void showTraining(std::int64_t exp);
    void setLvAttribute(const std::vector<AttributeValue>& now,
                        const std::vector<AttributeValue>& next);
    void onUp();
    void tpromoteUpCallback(const NotifyEvent& event);

    int mBookId = 0;
    /// The row of the book's level.
    const TpromoteRow* mLevel = nullptr;
};

}  // namespace game
