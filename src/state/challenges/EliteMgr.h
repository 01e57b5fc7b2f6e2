#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/net/Requests.h"

namespace game {

/// How the role, and the fastest of all, have fared in one elite copy. Times are seconds.
struct EliteCopyState {
    int star = 0;
    int left_times = 0;
    /// None until he has cleared it.
    std::optional<int> my_min_time;
    /// None until anybody has.
    std::optional<int> min_time;
    std::string recordHolder;
};

/// The way into the elite copies: their state is fetched anew each time, and the answer opens
/// the screen. The server opens it too, for whoever comes back from one.
class EliteMgr : public engine::Owner {
public:
    /// The event of the answer to whoever wants to enter.
    static constexpr const char* TOLD = "onEliteTold";

    /// The levels that the role may see.
    std::map<int, EliteCopyState> eliteData;
    /// Challenges left for all levels together, where the server counts so.
    std::optional<int> remain_times;
    /// The level that the next screen begins on; 0 for none.
    int selectFubenID = 0;

    void registerMsg();
    void destroy();
    void requestEliteData();
    /// The same, and the screen begins on that level; 0 for where the player left off.
    void goToEliteLevel(int levelId);
    /// What an answer carries, for `eliteData` and `remain_times`.
    void setEliteData(const engine::Value& told);

private:
    void openEliteUI(const engine::Value& message);

    Requests mRequests;
};

}  // namespace game
