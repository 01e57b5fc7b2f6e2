#pragma once

#include <array>
#include <string_view>

#include "engine/base/Geometry.h"
#include "src/base/Colors.h"

namespace game {

/// What every feature shares without owning it: the kinds and names that the designers' tables, the
/// game server and the armatures agree on.

/// Where the camera keeps the player it follows, and how far that one may leave it before it moves.
constexpr engine::Point gPlayerCenter{1136.0f / 2, 640.0f / 3};
constexpr engine::Rect gPlayerOffsetRange{gPlayerCenter.x, gPlayerCenter.y - 10, 0, 20};

/// The kind of a map. All but the town are fight scenes.
enum SceneType {
    SCENE_TYPE_TOWN = 0,
    SCENE_TYPE_ONE = 1,
    SCENE_TYPE_MUTL = 2,
    SCENE_TYPE_ARENA = 3,
    SCENE_TYPE_EVENT = 4,
    SCENE_TYPE_WORLDBOSS = 5,
    SCENE_TYPE_LABYRINTH = 6,
    SCENE_TYPE_SOCIATYFIGHT = 8,
};
/// Whether the player's limit for other players on the screen holds there.
constexpr bool isPlayerCountSetValid(int sceneType) {
    return sceneType == SCENE_TYPE_TOWN;
}

/// Where several players fight side by side.
constexpr bool isSharedFight(int sceneType) {
    return sceneType == SCENE_TYPE_MUTL || sceneType == SCENE_TYPE_WORLDBOSS ||
           sceneType == SCENE_TYPE_SOCIATYFIGHT;
}

/// Role actions are also the names of the movements that are played for them.
constexpr const char* ROLEACTION_STAND = "stand";
constexpr const char* ROLEACTION_DIE = "die";
constexpr const char* ROLEACTION_BOUNCE = "bounce";
constexpr const char* ROLEACTION_LAY = "lay";
constexpr const char* ROLEACTION_CLIMBUP = "climbup";
constexpr const char* ROLEACTION_RUN = "run";
constexpr const char* ROLEACTION_RUNSTOP = "runstop";
constexpr const char* ROLEACTION_HITSTOP = "hitstop";
constexpr const char* ROLEACTION_WAKEUP = "wakeup";
constexpr const char* ROLEACTION_BEHITFLY = "behitfly";
constexpr const char* ROLEACTION_BEHITUP = "behitup";
constexpr const char* ROLEACTION_BEHITHANG = "behithang";
constexpr const char* ROLEACTION_BEHITDOWN = "behitdown";
constexpr const char* ROLEACTION_BEHITFALL = "behitfall";
constexpr const char* ROLEACTION_BEHITRECLINE = "behitrecline";
constexpr const char* ROLEACTION_BEHIT = "behit";
constexpr const char* ROLEACTION_HIT = "hit";
constexpr const char* ROLEACTION_SKILL = "skill";
constexpr const char* ROLEACTION_FUN = "fun";

/// The states of a role. Which movement each plays stands in the role state table.
constexpr const char* ROLESTATE_SHOW = "show";
constexpr const char* ROLESTATE_STAND = "stand";
constexpr const char* ROLESTATE_DIE = "die";
constexpr const char* ROLESTATE_BOUNCE = "bounce";
constexpr const char* ROLESTATE_LAY = "lay";
constexpr const char* ROLESTATE_CLIMBUP = "climbup";
constexpr const char* ROLESTATE_RUN = "run";
constexpr const char* ROLESTATE_RUNSTOP = "runstop";
constexpr const char* ROLESTATE_HITSTOP = "hitstop";
constexpr const char* ROLESTATE_WAKEUP = "wakeup";
constexpr const char* ROLESTATE_VICTORY = "victory";
constexpr const char* ROLESTATE_BEHIT = "behit";
constexpr const char* ROLESTATE_BEHITFELL = "behitfell";
constexpr const char* ROLESTATE_BEHITFLY = "behitfly";
constexpr const char* ROLESTATE_BEHITFLOAT = "behitfloat";
constexpr const char* ROLESTATE_BEHITFALL = "behitfall";
constexpr const char* ROLESTATE_BEHITRECLINE = "behitrecline";
constexpr const char* ROLESTATE_SKILL = "skill";
constexpr const char* ROLESTATE_FUN = "fun";
constexpr const char* ROLESTATE_MOUNT = "mount";

/// The place of a state in the sound lists of professions and monsters, from 1; 0 for a state
/// without a sound.
constexpr int getStateEnum(std::string_view state) {
    constexpr std::array<std::string_view, 14> states = {
        "behit",  "behitfell", "behitfly", "behitfloat", "fun",     "stand",   "die",
        "bounce", "lay",       "climbup",  "run",        "runstop", "hitstop", "wakeup"};
    for (std::size_t i = 0; i < states.size(); ++i) {
        if (states[i] == state) return static_cast<int>(i) + 1;
    }
    return 0;
}

/// The fight buttons. Skill button n has the id OPTIONTYPE_NORMAL_START + n.
namespace OPTIONTYPE {
constexpr int SKILL_A = -3;
constexpr int SKILL_B = -2;
constexpr int SKILL_C = -4;
}  // namespace OPTIONTYPE
constexpr int OPTIONTYPE_NORMAL_START = 10;

enum MoveType { MOVETYPE_NORMAL = 1, MOVETYPE_EASEIN = 2, MOVETYPE_EASEOUT = 3 };
constexpr int ACTION_TAG_BEHITFLOAT = 10002;

/// What an attack box does to whom it meets.
enum BoxAttackType {
    BOX_ATTTYPE_NORMAL = 0,
    BOX_ATTTYPE_FELL = 1,
    BOX_ATTTYPE_FLOAT = 2,
    BOX_ATTTYPE_FLY = 3,
    BOX_ATTTYPE_FALL = 4,
    BOX_ATTTYPE_RECLINE = 5,
};

enum MonsterType { MONSTERTYPE_NORMAL = 1, MONSTERTYPE_ELITE = 2, MONSTERTYPE_BOSS = 3 };

/// What a cell shows and a reward is made of.
enum GridType {
    GRIDTYPE_GOLD = 1,
    GRIDTYPE_LOCKGOLD = 2,
    GRIDTYPE_MONEY = 3,
    GRIDTYPE_EXP = 4,
    GRIDTYPE_HONOR = 5,
    GRIDTYPE_ITEM = 6,
    GRIDTYPE_EQUIP = 7,
    GRIDTYPE_SOUL = 8,
    GRIDTYPE_VIPLEVEL = 9,
};

/// The classes of the smithy's compose tab, by qualities: 2 and 3, 4, 5 and 6.
enum EquipType { EQUIPTYPE_HIGHGUALITY = 1, EQUIPTYPE_OUTSTANDING = 2, EQUIPTYPE_LEGEND = 3 };

constexpr const char* TTF_HEITI = "res/HEITI.TTF";

}  // namespace game
