#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

#include "engine/data/Value.h"

namespace practice {

using engine::Value;

/// Everything that the server remembers: accounts and their roles, as plain tables in which each
/// feature keeps an entry of its own. Kept in one file, written whole, which no two of these can
/// have open at a time.
class World {
public:
    /// Continues what stands in `file`; without a file all is forgotten in the end. Throws an Error
    /// for a file that is no world, so that nobody's roles are written over, and for one that is
    /// open elsewhere.
    explicit World(std::filesystem::path file = {});
    ~World();
    World(const World&) = delete;

    /// The account of that name, made when missing.
    Value& account(const std::string& name) { return mData.at("accounts").at(name); }
    /// All accounts by their names.
    const Value& accounts() const { return mData["accounts"]; }
    /// The role with that id; an empty table is no role.
    Value& player(std::int64_t id) { return mData.at("players").at(id); }
    /// All roles, id to role.
    const Value& players() const { return mData["players"]; }
    /// The id of the role with that name; 0 when nobody is called so.
    std::int64_t playerNamed(const std::string& name) const;
    void removePlayer(std::int64_t id) { mData.at("players").set(id, {}); }
    /// What belongs to no role: guilds, rankings, shops.
    Value& common(const std::string& feature) { return mData.at("common").at(feature); }

    /// A number that was never given before, from `least` on.
    std::int64_t newId(std::int64_t least = 0);

    /// Writes the file if anything has changed, but never what could not be read at the next start.
    /// What somebody else has put there meanwhile is kept beside it, as ".found". False while the
    /// file lacks anything that stands here.
    bool save();

private:
    void lock();
    bool keepWhatOthersPutThere();

    std::filesystem::path mFile;
    std::filesystem::file_time_type mWritten{};
    int mLock = -1;
    Value mData;
    Value mSaved;
};

}  // namespace practice
