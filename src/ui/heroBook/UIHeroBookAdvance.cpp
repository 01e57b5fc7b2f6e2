/*
 * Draws one book of the hero book, in one of two states. `setData` looks up the book's experience
 * and from it the level row, which it keeps in `mLevel`; then it shows either the conditions for
 * activation or the training with its cost and attributes. The button sends a request that fits
 * the state, and the answer to a training comes back as an event that redraws the page and tells
 * the gain.
 */
#include "src/ui/heroBook/UIHeroBookAdvance.h"

#include <cmath>

#include "src/base/NumberHelpers.h"
#include "src/base/global.h"
#include "src/rules/fight/AttributeSources.h"
#include "src/state/bag/DTBag.h"
#include "src/state/growth/HeroBookMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/items/ItemDetail.h"

namespace game {

using namespace engine;

namespace {

constexpr double BookTipSeconds = 2;

Color bookVerdict(bool isMet) {
    return isMet ? Color{18, 240, 2} : Color{250, 9, 14};
}

/// The last one that was handed in counts when the story has none left.
bool hasComeToQuest(int questId) {
    const CacheTask& quests = the<CacheTask>();
    // Quests are compared by id, so later main quests need higher ones: at quest 120 a demand for
    // 100 is met. The present quest counts even if unfinished. With neither a present nor a
    // finished one, 0 is compared.
    return quests.getMainId().value_or(quests.getLastFinishedMainTaskId().value_or(0)) >= questId;
}

}  // namespace

void UIHeroBookAdvance::onEnter() {
    UIPanel::onEnter();
    whenTapped("btn_up", [this] { onUp(); });
    whenTapped("cost", [this] { showItem({.item = {.itemID = mLevel->needSoul.id}}); });
    the<NotifyMgr>().reg(HeroBookMgr::TRAINED,
                         callback<&UIHeroBookAdvance::tpromoteUpCallback>(this));
}

void UIHeroBookAdvance::setData(int bookId) {
    const HeroBookExp& books = the<HeroBookMgr>().expList;
    const AttributeSources& rules = the<AttributeSources>();
    const bool isActive = books.contains(bookId);
    // A book that is not activated counts as having no experience, and its level row is looked up
    // with 0.
    const std::int64_t exp = isActive ? books.at(bookId) : 0;
    const HerobookRow* book = the<Tables>().TB_herobook.find(bookId);
    mBookId = bookId;
    mLevel = rules.heroBookRow(bookId, rules.getSkyBookLevelByExp(bookId, exp));
    // If either row is missing the page is hidden, and the return below keeps the rest from using
    // a null row.
    root->setVisible(book != nullptr && mLevel != nullptr);
    if (!root->isVisible()) return;

    setText(root, "lb_name", book->herobook_name);
    setPicture(root, "img_icon", mLevel->icon);
    // The top is reached when no row follows the present level. A book not yet activated never
    // counts as full, so its button stays enabled.
    const bool isTop = isActive && rules.heroBookRow(bookId, mLevel->level + 1) == nullptr;
    setText(root, "lb_material", std::to_string(mLevel->level) + (isTop ? "级(满级)" : "级"));
    setText(root, "lb_condition", isActive ? "当前加成" : "激活条件");
    Button* const button = widget<Button>("btn_up");
    button->setTitle(isActive ? "升级" : "激活");
    setBtnState(button, !isTop);
    widget("conditions")->setVisible(!isActive);
    widget("bonuses")->setVisible(isActive);
    for (const char* part : {"cost", "lb_material_count"})
        widget(part)->setVisible(isActive && !isTop);
    if (isActive) {
        showTraining(exp);
    } else {
        showConditions(*book);
    }
    // This must follow `showTraining`, which sets the same bar: at the top its share is replaced
    // by 100. A book not yet activated gets 0.
    if (!isActive || isTop) widget<LoadingBar>("pb_exp")->setPercent(isTop ? 100 : 0);
}

void UIHeroBookAdvance::showConditions(const HerobookRow& book) {
    const Tables& tables = the<Tables>();
    // A quest id of 0 means that there is no such condition, and the line is hidden. The same
    // holds below for a `pre_level` of 0.
    const auto* quest = tables.TB_plotQuest.find(book.task_id);
    setText(root, "lb_task", "1.完成主线任务:" + (quest ? quest->name : ""),
            bookVerdict(hasComeToQuest(book.task_id)))
        ->setVisible(book.task_id != 0);

    // The condition concerns the book with the id before this one. The first has none, and its
    // name is left empty.
    const HerobookRow* before = tables.TB_herobook.find(book.id - 1);
    const bool isMet = the<AttributeSources>().hasHeroBookLevel(the<HeroBookMgr>().expList,
                                                                book.id - 1, book.pre_level);
    setText(root, "lb_lastLeve",
            "2." + (before ? before->herobook_name : "") + "升至" + std::to_string(book.pre_level) +
                "级",
            bookVerdict(isMet))
        ->setVisible(book.pre_level != 0);
}

void UIHeroBookAdvance::showTraining(std::int64_t exp) {
    const DTBag& bag = the<DTBag>();
    const ItemCount& item = mLevel->needSoul;
    const int held = bag.getItemCountByItemID(item.id);
    const Text* name = setText(root, "lb_propsName", "【 " + bag.getName(item.id) + ":");
    Text* const count = setText(root, "lb_propsCount", held, bookVerdict(held >= item.count));
    // The three texts are placed one behind the other, since the width of each varies; the order
    // must be name, held, needed.
    placeAfter(*count, *name, 4);
    placeAfter(*setText(root, "lb_propsCountNeed", "/" + std::to_string(item.count) + " 】"),
               *count);

    // `levelExp` is the total at which the level ends and `Exp` the part that belongs to it. With
    // 500 and 200 the level starts at 300, so a total of 350 shows 50/200 and a quarter of the
    // bar.
    const std::int64_t gathered = exp - (mLevel->levelExp - mLevel->Exp);
    setText(root, "lb_material_count", fractionText(gathered, mLevel->Exp));
    // Rounded up, so that even 1 of 300 shows as one percent.
    widget<LoadingBar>("pb_exp")->setPercent(
        std::ceil(percentOf(static_cast<double>(gathered), mLevel->Exp)));

    // Without a following row the list gets no next values and writes "Max" in their place.
    const TpromoteRow* next = the<AttributeSources>().heroBookRow(mBookId, mLevel->level + 1);
    setLvAttribute(mLevel->addAttribute, next ? next->addAttribute : std::vector<AttributeValue>());
}

void UIHeroBookAdvance::setLvAttribute(const std::vector<AttributeValue>& now,
                                       const std::vector<AttributeValue>& next) {
    ListView* const list = widget<ListView>("lv_attribute");
    // The rows are built anew at each drawing, so the old ones must go first.
    list->removeAllItems();
    // Both lists are matched by place, not by attribute, so they must have the same order. Where
    // the next level has three and the present one two, the third row shows 0 as its base.
    for (std::size_t place = 0; place < (next.empty() ? now : next).size(); ++place) {
        const bool isHeld = place < now.size();
        const auto* attribute =
            the<Tables>().TB_attribute.find((isHeld ? now : next)[place].attribute);
        // An attribute without a row still gets its line, with an empty name and type 0.
        const int type = attribute ? attribute->valueType : 0;
        const auto row = loadPart("res/ui/UIHeroBookItem3.json");
        setText(row.get(), "lb_attribute", attribute ? attribute->name : "");
        setText(row.get(), "lb_base", amountText(type, isHeld ? now[place].value : 0));
        setText(row.get(), "lb_up", next.empty() ? "Max" : amountText(type, next[place].value));
        list->append(row);
    }
}

void UIHeroBookAdvance::onUp() {
    HeroBookMgr& books = the<HeroBookMgr>();
    // The state is read at the tap, not taken from the last drawing. For training, holding exactly
    // the needed count is enough.
    if (!books.expList.contains(mBookId)) {
        books.sendActiveTpromote(mBookId);
    } else if (the<DTBag>().getItemCountByItemID(mLevel->needSoul.id) >= mLevel->needSoul.count) {
        books.sendTpromoteUp(mBookId);
    } else {
        showRedNotice("升级所需材料不足", BookTipSeconds);
    }
}

void UIHeroBookAdvance::tpromoteUpCallback(const NotifyEvent& event) {
    // The player may have turned the page since he asked.
    setData(mBookId);
    // The server's number is the extra share: 1 is told as double, 2 as triple. At 0 the plain
    // message is shown.
    const int crit = whole(event.data["crit"]);
    const TipLine gained{std::to_string(event.data["addExp"].whole()), colors::Green};
    if (crit > 0) {
        the<Tips>().showRoleTips({{"恭喜获得", colors::Gold},
                                  {std::to_string(crit + 1), colors::Green},
                                  {"倍暴击，进度增加", colors::Gold},
                                  gained},
                                 BookTipSeconds);
    } else {
        the<Tips>().showRoleTips({{"提升成功，进度增加"}, gained}, BookTipSeconds);
    }
}

}  // namespace game
