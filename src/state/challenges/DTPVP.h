#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/net/Requests.h"
#include "src/state/challenges/RankLists.h"

namespace game {

/// The arena: the own standing, the rivals to choose from, the last fights and the shop. What was
/// answered last stands until the next answer.
class DTPVP : public engine::Owner {
public:
    /// The event of the answer to whoever wants to enter the arena.
    static constexpr const char* TOLD = "onArenaTold";
    /// The event after standing, rivals and fights have changed for whoever is there.
    static constexpr const char* RENEWED = "onArenaRenewed";
    /// The event after points were spent in the shop: the seat that was bought.
    static constexpr const char* BOUGHT = "onArenaBought";
    /// The same two of the shop and its goods.
    static constexpr const char* SHOP_TOLD = "onArenaShopTold";
    static constexpr const char* SHOP_RENEWED = "onArenaShopRenewed";

    struct PlayerInfo {
        std::string player_name;
        int player_lv = 0;
        int profession = 0;
        /// What the arena's shop takes.
        std::int64_t point = 0;
        int ranking = 0;
        int h_ranking = 0;
        /// Challenges left.
        int c_times = 0;
    };
    struct Rival {
        std::string player_name;
        int player_lv = 0;
        int profession = 0;
        std::int64_t fight = 0;
        int ranking = 0;
    };
    struct Fight {
        std::int64_t player_id = 0;
        std::string player_name;
        bool isWon = false;
        int c_rank = 0;
        bool isChallenger = false;
    };
    struct Seat {
        int item_id = 0;
        int num = 0;
        std::int64_t price = 0;
        bool isBought = false;

        bool operator==(const Seat&) const = default;
    };
    static constexpr int Seats = 6;

    PlayerInfo player_info;
    std::vector<Rival> people;
    std::vector<Fight> record;
    /// For `UIPVPRank`; no message fills it.
    std::vector<RankEntry> rank;
    /// Seat 1 to 6.
    std::map<int, Seat> shop;
    /// Seconds until the shop changes by itself. The open shop counts them down.
    std::int64_t shop_time = 0;

    void registerMsg();

    void sendGetPlayers();
    /// For the open arena, where standing and rivals are others by now.
    void renewPlayers();
    /// Challenges the rival of that ranking. The fight itself comes as a change of scene.
    void sendFight(int ranking);
    void sendGetShop();
    /// For the open shop, whose goods are others by now.
    void renewShop();
    void sendBuy(int seat);
    void sendRefresh();

private:
    void recvOpenUI(const engine::Value& message);
    void askForRivals(Requests& requests, const char* news);
    void takeStanding(const engine::Value& arena);
    void askForShop(Requests& requests, const char* news);
    void lookAgain();
    void takeShop(const engine::Value& seats);
    void noteBought(int seat);

    /// Of whoever wants to enter, whatever an open screen waits for.
    Requests mVisits;
    Requests mRequests;
};

}  // namespace game
