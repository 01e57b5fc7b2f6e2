/*
 * Compares dungeons with the chapters that list them, then the order and levels of the dungeons
 * inside their chapters. The first pass starts from each dungeon and looks for its id in the
 * chapters' lists, with the same template for both pairs of tables. The second pass relies on
 * those lists, so it runs only when the first has added no mistake to content.
 */
#include <algorithm>

#include "src/tables/check/Subjects.h"

namespace game {
namespace {

// A null chapter lists nothing, so the result of a find can be handed over without a test.
template <class Chapter>
bool lists(const Chapter* chapter, std::vector<int> Chapter::*list, int dungeonId) {
    return chapter != nullptr && std::ranges::count(chapter->*list, dungeonId) > 0;
}

/// A chapter lists the dungeons that say they belong to it, and no others.
template <class Chapter, class Dungeon>
void checkList(Content& content, const Table<Chapter, int>& chapters, int Chapter::*id,
               std::vector<int> Chapter::*list, const char* field, const Dungeon& dungeon) {
    // Null when belongChapterId names no chapter. That is reported here only if some other chapter
    // lists the dungeon.
    const Chapter* const own = chapters.find(dungeon.belongChapterId);
    const Chapter* other = nullptr;
    for (const Chapter& chapter : chapters) {
        // The own chapter is told apart by its address. If several others list the dungeon, the
        // last in the table is the one that gets named.
        if (&chapter != own && lists(&chapter, list, dungeon.fubenID)) other = &chapter;
    }
    const bool isListed = lists(own, list, dungeon.fubenID);
    const std::string dungeonId = std::to_string(dungeon.fubenID);
    // isListed can only be true when own is not null, so own may be read in this branch. A dungeon
    // of chapter 1 that stands in the lists of 1 and 2 is a mistake of chapter 2.
    if (other != nullptr && isListed) {
        content.expect(false, *other, field, "dungeons whose belongChapterId it is",
                       dungeonId + " belongs to " + std::to_string(own->*id));
    } else if (other != nullptr) {
        // Here just a foreign chapter lists the dungeon, so the mistake is put on the dungeon's
        // field and not on a list.
        content.expect(false, dungeon, "belongChapterId",
                       std::to_string(other->*id) + ", which lists it",
                       "it is " + std::to_string(dungeon.belongChapterId));
    } else if (own != nullptr) {
        content.expect(isListed, *own, field, "all dungeons whose belongChapterId it is",
                       dungeonId + " is missing");
    }
}

/// Each dungeon opens with the one before it, the first with the chapter, and none asks for a lower
/// level than those before.
void checkOrder(Content& content, const GamecharpterRow& chapter) {
    std::vector<const GamelevelRow*> dungeons;
    for (const int id : chapter.charpterLevelID) {
        // Ids without a row are left out, so the dungeons on both sides of such an id are compared
        // as neighbours.
        if (const GamelevelRow* dungeon = content.tables.TB_gamelevel.find(id))
            dungeons.push_back(dungeon);
    }
    if (dungeons.empty()) return;
    const GamelevelRow& first = *dungeons.front();
    content.expect(chapter.preFubenId == first.precondition, chapter, "preFubenId",
                   std::to_string(first.precondition) + ", which its first dungeon waits for",
                   "it is " + std::to_string(chapter.preFubenId));
    content.expect(
        chapter.needRoleLevel <= first.needRoleLevel, chapter, "needRoleLevel",
        "at most " + std::to_string(first.needRoleLevel) + ", as its first dungeon needs",
        "it is " + std::to_string(chapter.needRoleLevel));
    for (std::size_t at = 1; at < dungeons.size(); ++at) {
        const GamelevelRow& before = *dungeons[at - 1];
        const GamelevelRow& dungeon = *dungeons[at];
        content.expect(dungeon.precondition == before.fubenID, dungeon, "precondition",
                       std::to_string(before.fubenID) + ", the one before it",
                       "it is " + std::to_string(dungeon.precondition));
        // Comparing neighbours is enough for the whole list: levels 10, 12, 12 pass, while 10, 12,
        // 11 are reported at the third dungeon.
        content.expect(
            dungeon.needRoleLevel >= before.needRoleLevel, dungeon, "needRoleLevel",
            "at least " + std::to_string(before.needRoleLevel) + ", as the one before it",
            "it is " + std::to_string(dungeon.needRoleLevel));
    }
}

}  // namespace

void checkChapters(Content& content) {
    const Tables& tables = content.tables;
    // The content may already hold mistakes of other checks, so the number before the first pass
    // is kept to recognise new ones.
    const std::size_t mistakes = content.mistakes().size();
    for (const GamelevelRow& dungeon : tables.TB_gamelevel) {
        checkList(content, tables.TB_gamecharpter, &GamecharpterRow::charpterID,
                  &GamecharpterRow::charpterLevelID, "charpterLevelID", dungeon);
    }
    for (const CreamlevelRow& dungeon : tables.TB_creamlevel) {
        checkList(content, tables.TB_creamchapter, &CreamchapterRow::chapterID,
                  &CreamchapterRow::fubenID, "fubenID", dungeon);
    }
    // With a wrong list the first dungeon or the one before may be the wrong one, and checkOrder
    // would report mistakes that merely follow from it.
    if (content.mistakes().size() > mistakes) return;
    for (const GamecharpterRow& chapter : tables.TB_gamecharpter) {
        if (chapter.charpterNum != NewcomersChapter) checkOrder(content, chapter);
    }
    for (const CreamlevelRow& dungeon : tables.TB_creamlevel) {
        const CreamchapterRow* const chapter = tables.TB_creamchapter.find(dungeon.belongChapterId);
        // Still possible at this point, since checkList passes a dungeon whose chapter doesn't
        // exist as long as no other chapter lists it.
        if (chapter == nullptr) continue;
        content.expect(dungeon.needLevel >= chapter->needLevel, dungeon, "needLevel",
                       "at least that of its chapter, " + std::to_string(chapter->needLevel),
                       "it is " + std::to_string(dungeon.needLevel));
    }
}

}  // namespace game
