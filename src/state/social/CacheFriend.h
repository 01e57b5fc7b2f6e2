#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/net/Requests.h"

namespace game {

/// Another player, as lists of friends show them.
struct ContactRecord {
    std::int64_t id = 0;
    std::string name;
    int lv = 0;
    int profession = 0;
    std::int64_t fight = 0;

    static ContactRecord of(const engine::Value& values);
    bool operator==(const ContactRecord&) const = default;
};

/// The role's friends, who would like to be one, and who visited whom today. What the player does
/// with them is asked here, so that it counts also when its screen has closed before the answer, or
/// has been opened again.
class CacheFriend : public engine::Owner {
public:
    using Contacts = std::vector<ContactRecord>;

    /// The event after every answer and every word of the server about these lists.
    static constexpr const char* CHANGED = "onContactsChanged";

    void registerMsg();
    void init();
    void cleanData() { init(); }

    enum FriendAction { REFUSE = 0, AGREE = 1 };
    /// Players are asked from several screens, and the answer counts wherever the player is by
    /// then.
    void sendAddFriend(std::int64_t id);
    void sendDeleteFriend(std::int64_t id);
    void sendVisitFriend(std::int64_t id);
    /// Collects what the visitors have brought.
    void sendGetReward();
    void sendAskingAddFriend(std::int64_t id, FriendAction action);
    /// The same for all applicants.
    void sendOneKeyOperate(FriendAction action);

    // In the order in which they came.
    const Contacts& getFriendList() const { return mFriends; }
    const Contacts& getApplyList() const { return mApplicants; }
    /// Those whose visit has not been rewarded yet.
    const Contacts& getVisitorList() const { return mVisitors; }
    int getTodayVisitorNum() const;

    // The record, or nothing. It stands until the list changes.
    const ContactRecord* getFriendById(std::int64_t id) const;
    const ContactRecord* getApplyerById(std::int64_t id) const;
    const ContactRecord* getVisitorById(std::int64_t id) const;
    /// The id, if the role has visited that friend today.
    std::optional<std::int64_t> getVisitorFriendById(std::int64_t id) const;

    // Nobody is listed twice, and a friend no longer asks to be one.
    void addFriend(const ContactRecord& contact);
    void addApplyer(const ContactRecord& contact);
    void addVisitor(const ContactRecord& contact);
    void addVisitorFriend(std::int64_t id);
    void deleteFriend(std::int64_t id);
    void deleteApplyer(std::int64_t id);
    /// The visits have been rewarded.
    void clearVisitor();

private:
    void recvGetFriendData(const engine::Value& message);
    void pushAddFriendApply(const engine::Value& message);
    void pushActionFriend(const engine::Value& message);
    void pushVisitorInfo(const engine::Value& message);
    void recvAddFriend(const engine::Value& message);
    void onAnswered(const engine::Value& answer);
    void settleApplicant(std::int64_t id, const engine::Value& action);

    Contacts mFriends;
    Contacts mApplicants;
    Contacts mVisitors;
    /// On which day a player's visit was rewarded, and on which the role visited whom. A server need
    /// not say when a day is over.
    std::map<std::int64_t, std::int64_t> mCollected;
    std::map<std::int64_t, std::int64_t> mVisited;
    Requests mRequests;
};

}  // namespace game
