#pragma once

#include "tools/check/Content.h"

namespace game {

// What holds between fields, rows and files, which no form can say. A subject is a file of this
// folder and a function here, which `contentMistakes` calls.

/// Tables that the game needs have rows, and those that are walked from 1 have no gap.
void checkRows(Content& content);
/// The rows, files and movements that fields name by their form are there, and the buffs that
/// figures name.
void checkNamedThings(Content& content);
/// What grows from level to level, or from a piece to the one that it becomes, never gets less.
void checkRises(Content& content);
/// The chances of one draw add up to a million.
void checkChances(Content& content);
void checkStates(Content& content);
/// Scenes have music, all others sounds.
void checkSounds(Content& content);
void checkItems(Content& content);
/// Goods can be bought, and neither sold again nor opened with a gain; whoever keeps a shop has
/// some.
void checkShops(Content& content);
/// An item is to be had wherever its ways to obtain lead, and somewhere if anything costs it.
void checkWays(Content& content);
/// What a screen shows as a possible reward can be had there.
void checkPromises(Content& content);
/// The figures that their screens wait for; recipes can be learned, and none mints money.
void checkSmithies(Content& content);
/// Souls are left where the sky book says; its sections have a chapter and its formulas make what
/// their class says.
void checkSouls(Content& content);
void checkSkills(Content& content);
/// A blow's row fits its movement: it ends, and hits no more often than is meant. An ultimate has
/// its events in their order.
void checkBlows(Content& content);
/// No monster strikes beyond the ground that it has marked.
void checkMarks(Content& content);
/// Presses reach every blow of a hero, and they are those that its `skillKey` says.
void checkCombos(Content& content);
/// What the book says of a skill is what the skill does.
void checkSkillBook(Content& content);
/// Monsters and heroes have boxes, skills of their own figure and a mind that can work.
void checkFighters(Content& content);
/// No monster has kept the numbers of one far below it.
void checkCurve(Content& content);
/// Halo, mounts and hero books can be raised to their tops, and fit their screens.
void checkGrowth(Content& content);
/// A guild can rise, and its contest has its times and maps.
void checkGuilds(Content& content);
/// What the screen says of a world boss is what the server does.
void checkWorldBosses(Content& content);
/// Activities have the pictures that their panels show.
void checkActivities(Content& content);
void checkDrops(Content& content);
/// Quests lead to what they ask for, follow one another, and are given by people in town.
void checkQuests(Content& content);
/// Cut-scenes come to an end, their actors are there and can do what they are told, and their lines
/// stay until they are read.
void checkCutScenes(Content& content);
/// A scene is used as its type says; a fight has monsters.
void checkScenes(Content& content);
/// A scene has a door to where it goes on, a town one to the world map.
void checkDoors(Content& content);
/// A chapter lists the dungeons that belong to it.
void checkChapters(Content& content);
/// A hero gets to every town, dungeon, scene, shop, quest and guide; nothing waits for itself.
void checkJourney(Content& content);
/// Every guide for new players begins where it says and comes to an end.
void checkGuides(Content& content);
/// Every scene fits its ground and its map: no map shows missing pictures or ends before the ground
/// does; doors, monsters, barriers and people are where one can walk to; enough monsters come.
void checkPlaces(Content& content);

/// The `charpterNum` of the first fights, which nobody chooses.
constexpr std::string_view NewcomersChapter = "新手";

/// No event starts a guide of that kind.
bool neverBegins(const NewGuideConditionRow& guide);

/// What the figure strikes with and where it can be struck in that movement, if anything.
const ActionBoxes* boxesOf(const Tables& tables, const std::string& armature,
                           const std::string& action);
/// None for an effect, which is no projectile.
const FlypropRow* projectileOf(const Tables& tables, const ComponentSpawn& spawn);

/// The skill and the parts that follow it of themselves, each once.
std::vector<const SkilldataRow*> partsOf(const Tables& tables, const std::string& skillId);
/// The last blow of these keys, such as "AAB", for a hero who has all skills of his book or has
/// learned none; empty for other keys than A, B and C.
std::string blowOf(const Tables& tables, const CreateRoleRow& hero, std::string_view keys,
                   bool hasLearned);

/// 三成 and 一半 are 30% and 50%, to be held against numbers.
std::string withSharesInDigits(std::string text);

}  // namespace game
