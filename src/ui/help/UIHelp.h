#pragma once

#include <optional>

#include "src/ui/common/lists/RowList.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/help/ReportForm.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The help desk: a form for reports, answers to common questions, and how to reach the operator.
/// Five taps on the portrait there show the version of the resources.
class UIHelp : public UIBase {
protected:
    void onEnter() override;
    void onExit() override;

private:
    void initContactView();
    void initHelpView();
    void onPortraitTapped();

    std::optional<ReportForm> mReport;
    std::optional<RowList> mQuestions;
    std::optional<TabGroup> mTabs;
    int curClickCount = 0;
};

}  // namespace game
