#include "src/tables/check/ContentCheck.h"

#include <algorithm>
#include <set>

#include "engine/data/Json.h"
#include "engine/file/Files.h"
#include "src/tables/Tables.h"
#include "src/tables/check/PlaceCheck.h"
#include "src/tables/check/ReferenceCheck.h"

namespace game {
namespace {

/// What the figures of the package can do.
class Figures {
public:
    struct Movement {
        int frames = 0;
        /// Frames from which a role may go a way of its own.
        std::set<std::string> starts;
    };

    explicit Figures(const engine::Files& files) {
        const auto listing = engine::readJson(files.read("res/armatures.json"));
        if (!listing) return;
        for (const auto& [_, figure] : listing->entries()) {
            auto& movements = mMovements[figure["id"].text()];
            for (const auto& [name, made] : figure["movements"].entries()) {
                Movement& movement = movements[name.text()];
                movement.frames = static_cast<int>(made["frames"].whole());
                for (const auto& [_, event] : made["events"].entries()) {
                    if (event[2].text() == "movestart") movement.starts.insert(event[1].text());
                }
            }
        }
    }

    const Movement* find(const std::string& armature, const std::string& movement) const {
        const auto figure = mMovements.find(armature);
        if (figure == mMovements.end()) return nullptr;
        const auto found = figure->second.find(movement);
        return found == figure->second.end() ? nullptr : &found->second;
    }

    bool anyCan(const std::string& movement) const {
        return std::ranges::any_of(
            mMovements, [&](const auto& figure) { return figure.second.contains(movement); });
    }

private:
    std::map<std::string, std::map<std::string, Movement>> mMovements;
};

/// Looks for the files and movements that rows name.
class MadeThings : public References {
public:
    MadeThings(const Tables& tables, const engine::Files& files, const Figures& figures)
        : mTables(tables), mFiles(files), mFigures(figures) {}

    std::vector<std::string> missingIn(const AnyTable& table) {
        mMissing.clear();
        visitReferences(table, *this, [&](const std::string& key) {
            mPlace = std::string(table.name()) + ", row " + key + ", ";
            mArmature.clear();
        });
        return std::move(mMissing);
    }

    void number(const Field& field, std::int64_t id) override {
        if (id > 0) look(field, std::to_string(id));
    }

    void text(const Field& field, std::string_view id) override {
        if (!field.tables.empty() && field.tables.front() == "TB_armature") {
            const ArmatureRow* armature = mTables.TB_armature.find(id);
            mArmature = armature == nullptr ? "" : armature->armature;
        }
        if (!id.empty() && id != "0" && id != "-1") look(field, std::string(id));
    }

private:
    void look(const Field& field, const std::string& id) {
        if (field.isMovement && !mArmature.empty() && mFigures.find(mArmature, id) == nullptr) {
            mMissing.push_back(mPlace + std::string(field.name) + ": " + mArmature +
                               " has no movement " + id);
        }
        for (const std::string_view pattern : field.files) {
            std::string path(pattern);
            for (std::size_t at = path.find("{}"); at != std::string::npos;
                 at = path.find("{}", at + id.size())) {
                path.replace(at, 2, id);
            }
            if (!mTold.insert(path).second) continue;
            if (!mFiles.exists(path))
                mMissing.push_back(mPlace + std::string(field.name) + ": there is no file " + path);
        }
    }

    const Tables& mTables;
    const engine::Files& mFiles;
    const Figures& mFigures;
    /// What is missing for many rows is told once.
    std::set<std::string> mTold;
    std::string mPlace;
    std::string mArmature;
    std::vector<std::string> mMissing;
};

/// What holds between fields and rows, which no form can say.
class Rules {
public:
    Rules(const Tables& tables, const Figures& figures) : mTables(tables), mFigures(figures) {}

    std::vector<std::string> broken() {
        numbering();
        chances();
        states();
        items();
        skills();
        skillMotions();
        quests();
        cutScenes();
        return std::move(mBroken);
    }

private:
    void expect(bool holds, std::string_view table, const auto& row, std::string_view what) {
        if (holds) return;
        std::string key;
        if constexpr (std::is_arithmetic_v<std::remove_cvref_t<decltype(row)>>) {
            key = std::to_string(row);
        } else {
            key = row;
        }
        mBroken.push_back(std::string(table) + ", row " + key + ": " + std::string(what));
    }

    void numbering() {
        const auto whole = [&](const auto&... tables) {
            (expect(tables.inOrder().size() == tables.size(), tables.name(),
                    tables.inOrder().size() + 1,
                    "expected numbers from 1 without a gap, but this one is missing"),
             ...);
        };
        const Tables& t = mTables;
        whole(t.TB_createRole, t.TB_teamdata, t.TB_worldboss, t.TB_VIP, t.TB_sign, t.TB_turn_card,
              t.TB_herobook, t.TB_halo, t.TB_todaytarget, t.TB_todaytargetar, t.TB_loadingtips,
              t.TB_loadinglogo, t.TB_name, t.TB_screening, t.TB_faq, t.TB_customService);
    }

    void chances() {
        constexpr int certain = ChancePerMillion::certain;
        for (const DailyQuestRow& row : mTables.TB_dailyQuest) {
            const int sum = row.star1_p.parts + row.star2_p.parts + row.star3_p.parts +
                            row.star4_p.parts + row.star5_p.parts;
            expect(sum == certain, "TB_dailyQuest", row.lev,
                   "the chances of the five stars do not add up to a million");
        }
        std::map<int, int> boxes;
        for (const GiftRow& row : mTables.TB_gift) boxes[row.gifts_id] += row.introduction.parts;
        for (const auto& [box, sum] : boxes) {
            expect(sum == certain, "TB_gift", box,
                   "the chances of this box do not add up to a million");
        }
        int goods = mTables.TB_arena_shop.size() == 0 ? certain : 0;
        for (const ArenaShopRow& row : mTables.TB_arena_shop) goods += row.random.parts;
        expect(goods == certain, "TB_arena_shop", 1,
               "the chances of all goods do not add up to a million");
    }

    void states() {
        std::set<std::string> changes;
        for (const RoleStateRelationRow& row : mTables.TB_role_state_relation) {
            expect(changes.insert(row.state + "_" + row.aim_state).second, "TB_role_state_relation",
                   row.id, "this change of states stands twice");
        }
        for (const RoleStateRow& from : mTables.TB_role_state) {
            expect(!from.action.empty(), "TB_role_state", from.id,
                   "a state has to play a movement");
            for (const RoleStateRow& to : mTables.TB_role_state) {
                expect(changes.contains(from.state + "_" + to.state), "TB_role_state_relation",
                       from.state, "no row says whether " + to.state + " may follow");
            }
        }
    }

    void items() {
        const auto check = [&](const auto& table) {
            for (const auto& row : table) {
                constexpr int lastPlainUnit = 3;
                expect(row.price_unit <= lastPlainUnit ||
                           mTables.TB_propsItem.find(row.price_unit) != nullptr,
                       table.name(), row.id, "price_unit is neither 1, 2 or 3 nor an item");
                for (const ItemSource& source : row.fubenIdAdd) {
                    expect(
                        (source.way != 1 || mTables.TB_gamelevel.find(source.target) != nullptr) &&
                            (source.way != 2 ||
                             mTables.TB_creamlevel.find(source.target) != nullptr),
                        table.name(), row.id, "fubenIdAdd names a level that is not there");
                }
            }
        };
        check(mTables.TB_equipment);
        check(mTables.TB_propsItem);
        for (const HechengcaidanRow& page : mTables.TB_hechengcaidan) {
            expect(page.name.size() == page.value.size(), "TB_hechengcaidan", page.id,
                   "every menu needs a name and a list of products");
        }
        constexpr std::size_t vipCells = 6;
        for (const VIPRow& row : mTables.TB_VIP) {
            expect(row.gift_bag.size() <= vipCells, "TB_VIP", row.id,
                   "gift_bag holds more than the six cells of the screen");
        }
    }

    void skills() {
        for (const SkillLevRow& row : mTables.TB_skill_lev) {
            const bool isThere = row.skillTableType == SkillLevRow::SkillTableTypeIs::passive
                                     ? mTables.TB_passiveSkillData.find(row.skillDataID) != nullptr
                                     : mTables.TB_skilldata.find(row.skillDataID) != nullptr;
            expect(isThere, "TB_skill_lev", row.id, "there is no skill " + row.skillDataID);
        }
        for (const auto& [group, first] : buffGroups()) {
            for (const BuffRow& buff : mTables.TB_Buff) {
                expect(buff.group_id != group || (buff.buff_type == first->buff_type &&
                                                  buff.trigger_type == first->trigger_type),
                       "TB_Buff", buff.buff_id,
                       "buffs of one group have to agree in buff_type and trigger_type");
            }
        }
    }

    void skillMotions() {
        std::set<std::string> names;
        for (const SkillsDataRow& row : mTables.SkillsData) {
            for (const auto& [name, skill] : row.skills) {
                expect(names.insert(name).second, "SkillsData", row.armature,
                       name + " stands twice");
                const auto* movement = mFigures.find(row.armature, skill.roleAttr.action);
                expect(movement != nullptr, "SkillsData", row.armature,
                       name + ": there is no movement " + skill.roleAttr.action);
                if (movement == nullptr) continue;
                for (const auto& [frame, _] : skill.roleAttr.moves) {
                    expect(movement->starts.contains(frame), "SkillsData", row.armature,
                           name + ": no way can start at frame " + frame + " of " +
                               skill.roleAttr.action);
                }
                for (const auto& [armature, components] : skill.components) {
                    for (const ComponentSpawn& component : components) {
                        expect(component.startFrame < movement->frames, "SkillsData", row.armature,
                               name + ": " + armature + " starts after the movement has ended");
                    }
                }
            }
        }
        for (const SkilldataRow& row : mTables.TB_skilldata) {
            expect(names.contains(row.name) || mFigures.anyCan(row.name), "TB_skilldata",
                   row.skillId, row.name + " is neither in SkillsData nor a movement");
        }
    }

    std::map<int, const BuffRow*> buffGroups() const {
        std::map<int, const BuffRow*> groups;
        for (const BuffRow& buff : mTables.TB_Buff) groups.emplace(buff.group_id, &buff);
        return groups;
    }

    void quests() {
        using Follow = PlotQuestRow::FollowTypeIs;
        for (const PlotQuestRow& row : mTables.TB_plotQuest) {
            const bool leads = (row.followType != Follow::scene ||
                                mTables.TB_gamelevel.find(row.follow) != nullptr) &&
                               (row.followType != Follow::npc ||
                                mTables.TB_npc.find(std::to_string(row.follow)) != nullptr) &&
                               (row.followType != Follow::elite ||
                                mTables.TB_creamlevel.find(row.follow) != nullptr);
            expect(leads, "TB_plotQuest", row.refid, "follow leads to nothing that is there");
            expect(!row.target.empty(), "TB_plotQuest", row.refid, "a quest needs a target");
            constexpr std::size_t states = 4;
            expect(row.questGuideTitle.size() == states && row.questGuideIcon.size() == states,
                   "TB_plotQuest", row.refid,
                   "questGuideTitle and questGuideIcon need an entry for each of the four states");
        }
    }

    void cutScenes() {
        for (const TriggerPlotRow& row : mTables.TB_triggerPlot) {
            for (const auto* plots : {&row.beginPlot, &row.processPlot, &row.endPlot}) {
                for (const auto& [profession, first] : *plots) {
                    expect(mTables.TB_plot.find(first) != nullptr, "TB_triggerPlot", row.id,
                           "there is no step " + std::to_string(first) + " in TB_plot");
                }
            }
        }
        for (const PlotRow& row : mTables.TB_plot) {
            std::set<int> seen;
            const PlotRow* step = &row;
            while (step != nullptr && seen.insert(step->plotId).second)
                step = mTables.TB_plot.find(step->nextId);
            expect(step == nullptr, "TB_plot", row.plotId, "the cut-scene never ends");
        }
    }

    const Tables& mTables;
    const Figures& mFigures;
    std::vector<std::string> mBroken;
};

void append(std::vector<std::string>& all, std::vector<std::string> more) {
    all.insert(all.end(), std::make_move_iterator(more.begin()),
               std::make_move_iterator(more.end()));
}

}  // namespace

std::vector<std::string> contentMistakes(const engine::Files& files) {
    std::vector<std::string> mistakes;
    AllTables written;
    for (AnyTable* table : written.all()) append(mistakes, table->read(files.read(table->path())));
    if (!mistakes.empty()) return mistakes;

    const Tables tables(files);
    ReferenceCheck references(tables);
    const Figures figures(files);
    MadeThings things(tables, files, figures);
    for (const AnyTable* table : tables.all()) {
        append(mistakes, references.missingRows(*table));
        append(mistakes, things.missingIn(*table));
    }
    append(mistakes, Rules(tables, figures).broken());
    append(mistakes, placeMistakes(tables, files));
    return mistakes;
}

}  // namespace game
