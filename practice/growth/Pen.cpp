// The sky book's story. Nothing is kept: a section has the id of the level that it tells of, and
// stands in that level's chapter once it is passed. All others are the prologue.

#include "practice/growth/Pen.h"

#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/tables/Tables.h"

namespace practice {

namespace {

constexpr int Prologue = 18000000;

void addSection(Value& chapters, const game::Tables& tables, int storyId) {
    const game::GamelevelRow* level = tables.TB_gamelevel.find(storyId);
    const int chapter = level != nullptr ? level->belongChapterId : Prologue;
    Value sections = chapters[chapter];
    chapters.set(chapter, sections.append(storyId));
}

void tellSections(Role& role) {
    const game::Tables& tables = role.tables();
    const Value passed = role.kept("copies");
    Value chapters = Value::table();
    for (const auto& story : tables.TB_MPenStory) {
        if (passed.has(story.id) || !tables.TB_gamelevel.has(story.id)) {
            addSection(chapters, tables, story.id);
        }
    }
    role.push(protocolno::MPEN_QUERY_LIST, chapters, msgno::MPEN_LIST_SUC);
}

}  // namespace

void writeSection(Role& role, int levelId) {
    const game::Tables& tables = role.tables();
    if (!tables.TB_MPenStory.has(levelId)) return;
    Value chapters = Value::table();
    addSection(chapters, tables, levelId);
    role.push(protocolno::MPEN_UPDATE_LIST, chapters);
}

void addPen(Features& features) {
    features.atLogin(tellSections);
}

}  // namespace practice
