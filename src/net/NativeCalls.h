#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Value.h"

namespace game {

/// What the client tells the operator's code on the phone: that somebody wants to log in, and how
/// the role is doing. Each operator wants to hear other things. On machines without a phone's side
/// nothing happens.
class NativeCalls {
public:
    /// Whether there is an operator's side at all.
    bool isAndroid() const;
    std::string getPlatformId() const;

    /// Opens the operator's login; its result comes back through `NativeCallbacks`.
    void showLogin();
    /// Opens the operator's account centre.
    void showPlatformCenter();
    /// Remembered for `setServer` and `setRoleData`.
    void setServerName(const std::string& name, std::int64_t id);
    /// A role has entered the chosen server. Told once for each `setServerName`.
    void setServer(const std::string& roleName);
    void setLevel(int level);
    void setTaskBegin(const std::string& questName);
    void setTaskComplete(const std::string& questName);

    enum class Currency { Money = 0, Gold = 1, LockGold = 2 };
    void setMoneyNum(std::int64_t amount, Currency currency);

    void setCopyBegin(const std::string& copyName);
    /// How the copy ended that began last; nothing without one.
    void setCopyFail();
    void setCopyComplete();
    void setRoleData(std::int64_t playerId, const std::string& roleName, int level);

private:
    void tell(const char* channel, const char* method, const std::vector<engine::Value>& arguments,
              const char* signature);
    void endCopy(const char* method);

    std::string mServerName;
    std::string mServerId;
    std::string mCopyName;
};

}  // namespace game
