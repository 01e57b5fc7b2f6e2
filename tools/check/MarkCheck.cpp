/*
 * Measures how far the red ground of a monster's skill reaches and how far its blows do, and
 * complains where the blows go further. checkMarks pairs monsters with their skills and builds a
 * MarkedSkill for each pair. Its constructor does the measuring: it walks the parts of the skill
 * and widens one Stretch for marks and one for blows, which check then compares. Negative x in the
 * tables lies ahead, hence the many minus signs.
 */
#include <algorithm>
#include <cmath>

#include "src/tables/Marks.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// How far something reaches, ahead and into the depth. It is counted from where the skill began,
/// and after a leap from where that ends.
struct Stretch {
    double ahead = 0;
    double deep = 0;

    // The two grow apart from each other, so the result may join the length of one box with the
    // depth of another. As both start at 0, what ends behind the start adds nothing.
    void include(double furtherAhead, double deeper) {
        ahead = std::max(ahead, furtherAhead);
        deep = std::max(deep, deeper);
    }
};

/// The red ground under one skill of a monster, and what it strikes with its parts and all that
/// they let loose.
class MarkedSkill {
public:
    // modelScale is in percent: 150 makes 1.5, and 0 or less counts as full size.
    MarkedSkill(const Tables& tables, const MonsterRow& monster, const std::string& skillId)
        : mTables(tables), mScale(monster.modelScale > 0 ? monster.modelScale / 100.0 : 1) {
        for (const SkilldataRow* part : partsOf(tables, skillId)) {
            addPart(*part, part->armature.empty() ? monster.armature : part->armature);
        }
    }

    /// Tells of it, and returns false, when it strikes beyond its mark.
    bool check(Content& content) const {
        // Without a mark a skill passes, whatever it strikes. The depth is only compared when the
        // length holds, so there is one complaint at most.
        return mMarkRow == nullptr || (holds(content, mMarked.ahead, mStruck.ahead, " ahead") &&
                                       holds(content, mMarked.deep, mStruck.deep, " aside"));
    }

private:
    bool holds(Content& content, double marked, double struck, const char* way) const {
        // Nobody feels safe so near its end.
        constexpr double edge = 15;
        // With a mark that ends at 200, a blow as far as 215 passes and one as far as 216 doesn't.
        if (struck <= marked + edge) return true;
        content.complain(mMarkRow, {mMarkField,
                                    "red ground as far as the blow reaches, " +
                                        engine::numberText(std::round(struck)) + " points" + way,
                                    "it ends after " + engine::numberText(std::round(marked))});
        return false;
    }

    void addPart(const SkilldataRow& part, const std::string& armature) {
        // Taken before the return below, since a part can have this mark without any motion in
        // SkillsData.
        if (part.tipsType && part.tipsType->armature == Marks::Danger) {
            addMark(part, "tipsType", part.tipsType->action, {}, part.tipsType->scale);
        }
        const SkillsDataRow* figure = mTables.SkillsData.find(armature);
        if (figure == nullptr || !figure->skills.contains(part.name)) return;
        const SkillMotion& motion = figure->skills.at(part.name);
        addBlow(armature, motion.roleAttr.action, mScale, [&](int frame) {
            return Stretch{wayUntil(frame, part, motion.roleAttr), 0};
        });
        for (const auto& [thing, spawns] : motion.components) {
            for (const ComponentSpawn& spawn : spawns) {
                const auto scale = static_cast<float>(spawn.scale);
                if (!spawn.isEffect) {
                    addProjectile(thing, spawn);
                } else if (thing == Marks::Danger) {
                    addMark(*figure, part.name, spawn.action, spawn.position, {scale, scale});
                }
            }
        }
    }

    template <class Row>
    void addMark(const Row& row, const std::string& field, const std::string& action,
                 const Distance& start, engine::Point scale) {
        // Noted before the boxes are looked up, so a mark without boxes still counts as one, with
        // a reach of 0.
        mMarkRow = &row;
        mMarkField = field;
        const ActionBoxes* boxes = boxesOf(mTables, Marks::Danger, action);
        if (boxes == nullptr || boxes->bbox.empty()) return;
        for (const auto& [_, box] : boxes->bbox.front().frames) {
            // A start.x of -40, a box.x of -300, a scale of 0.5 and an mScale of 1.2 give (40 +
            // 150) * 1.2 = 228 ahead.
            mMarked.include((-start.x - box.x * scale.x) * mScale,
                            (start.y + (box.y + box.height) * scale.y) * mScale);
        }
    }

    /// Those that look for somebody, or show where they land, do without red ground.
    void addProjectile(const std::string& armature, const ComponentSpawn& spawn) {
        const FlypropRow* row = projectileOf(mTables, spawn);
        if (row == nullptr || !row->tipsType.empty() || spawn.isFollow || spawn.isCurTarget) return;
        // The monster's scale moves the start but not the flight: position.x -50, xDistance -400
        // and an mScale of 1.2 make 60 + 400 = 460.
        const Stretch end{-spawn.position.x * mScale - spawn.xDistance,
                          std::abs(spawn.position.y) * mScale + std::abs(spawn.yDistance)};
        addBlow(armature, spawn.action, mScale * spawn.scale, [&](int) { return end; });
    }

    template <class PlaceAt>
    void addBlow(const std::string& armature, const std::string& action, double scale,
                 const PlaceAt& placeAt) {
        // Of a hero, from his feet.
        constexpr double side = 45, depth = 14, head = 170;
        const ActionBoxes* boxes = boxesOf(mTables, armature, action);
        if (boxes == nullptr) return;
        for (const HitBox& track : boxes->abox) {
            for (const auto& [frame, box] : track.frames) {
                if (!box.valid || box.y * scale > head) continue;
                const Stretch place = placeAt(frame);
                // The box need only touch his side, so his feet may be 45 further off: a box.x of
                // -200 at scale 1 strikes up to 245 ahead of its place.
                mStruck.include(place.ahead - box.x * scale + side, place.deep + box.far + depth);
            }
        }
    }

    static double wayUntil(int frame, const SkilldataRow& part, const RoleMotion& motion) {
        // The share of a move that is done by this frame, from 0 to 1. A move of 0 seconds is done
        // as soon as time has passed, since the division gives infinity and min cuts it to 1.
        const auto share = [frame](std::int64_t start, double seconds) {
            constexpr double framesPerSecond = 30;
            const double passed = static_cast<double>(frame - start) / framesPerSecond;
            return passed > 0 ? std::min(passed / seconds, 1.0) : 0;
        };
        // At frame 6, 0.2 seconds have passed. Of a distance.x of -300 in 0.5 seconds that is a
        // share of 0.4, so 120 ahead.
        double way = part.move ? -part.move->distance.x * share(0, part.move->seconds) : 0;
        for (const auto& [start, move] : motion.moves) {
            way -= move.distance * share(engine::Key(start).whole(), move.duration);
        }
        return way;
    }

    const Tables& mTables;
    const double mScale;
    Stretch mMarked;
    Stretch mStruck;
    /// Where the last mark is written.
    const void* mMarkRow = nullptr;
    std::string mMarkField;
};

}  // namespace

void checkMarks(Content& content) {
    std::set<std::string> told;
    const auto check = [&](const MonsterRow& monster, const std::string& skillId) {
        if (told.contains(skillId)) return;
        // Only a skill that failed is remembered. One that passed is measured again for the next
        // monster, whose scale or armature may differ.
        if (!MarkedSkill(content.tables, monster, skillId).check(content)) told.insert(skillId);
    };
    for (const MonsterRow& monster : content.tables.TB_monster) {
        for (const std::string& id : monster.skillIds) {
            check(monster, id);
            const SkilldataRow* skill = content.tables.TB_skilldata.find(id);
            if (skill == nullptr || !skill->specialSkillType) continue;
            for (const SkillChoice& choice : skill->specialSkillType->choices) {
                check(monster, choice.skill);
            }
        }
    }
}

}  // namespace game
