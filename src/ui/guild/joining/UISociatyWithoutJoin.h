#pragma once

#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/stack/UIBase.h"

namespace game {

class UISociatyCreate;
class UISociatyList;

/// The guild screen of a player who has none: one tab lists the guilds, the other founds one. It
/// first asks how many there are, and begins with founding when there is none to join. Each view is
/// made when it is first shown and kept from then on. Whoever has a guild then sees that one.
class UISociatyWithoutJoin : public UIBase {
protected:
    void onEnter() override;

private:
    enum Tab { ListTab, CreateTab };

    void showTab(int tab);
    void goBack();
    void onRanked();

    std::optional<TabGroup> mTabs;
    int mGuildCount = 0;
    engine::Weak<UISociatyList> listUI;
    engine::Weak<UISociatyCreate> createUI;
};

}  // namespace game
