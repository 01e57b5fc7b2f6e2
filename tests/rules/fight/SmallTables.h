/*
 * Gives the tests a small world of their own: a temporary package folder with a table of
 * attributes, served through engine::Files. A derived fixture or a test adds further tables with
 * rows() and then asks for a rule through the<...>(). GoogleTest builds a new fixture for each
 * test, and the destructor clears the services, so neither rows nor rules pass from one test to
 * the next.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "engine/base/Errors.h"
#include "engine/file/Files.h"
#include "src/rules/fight/AttributeMgr.h"
#include "tests/support/TempFolder.h"

namespace game {

using engine::the;

/// Rules over a few rows that the test writes itself, so that its numbers can be worked out by hand
/// and stay true when the designers tune theirs. All rows are written before the first rule is
/// asked.
class SmallTables : public testing::Test {
protected:
    // Runs before the constructor of a derived fixture, so the attributes are already written when
    // that one adds its tables.
    SmallTables() {
        // Effects elsewhere name an attribute by attributeId, while the code uses the key. Two
        // rows may share a key, one for the flat and one for the percent part: 6 and 8 are both
        // physicalAttack. An empty professionId leaves the key open to all professions. In the
        // last two columns, block names the immunity that keeps an attribute off, and remove names
        // what an immunity takes away.
        rows("TB_attribute", R"(
attributeId | key | name | countType | valueType | fighting | professionId | isDynamic | isHideOrgin | isHideFinal | initRelation | maxRelation | min | max | block | remove
1    | hp             | 气血 | flat    | number     |     |     | 1 | 1 |   | maxHp | maxHp   | 0 |    |                    |
2    | maxHp          | 上限 | flat    | number     | 0.2 |     |   |   |   |       |         | 1 |    |                    |
6    | physicalAttack | 外攻 | flat    | number     | 2   |     |   |   |   |       |         | 0 |    |                    |
8    | physicalAttack | 外攻 | percent | percentage | 10  |     |   |   |   |       |         | 0 |    |                    |
30   | hitTarget      | 命中 | flat    | number     | 1   |     |   |   |   |       |         | 0 | 90 |                    |
40   | luck           | 运气 | flat    | number     |     |     |   |   |   |       |         |   |    |                    |
41   | charm          | 风度 | percent | percentage |     |     |   |   |   |       |         |   |    |                    |
50   | bwh            | 三围 | flat    | number     |     |     |   |   |   |       |         |   |    |                    |
51   | strength       | 力量 | flat    | number     |     |     |   |   |   |       |         |   |    |                    |
111  | rage           | 怒气 | flat    | number     |     | 1   | 1 | 1 |   |       | maxRage | 0 |    |                    |
120  | maxEnergy      | 能量 | flat    | number     |     | 100 |   |   | 1 |       |         |   |    |                    |
124  | maxRage        | 怒限 | flat    | number     |     | 1   |   |   |   |       |         |   |    |                    |
142  | energyRecovery | 回能 | flat    | number     |     |     |   |   | 1 |       |         |   |    |                    |
143  | rageRecovery   | 回怒 | flat    | number     |     | 1   |   |   |   |       |         |   |    |                    |
2501 | speed          | 速度 | flat    | number     |     |     |   |   |   |       |         | 0 |    | speedImmunity: 2   |
2502 | speed          | 速度 | percent | percentage |     |     |   |   |   |       |         | 0 |    | speedImmunity: 2   |
2503 | cooldown       | 冷却 | flat    | number     |     |     |   |   |   |       |         |   |    |                    |
2601 | unbeatable     | 无敌 | flat    | state      | 3   |     |   |   |   |       |         |   |    |                    |
2701 | vertigo        | 眩晕 | flat    | state      |     |     |   |   |   |       |         |   |    | vertigoImmunity: 0 |
2803 | vertigoImmunity | 免晕 | flat   | state      |     |     |   |   |   |       |         |   |    |                    | vertigo: 0
2806 | speedImmunity  | 免缓 | flat    | state      |     |     |   |   |   |       |         |   |    |                    | speed: 2
)");
        // The root is the package folder, so a table written by rows() is found under data in it.
        engine::Services::provide(std::make_unique<engine::Files>(mFolder / "package"));
    }
    // The services go first: mFolder is a member and is destroyed only after this body has run, so
    // the files outlive the service that reads them.
    ~SmallTables() override { engine::Services::clear(); }

    // The text is written as it stands, including the line break that follows the opening of a raw
    // string.
    void rows(const std::string& table, const std::string& text) const {
        mFolder.write("package/data/" + table + ".txt", text);
    }

private:
    TempFolder mFolder;
};

/// The text of the error that ends the call; empty when none does.
template <class Call>
std::string errorOf(const Call& call) {
    // Only engine::Error is caught. Another exception passes through and fails the test instead of
    // being taken for an expected message.
    try {
        call();
    } catch (const engine::Error& error) {
        return error.what();
    }
    return "";
}

}  // namespace game
