#pragma once

#include <deque>

#include "src/world/role/reactions/KnockBack.h"

namespace game {

class Entity;

/// Keeps bosses and players from being juggled for ever: one who has lost too much, or has been
/// lifted too often, within ten seconds is thrown out of reach by the next reaction.
class BeHitProtect {
public:
    explicit BeHitProtect(const Entity& role) : mRole(role) {}

    void updateRecordHurt(double damage);
    void updateRecordAttackType(BoxAttackType type);
    bool isTriggerProtect() const;
    static KnockBack::Reaction getFixedAttackTypeStateMoveData();
    void cleanRecord();

private:
    struct Record {
        double time;
        double hurt;
    };

    static void append(std::deque<Record>& records, double hurt);
    bool isProtectable() const;

    const Entity& mRole;
    std::deque<Record> mHurtRecord;
    std::deque<Record> mBeHitFloatRecord;
};

}  // namespace game
