#include "engine/input/Keys.h"
#include "src/ui/hud/controls/ControllerButton.h"
#include "src/ui/hud/controls/UIController.h"
#include "tests/ui/world/Runs.h"

namespace game {

namespace {

/// Two players at the keyboard, who know only what the screen shows.
class SkilfulPlayLongTest : public Runs, public testing::WithParamInterface<int> {
protected:
    enum class Style { OneButton, DodgesAndCombines };

    Run playLevel(int id, Style style, int seed) {
        logInAsHero(the<Tables>().TB_gamelevel.find(id)->needRoleLevel);
        the<engine::Random>().seed(seed);
        enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", id}}));
        const bool isSkilful = style == Style::DodgesAndCombines;
        const Run run =
            playOut(std::to_string(id) + (isSkilful ? " skilfully" : " on one button"), [&] {
                ++mStep;
                leaveDoorsToAutoFight();
                if (foes().empty()) return;
                const std::vector<float> lines = isSkilful ? dangers() : std::vector<float>();
                if (threatsAt(hero().y(), lines) > 0) return dodge(lines);
                if (closeIn(lines)) isSkilful ? combine() : tap('j');
            });
        steer({});
        return run;
    }

private:
    /// A blow reaches so far in depth.
    static constexpr float Lane = 72;
    /// Of a monster's movement: a quarter of a second.
    static constexpr int FramesToReact = 8;

    void leaveDoorsToAutoFight() {
        if (std::exchange(the<UIMainMgr>().isAutoFight, foes().empty()) == foes().empty()) return;
        steer({});
        the<UIMainMgr>().autoFight(false);
    }

    void steer(engine::Point way) {
        const std::pair<char, bool> keys[] = {
            {'a', way.x < 0}, {'d', way.x > 0}, {'s', way.y < 0}, {'w', way.y > 0}};
        for (const auto& [key, isDown] : keys) {
            if (std::exchange(mIsDown[key], isDown) == isDown) continue;
            isDown ? the<engine::Keys>().press(key) : the<engine::Keys>().release(key);
        }
    }

    void tap(char key) const {
        if (mStep % 4 != 0) return;
        the<engine::Keys>().press(key);
        the<engine::Keys>().release(key);
    }

    static const Entity& nearestFoe() {
        return *std::ranges::min(foes(), {}, [](const Entity* one) {
            return distanceBetween(one->position(), hero().position());
        });
    }

    /// Never into one of those lines. True when the nearest foe stands before him.
    bool closeIn(const std::vector<float>& lines) {
        const engine::Point way = nearestFoe().position() - hero().position();
        const bool isFacing = (way.x < 0) == (hero().direction() == ELEMENTDIRE::LEFT);
        const engine::Point left{std::abs(way.x) > 130 || !isFacing ? way.x : 0,
                                 std::abs(way.y) > 30 ? way.y : 0};
        const bool isBarred = threatsAt(hero().y() + std::copysign(10.0f, way.y), lines) > 0;
        steer({left.x, isBarred ? 0 : left.y});
        return left == engine::Point();
    }

    /// The skills on his buttons in turn, and plain blows between them. A skill takes long,
    /// so he begins none before a boss who is on his feet.
    void combine() {
        const Entity& foe = nearestFoe();
        const bool isOpen = foe.monsterData->mosterType != MONSTERTYPE_BOSS ||
                            foe.state.starts_with(ROLESTATE_BEHIT);
        if (mStep % 4 == 3 && isOpen && hero().state != ROLESTATE_SKILL) {
            const int seat = 1 + mStep / 4 % 4;
            the<UIMainMgr>().getUIController()->button->buttonCallback(OPTIONTYPE_NORMAL_START +
                                                                       seat);
        }
        // A press that waits its turn would keep him there for another blow.
        if (hero().state != ROLESTATE_SKILL || hero().isHitBack == true) tap('j');
    }

    /// The depths at which something is about to strike. Whoever stands firm is, too.
    std::vector<float> dangers() {
        std::vector<float> lines;
        for (const Entity* other : hero().stage().getEntities()) {
            if (other->team != ENTITYTEAM::MONSTER || other->isDead()) continue;
            const float distance = std::abs(other->x() - hero().x());
            if (other->entityType != ENTITYTYPE::MONSTER) {
                if (other->entityType == ENTITYTYPE::FLYPROPTIPS && distance < 130)
                    lines.push_back(other->y());
                continue;
            }
            const SkilldataRow* skill = other->skillData.skill;
            if (skill == nullptr) mAimedAt[other->entityId] = hero().y();
            if (skill != nullptr && skill->specialSkillType) {
                if (isComing(*other)) lines.push_back(mAimedAt[other->entityId]);
            } else if (other->attribute.is(Attr::endure) && distance < 650) {
                lines.push_back(other->y());
            }
        }
        return lines;
    }

    /// A part that follows another comes as no surprise.
    static bool isComing(const Entity& foe) {
        return foe.getCurrentFrameIndex() >= FramesToReact || foe.skillData.skill->skillCDTime == 0;
    }

    static std::ptrdiff_t threatsAt(float y, const std::vector<float>& lines) {
        return std::ranges::count_if(lines, [y](float at) { return std::abs(at - y) < Lane; });
    }

    /// Goes to the nearest depth that is safe.
    void dodge(const std::vector<float>& lines) {
        const auto cost = [&](float y) {
            return std::pair(threatsAt(y, lines), std::abs(y - hero().y()));
        };
        const float safe = std::ranges::min({30.0f, 75.0f, 120.0f, 165.0f, 210.0f}, {}, cost);
        steer({0, safe - hero().y()});
    }

    int mStep = 0;
    std::map<char, bool> mIsDown;
    std::map<std::string, float> mAimedAt;
};

}  // namespace

// 半山寨 and 将军冢, the first boss and the last.
INSTANTIATE_TEST_SUITE_P(Dungeon, SkilfulPlayLongTest, testing::Values(18010004, 18010012));

TEST_P(SkilfulPlayLongTest, CostsFarLessLifeThanHoldingOneButton) {
    double lostBluntly = 0;
    double lostSkilfully = 0;
    // One fight is much a matter of luck.
    for (const int seed : {1, 2, 3}) {
        lostBluntly += playLevel(GetParam(), Style::OneButton, seed).lifeLost;
        const Run skilful = playLevel(GetParam(), Style::DodgesAndCombines, seed);
        EXPECT_TRUE(skilful.isWon) << seed;
        lostSkilfully += skilful.lifeLost;
    }
    EXPECT_LT(lostSkilfully, 0.75 * lostBluntly);
}

}  // namespace game
