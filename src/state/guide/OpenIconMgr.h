#pragma once

#include <optional>
#include <set>
#include <string>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

struct NotifyEvent;

/// Which functions of the game the role has unlocked, by their menu key, such as "beibao". A level
/// or a main quest unlocks one: the server is told, and the town's menu celebrates it.
class OpenIconMgr : public engine::Owner {
public:
    /// The event after the server has told which they are.
    static constexpr const char* TOLD = "onIconsTold";

    void registerMsg();
    void destroy();

    /// Adds, without ado, all that the role's level and its story have reached.
    void initOpenList();
    const std::set<std::string>& getOpenList() const { return openList; }
    bool checkIfInOpenList(const std::string& key) const { return openList.contains(key); }
    /// "60级开启", or the quest that unlocks it, as `questAhead` says it.
    std::string whenOpen(const std::string& key) const;
    void insertToOpenList(const std::string& key) { openList.insert(key); }

    // Outside a town the celebration waits for `checkIfOpenIconNow`.

    /// That quest has been handed in.
    void openIconByTask(int questId);
    /// The role has risen from one level to another, be it several at once.
    void openIconByLevel(int before, int level);
    void checkIfOpenIconNow();
    bool checkIfWaitingOpen() const { return waitOpenIcon.has_value(); }
    /// False while a button is about to appear or the guide holds the player's hand.
    bool isCanOpenOtherUI() const;

private:
    void onLevelUp(const NotifyEvent& rise);
    void recvIconList(const engine::Value& message);
    void unlock(const std::string& key);

    std::set<std::string> openList;
    std::optional<std::string> waitOpenIcon;
};

}  // namespace game
