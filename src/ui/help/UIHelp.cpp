/*
 * Fills three tabs: the report form, the questions from `TB_faq`, and the contact lines from
 * `TB_customService`. The form lives as long as the screen and hands over its draft on exit.
 */
#include "src/ui/help/UIHelp.h"

#include "src/base/GameVersion.h"
#include "src/net/NativeCalls.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

void showAccountCentre() {
    if (the<NativeCalls>().isAndroid()) return the<NativeCalls>().showPlatformCenter();
    showRedNotice("此版本没有账号中心", LongTip);
}

}  // namespace

void UIHelp::onEnter() {
    UIBase::onEnter();
    whenTapped("BtnBack", [this] { close(); });
    initContactView();
    initHelpView();
    // The form must exist before the first tab is chosen, since the listener of the tabs calls
    // into it.
    mReport.emplace(*widget("PanelGM"));
    // A change of tab takes back the chosen kind of problem, but not the written text.
    mTabs.emplace(
        root,
        std::vector<TabGroup::Tab>{
            {"BtnGM", "PanelGM"}, {"BtnHelp", "PanelHelp"}, {"BtnContact", "PanelContact"}},
        [this](int) { mReport->chooseType(0); }, colors::OldGold);
    mTabs->choose(0);
}

void UIHelp::onExit() {
    if (mReport) mReport->keepWritten();
    UIBase::onExit();
}

void UIHelp::initContactView() {
    setText(root, "TextVersion", "版本号" + GameVersion::GetCurrentVersion());
    setText(root, "TextPlayerID", the<DTRole>().mPlayerID);
    for (const CustomServiceRow* line : the<Tables>().TB_customService.inOrder()) {
        // A row fills the label that bears its ID, such as "Text3" for 3; a row without a label is
        // skipped.
        if (auto* label = findNodeByName<Text>(root, "Text" + std::to_string(line->ID))) {
            label->setText(line->entry + " " + line->content);
        }
    }
    whenTapped("ImgRole", [this] { onPortraitTapped(); });
    whenTapped("BtnAccountCenter", showAccountCentre);
}

void UIHelp::initHelpView() {
    // The list's callback keeps its own copy of `rows`, as it is called after this method has
    // returned.
    const auto rows = the<Tables>().TB_faq.inOrder();
    mQuestions.emplace(*widget<ListView>("LVHelp"), *widget("rowQuestion"),
                       [rows](Widget& row, RowList::Id, int index) {
                           setText(&row, "question", "问:" + rows.at(index)->question);
                           setText(&row, "answer", "答:" + rows.at(index)->answer);
                       });
    mQuestions->showCount(rows.size());
}

void UIHelp::onPortraitTapped() {
    constexpr int TapsForVersion = 5;
    // Taps one to four keep the version hidden and the fifth shows it, setting the count to -1.
    // The sixth makes it 0 and hides it, so the eleventh shows it again.
    const bool isShown = ++curClickCount == TapsForVersion;
    widget("TextVersion")->setVisible(isShown);
    // The tap that hides it again does not count.
    if (isShown) curClickCount = -1;
}

}  // namespace game
