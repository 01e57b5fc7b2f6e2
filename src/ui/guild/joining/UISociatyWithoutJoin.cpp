/*
 * Switches between the list of guilds and the founding view, which share one holder. On entry it
 * asks for the number of guilds, and the answer picks the first tab. A notification after which
 * the role has a guild closes this screen and opens that guild's.
 */
#include "src/ui/guild/joining/UISociatyWithoutJoin.h"

#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/DTGuild.h"
#include "src/ui/guild/GuildWords.h"
#include "src/ui/guild/joining/UISociatyCreate.h"
#include "src/ui/guild/joining/UISociatyList.h"

namespace game {

using namespace engine;

void UISociatyWithoutJoin::onEnter() {
    UIBase::onEnter();
    whenTapped("BtnBack", [this] { goBack(); });
    for (const char* event : {DTGuild::RANKED, DTGuild::TOLD}) {
        the<NotifyMgr>().reg(event, callback<&UISociatyWithoutJoin::onRanked>(this));
    }
    mTabs.emplace(root, std::vector<TabGroup::Tab>{{"tabList"}, {"tabCreate"}},
                  [this](int tab) { showTab(tab); });
    fetch(protocolno::GUILD_SHOW_NUM, {}, [this](const Value& answer) {
        if (isAnsweredWith(answer, msgno::GUILD_SHOW_NUM_SUCCESS, "获取公会列表失败")) {
            mGuildCount = countOf(answer["p"]["num"]);
        }
        // A tab chosen before the answer came is kept. After a failed request the count is still
        // 0, so founding opens.
        if (mTabs->current() < 0) mTabs->choose(mGuildCount < 1 ? CreateTab : ListTab);
    });
}

void UISociatyWithoutJoin::showTab(int tab) {
    Widget* const holder = widget("viewHolder");
    // The list keeps a reference to `mGuildCount`, so a count that arrives later reaches it too.
    if (tab == ListTab && !listUI) listUI = holder->add(make<UISociatyList>(mGuildCount));
    if (tab == CreateTab && !createUI) createUI = holder->add(make<UISociatyCreate>());
    if (createUI) createUI->setVisible(tab == CreateTab);
    if (!listUI) return;
    listUI->setSearching(false);
    listUI->setVisible(tab == ListTab);
    if (tab == ListTab) listUI->fetchFirst();
}

void UISociatyWithoutJoin::goBack() {
    // During a search, back leads to the full list first and closes the screen only the next time.
    if (listUI && listUI->isSearching()) return listUI->setSearching(false);
    close();
}

void UISociatyWithoutJoin::onRanked() {
    if (the<DTRole>().guildID == 0) return;
    close();
    // He may be told it twice.
    the<Screens>().openInTown("UISociatyAlreadyJoin");
}

}  // namespace game
