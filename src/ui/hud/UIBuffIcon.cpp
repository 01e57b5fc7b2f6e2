/*
 * Keeps an icon for each running buff that has a picture, and a detail box for the icon under the
 * finger. A COUNTED notice leads to updateBuff, which rebuilds buffBakList from the cache, reuses
 * the pictures it still has and drops the rest. The touch listener of an icon opens and closes the
 * box. While the box is open, currShowBuffDetailId holds its buff, so the next notice can refresh
 * the text; 0 means closed.
 */
#include "src/ui/hud/UIBuffIcon.h"

#include <algorithm>

#include "src/base/NotifyMgr.h"
#include "src/state/role/CacheBuff.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

namespace {

constexpr Size BuffIconSize{30, 30};
constexpr float BuffIconStep = 35;
constexpr int BUFF_ICON_LINE_MAX = 6;

}  // namespace

UIBuffIcon::UIBuffIcon()
    : HudPanel("res/ui/UIBuffIcon/UIBuffIcon.json"), mDetail(widget("BuffDetailLayer")) {
    the<NotifyMgr>().reg(CacheBuff::COUNTED, callback<&UIBuffIcon::updateBuff>(this));
}

void UIBuffIcon::updateBuff() {
    std::map<int, Icon> former = std::exchange(buffBakList, {});
    for (const ServerBuff& buff : the<CacheBuff>().getBuffsByPlayerId(the<DTRole>().mPlayerID)) {
        const BuffRow* row = the<Tables>().TB_Buff.find(buff.id);
        // A buff skipped here stays in `former`, so an icon that it had is removed below.
        if (buff.time <= 0 || row == nullptr || row->icon.empty()) continue;
        const auto known = former.extract(buff.id);
        Widget* picture = known ? known.mapped().picture : addIcon(*row);
        const int place = static_cast<int>(buffBakList.size());
        const int column = place % BUFF_ICON_LINE_MAX;
        const int line = place / BUFF_ICON_LINE_MAX;
        picture->setPosition({BuffIconStep * column, -BuffIconStep * line});
        // Capped before the cast, because a double beyond the range of int has no defined result.
        buffBakList[buff.id] = {picture, static_cast<int>(std::min(buff.time, 1e9))};
    }
    for (const auto& [id, ended] : former) ended.picture->removeFromParent();
    // Any ended buff closes the box, even if another one was shown. This must come before the
    // refresh below, since showDetail looks its buff up with at(), which throws for an id that is
    // gone.
    if (!former.empty()) hideDetail();
    if (currShowBuffDetailId != 0) showDetail(*the<Tables>().TB_Buff.find(currShowBuffDetailId));
}

std::string UIBuffIcon::timeText(int seconds) {
    constexpr std::pair<int, const char*> Units[] = {
        {86400, " 天"}, {3600, " 小时"}, {60, " 分钟"}};
    for (const auto& [length, word] : Units) {
        // Strictly greater, so 3600 gives "60 分钟" and 3601 gives "1 小时". The division drops the
        // remainder: 7199 is still "1 小时".
        if (seconds > length) return std::to_string(seconds / length) + word;
    }
    return std::to_string(seconds) + " 秒";
}

Widget* UIBuffIcon::addIcon(const BuffRow& buff) {
    Picture* icon = widget("BuffLayer")->add(createImage(buff.icon));
    icon->setName("buff");
    icon->setTag(buff.buff_id);
    icon->setContentSize(BuffIconSize);
    icon->setTouchEnabled(true);
    // The listener keeps a reference to the table row, so the row must outlive the icon.
    icon->setTouchListener([this, &buff](Widget&, TouchPhase phase) {
        if (phase == TouchPhase::Began) showDetail(buff);
        if (phase == TouchPhase::Ended || phase == TouchPhase::Cancelled) hideDetail();
    });
    return icon;
}

void UIBuffIcon::showDetail(const BuffRow& buff) {
    constexpr float Margin = 10;
    currShowBuffDetailId = buff.buff_id;
    Text* describe = widget<Text>("BuffDescribe");
    Text* time = widget<Text>("BuffSurplusTime");
    Widget* back = widget("BuffDetailBg");
    widget<Text>("BuffName")->setText(buff.name);
    describe->setText(buff.describe_main);
    time->setText(timeText(buffBakList.at(buff.buff_id).secondsLeft));
    // The texts hang by their upper edge.
    time->setY(describe->y() - describe->contentSize().height - Margin / 2);
    // The lower edge of the time text lies at its y less its height, so this reaches from zero
    // down to that edge, plus the margin.
    back->setContentSize(
        {back->contentSize().width, time->contentSize().height - time->y() + Margin});
    back->setY(-back->contentSize().height / 2);
    mDetail->setVisible(true);
}

void UIBuffIcon::hideDetail() {
    currShowBuffDetailId = 0;
    mDetail->setVisible(false);
}

}  // namespace game
