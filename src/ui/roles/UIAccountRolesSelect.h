#pragma once

#include <string>
#include <vector>

#include "engine/widget/Widget.h"
#include "src/ui/roles/RoleFigures.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The account's roles: pick one and enter the game with it, delete one, or go and make another.
class UIAccountRolesSelect : public UIBase {
public:
    UIAccountRolesSelect() : UIBase("res/ui/UIAccountRolesSelect_main.json") {}

protected:
    void onEnter() override;

private:
    struct AccountRoleEntry {
        int lv = 0;
        std::int64_t pid = 0;
        std::string name;
        int profession = 0;
    };

    void onFiguresLoaded();
    void fetchRoles();
    void onRoles(const engine::Value& answer);
    void onDelete();
    void enterSelected();

    void showCells();
    void addRoleCell(const AccountRoleEntry& role);
    void addEmptyCell();
    engine::Widget* addCell();
    void onEmptyCell(engine::Widget& cell, engine::TouchPhase phase);
    /// An index into `accountRolesData`; -1 selects none.
    void select(int index);
    const AccountRoleEntry* selected() const;

    std::vector<AccountRoleEntry> accountRolesData;
    int curSelectedCell = -1;
    RoleFigures mFigures;
};

}  // namespace game
