/*
 * Looks for what the tables name but nobody has made: figures, rows, files, movements and buffs.
 * checkNamedThings sends each table through two walkers, ReferenceCheck for rows that are missing
 * and MadeThings for files and movements. MadeThings keeps the row, the field and the armature it
 * is at, because a movement can only be looked up in the armature that the same row named before
 * it.
 */
#include "src/tables/Nearest.h"
#include "src/tables/ReferenceCheck.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// Looks for the files and movements that rows name.
class MadeThings : public References {
public:
    explicit MadeThings(Content& content) : mContent(content) {}

    void lookAt(const AnyTable& table) {
        visitReferences(table, *this, [&](const void* row, const Field& field) {
            // Without this, a row that names no armature would have its movements looked up in
            // that of the row before.
            if (row != mRow) mArmature.clear();
            mRow = row;
            mField = field.name;
        });
    }

    void number(const Field& field, std::int64_t id) override {
        if (id > 0) look(field, std::to_string(id));
    }

    void text(const Field& field, std::string_view id) override {
        if (!field.tables.empty() && field.tables.front() == "TB_armature") {
            const ArmatureRow* armature = mContent.tables.TB_armature.find(id);
            // An unknown id leaves this empty, and then look passes over the movements of the row.
            mArmature = armature == nullptr ? "" : armature->armature;
        }
        if (!id.empty() && id != "-1") look(field, std::string(id));
    }

private:
    void look(const Field& field, const std::string& id) {
        if (field.isMovement && !mArmature.empty() && mContent.movement(mArmature, id) == nullptr) {
            mContent.complain(mRow, {mField, "a movement of " + mArmature, "it has no " + id});
        }
        for (const std::string_view pattern : field.files) {
            std::string path(pattern);
            // The search goes on behind the inserted id, so braces within an id can't keep it
            // running. With 12, "a/{}/{}.png" becomes "a/12/12.png".
            for (std::size_t at = path.find("{}"); at != std::string::npos;
                 at = path.find("{}", at + id.size())) {
                path.replace(at, 2, id);
            }
            // A path is noted whether it exists or not, so the disk is asked about it once.
            if (!mTold.insert(path).second) continue;
            if (!mContent.files.exists(path))
                mContent.complain(mRow, {mField, "a file that is there", "there is no " + path});
        }
    }

    Content& mContent;
    /// What is missing for many rows is told once.
    std::set<std::string> mTold;
    const void* mRow = nullptr;
    std::string mField;
    std::string mArmature;
};

}  // namespace

void checkNamedThings(Content& content) {
    for (const ArmatureRow& row : content.tables.TB_armature) {
        content.expect(content.hasFigure(row.armatureFile, row.armature), row, "armature",
                       "a figure in " + row.armatureFile, "there is no " + row.armature);
    }
    ReferenceCheck references(content.tables);
    // One object serves all tables, since mTold has to last from one to the next.
    MadeThings things(content);
    for (const AnyTable* table : content.tables.all()) {
        for (const auto& [first, mistake, others] : references.missingRows(*table)) {
            content.complain(first, mistake);
            // The other rows get the same words, but under the field in which they name it.
            for (const auto& [row, field] : others)
                content.complain(row, {field, mistake.right, mistake.wrong});
        }
        things.lookAt(*table);
    }
    for (const auto& [id, line] : content.buffsOfFrames()) {
        content.expectOf(line, content.tables.TB_Buff.has(engine::Key(id).whole()),
                         "a row of TB_Buff" + perhaps(id, idsOf(content.tables.TB_Buff)),
                         "there is no " + id);
    }
}

}  // namespace game
