#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "engine/data/Value.h"
#include "src/rules/fight/FightingPower.h"

namespace practice {

class Server;

/// Works out what fighters are worth by the very rules that the client uses, so that both sides see
/// the same numbers. A role is given by its record. There is one: `server.shared<Sheets>()`.
class Sheets {
public:
    explicit Sheets(Server& server);

    double maxHpOf(const engine::Value& record) const;
    double maxHpOf(const game::MonsterRow& monster) const;
    double maxHpOf(const game::BarrierRow& barrier) const;
    std::int64_t powerOf(const engine::Value& record) const;
    /// What a plain blow of the role takes from that monster; 0 when it is dodged.
    double hurtOf(const engine::Value& record, const game::MonsterRow& monster,
                  engine::Random& chance) const;
    /// What a piece adds to it.
    std::int64_t powerOf(const game::ItemRecord& piece) const;
    /// The rows of TB_passiveSkillData that the role has learned or wears.
    std::vector<std::string> passivesOf(const engine::Value& record) const;

    /// Also finds the rows of stars, levels and books.
    const game::AttributeSources& sources() const { return mSources; }

private:
    /// Empty for a role that the tables know nothing of.
    game::OriginAttributeSet originOf(const engine::Value& record) const;
    double maxHpOf(int profession, const game::OriginAttributeSet& origin) const;

    const game::Tables& mTables;
    const game::AttributeMgr mAttributes;
    const game::AttributeSources mSources;
    const game::FightingPower mPower;
};

/// The rows of the skill book that the role has reached, one for each skill: the highest that an
/// update has left there.
std::vector<int> skillRowsOf(const game::Tables& tables, const engine::Value& record);

}  // namespace practice
