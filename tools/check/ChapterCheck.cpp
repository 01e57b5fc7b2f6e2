/*
 * Compares two statements of the same fact: the chapter that a dungeon names, and the dungeons
 * that a chapter lists. One template serves both pairs of tables, which differ only in the members
 * handed to it as pointers.
 */
#include <algorithm>

#include "tools/check/Subjects.h"

namespace game {
namespace {

template <class Chapter>
bool lists(const Chapter* chapter, std::vector<int> Chapter::*list, int dungeonId) {
    // Takes null, so that a belongChapterId without a chapter counts as not listed.
    return chapter != nullptr && std::ranges::count(chapter->*list, dungeonId) > 0;
}

/// A chapter lists the dungeons that say they belong to it, and no others.
template <class Chapter, class Dungeon>
void checkList(Content& content, const Table<Chapter, int>& chapters, int Chapter::*id,
               std::vector<int> Chapter::*list, const char* field, const Dungeon& dungeon) {
    const Chapter* const own = chapters.find(dungeon.belongChapterId);
    const Chapter* other = nullptr;
    for (const Chapter& chapter : chapters) {
        // If several other chapters list it, the last one is named.
        if (&chapter != own && lists(&chapter, list, dungeon.fubenID)) other = &chapter;
    }
    const bool isListed = lists(own, list, dungeon.fubenID);
    const std::string dungeonId = std::to_string(dungeon.fubenID);
    // Listed twice, the dungeon's own word decides: if 101 belongs to 1 but 1 and 2 list it,
    // chapter 2 is wrong. Own can't be null here, because isListed is true only with a chapter.
    if (other != nullptr && isListed) {
        content.expect(false, *other, field, "dungeons whose belongChapterId it is",
                       dungeonId + " belongs to " + std::to_string(own->*id));
    } else if (other != nullptr) {
        // Listed by another chapter alone, the dungeon's field is taken for the mistake and not
        // the list.
        content.expect(false, dungeon, "belongChapterId",
                       std::to_string(other->*id) + ", which lists it",
                       "it is " + std::to_string(dungeon.belongChapterId));
    } else if (own != nullptr) {
        // No other chapter claims it, so its own has to. With neither an own chapter nor another,
        // nothing is said here.
        content.expect(isListed, *own, field, "all dungeons whose belongChapterId it is",
                       dungeonId + " is missing");
    }
}

}  // namespace

void checkChapters(Content& content) {
    const Tables& tables = content.tables;
    for (const GamelevelRow& dungeon : tables.TB_gamelevel) {
        checkList(content, tables.TB_gamecharpter, &GamecharpterRow::charpterID,
                  &GamecharpterRow::charpterLevelID, "charpterLevelID", dungeon);
    }
    for (const CreamlevelRow& dungeon : tables.TB_creamlevel) {
        checkList(content, tables.TB_creamchapter, &CreamchapterRow::chapterID,
                  &CreamchapterRow::fubenID, "fubenID", dungeon);
    }
}

}  // namespace game
