#pragma once

#include "practice/role/Role.h"

namespace practice {

// Quests, as the other features see them: these tell what a role has done, and the quests find out
// whether they have asked for it.

/// Something that quests may have asked for.
struct Deed {
    /// A QuestTarget::OrderTypeIs.
    int kind;
    /// What it was done to or with: an item, a level, a monster, somebody to talk to.
    int subject = 0;
    int count = 1;
    /// What level, or how many, it has come to.
    int reached = 0;
};

/// Counts the deed for every quest under way. The client hears of those that it brought further.
void noteDeed(Role& role, const Deed& deed);

/// Whether a quest that is under way asks for that item.
bool isLookingFor(Role& role, int itemId);

/// The role has joined or left a guild, which has quests of its own. What he has finished is paid,
/// and what he has not waits for his next guild.
void beginGuildQuests(Role& role);
void endGuildQuests(Role& role);

}  // namespace practice
