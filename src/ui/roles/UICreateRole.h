#pragma once

#include <string>

#include "engine/widget/EditBox.h"
#include "src/ui/roles/RoleFigures.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Where a new role gets its profession and its name. The client turns down names that are too
/// short, too long, indecent or oddly written; the server has the last word.
class UICreateRole : public UIBase {
public:
    UICreateRole() : UIBase("res/ui/UICreateRole.json") {}

    /// Chinese characters count one, ASCII characters a half.
    static double nameLength(const std::string& name);
    /// What is wrong with a name; empty when nothing is.
    static std::string nameFault(const std::string& name);

protected:
    void onEnter() override;

private:
    void onFiguresLoaded();
    void makeNameBox();
    void showProfessions();
    void selectProfession(int profession);
    void drawRandomName();
    void onCreate();
    void onCreated(const std::string& name, const engine::Value& answer);
    /// If he was, another try would only say that his name is taken.
    void lookWhetherCreated(const std::string& name);
    void backToSelection();

    int selectTag = 1;
    /// False while the server has not answered.
    bool btnState = true;
    engine::EditBox* mName = nullptr;
    RoleFigures mFigures;
};

}  // namespace game
