#pragma once

#include <map>
#include <vector>

#include "engine/base/Callback.h"
#include "src/net/Requests.h"
#include "src/state/bag/DTBag.h"

namespace game {

struct NotifyEvent;

/// A piece of equipment that the forge can work on.
struct ForgeCandidate {
    ItemPlace place;
    ItemRecord item;
};

/// What the role has learned to forge and to brew, and which equipment can be forged.
class CacheRefineSoul : public engine::Owner {
public:
    /// The event after other recipes are known.
    static constexpr const char* CHANGED = "onForgeChanged";
    /// The event of a piece that was forged, and that of a pill: whether it is one.
    static constexpr const char* FORGED = "onForged";
    static constexpr const char* BREWED = "onBrewed";

    struct Drug {
        /// Whether its recipe is learned.
        bool activate = false;
        /// How many the role has taken.
        int use_count = 0;
    };
    struct RefineSoulData {
        /// The scrolls of the learned recipes.
        std::vector<int> forgeData;
        /// Pill to what is known of it.
        std::map<int, Drug> drugData;
    };
    enum equipType : int { Weapon = 1, Armor = 2, Jewelry = 3 };

    void registerMsg();
    void cleanData() { mData = {}; }

    const RefineSoulData& getRefineSoulData() const { return mData; }
    bool isLearnedForgeRecipe(int equipmentId) const;
    bool isLearnedPharmaceuticalRecipe(int pillId) const;

    /// All that can rise a step or has reached its last one: the lower steps first.
    std::vector<ForgeCandidate> getEquipList() const;
    /// All of that type that is strengthened as far as it goes and can become something better.
    std::vector<ForgeCandidate> getEquipListByType(int type) const;
    bool isEquipCanForge(int itemId, int strengthen, int step) const;
    bool isEquipMaxStep(int itemId, int step) const;
    /// The pills of that quality, the learned ones first.
    std::vector<int> getPharmaceuticalByQuality(int quality) const;
    /// How many levels the role still needs before it may take another of this pill; 0 also when it
    /// may take no more.
    int getNeedAdvanceLevel(int pillId) const;
    int getBaiYaoCountById(int soulId) const;

    void client2ServerLearnRefineSoulData(int id);
    void client2ServerComposeRefineSoulData(int pillId, int count);
    void client2ServerComposeRefineSoulDataEquip(int equipmentId, const ItemPlace& place);
    /// Whether either of the two is unanswered.
    bool isWaiting() const { return mRequests.isWaiting(); }

private:
    /// Everything in the bag and then on the body that `isWanted`.
    template <class IsWanted>
    std::vector<ForgeCandidate> candidates(IsWanted isWanted) const;

    void Server2ClientGetRefineSoulDataCallBack(const engine::Value& message);
    void server2clientUpdateRefineSoulData(const engine::Value& message);
    void Server2clientLearnRefineSoulData(const engine::Value& message);
    void recvCompose(const engine::Value& message);
    void recvComposeEquip(const engine::Value& message);

    void onPillRefused(const NotifyEvent& pill);

    void takeDrugs(const engine::Value& drugs);

    RefineSoulData mData;
    Requests mRequests;
};

}  // namespace game
