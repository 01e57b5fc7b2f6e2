#pragma once

#include <optional>
#include <vector>

#include "engine/widget/Button.h"
#include "engine/widget/ListView.h"
#include "src/ui/login/ServerEntry.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Where the player picks a game server: the one used last, the newest four, and all of them in
/// zones of ten. The list comes from the back office each time the screen opens.
class UIServerList : public UIBase {
public:
    UIServerList() : UIBase("res/ui/UIServerList.json") {}

protected:
    void onEnter() override;

private:
    void onServers(const std::string& answer);
    void onStart();
    void showZones();
    void addZone(int zone, const std::string& title);
    void selectZone(engine::Button& button, int zone);
    void showRecommended();
    void showZone(int zone);
    void addCaption(const std::string& text);
    /// A row of servers from positions `first` to `last`, counted from 0, two to a row.
    void addServers(std::size_t first, std::size_t last);
    std::shared_ptr<engine::Button> serverButton(const ServerEntry& entry, bool isNew);
    void selectServerButton(engine::Button& button, const ServerEntry& entry);
    bool isNewServer(const std::string& name) const;

    std::vector<ServerEntry> serverlist;
    std::optional<ServerEntry> lastLogin;
    std::optional<ServerEntry> selectServer;
    engine::ListView* mZones = nullptr;
    engine::ListView* mServers = nullptr;
};

}  // namespace game
