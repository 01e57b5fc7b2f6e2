#include "engine/input/Keys.h"
#include "src/ui/hud/controls/ControllerButton.h"
#include "src/ui/hud/controls/UIController.h"
#include "tests/ui/world/Runs.h"

namespace game {

namespace {

/// Two players at the keyboard, who know only what the screen shows.
class SkilfulPlayLongTest : public Runs {
protected:
    enum class Style { OneButton, DodgesAndCombines };

    Run playLevel(int id, Style style) {
        logInAsHero(the<Tables>().TB_gamelevel.find(id)->needRoleLevel);
        the<engine::Random>().seed(1);
        enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", id}}));
        const bool isSkilful = style == Style::DodgesAndCombines;
        const Run run = playOut(std::to_string(id) + (isSkilful ? " skilfully" : " on one button"), [&] {
            ++mStep;
            leaveDoorsToAutoFight();
            if (foes().empty() || (isSkilful && dodge())) return;
            if (closeIn()) isSkilful ? combine() : tap('j');
        });
        steer({});
        return run;
    }

private:
    /// A blow reaches so far in depth.
    static constexpr float Lane = 62;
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
        if (mStep % 6 != 0) return;
        the<engine::Keys>().press(key);
        the<engine::Keys>().release(key);
    }

    /// True when the nearest foe stands before him.
    bool closeIn() {
        const Entity* foe = std::ranges::min(foes(), {}, [](const Entity* one) {
            return distanceBetween(one->position(), hero().position());
        });
        const engine::Point way = foe->position() - hero().position();
        const bool isFacing = (way.x < 0) == (hero().direction() == ELEMENTDIRE::LEFT);
        const engine::Point left{std::abs(way.x) > 130 || !isFacing ? way.x : 0,
                                 std::abs(way.y) > 30 ? way.y : 0};
        steer(left);
        return left == engine::Point();
    }

    /// The skills on his buttons in turn, and plain blows between them.
    void combine() {
        if (mStep % 6 == 3 && hero().state != ROLESTATE_SKILL) {
            const int seat = 1 + mStep / 6 % 4;
            the<UIMainMgr>().getUIController()->button->buttonCallback(OPTIONTYPE_NORMAL_START + seat);
        }
        tap('j');
    }

    /// The depths at which something is about to strike.
    std::vector<float> dangers() {
        std::vector<float> lines;
        for (const Entity* other : hero().stage().getEntities()) {
            if (other->team != ENTITYTEAM::MONSTER) continue;
            const float distance = std::abs(other->x() - hero().x());
            if (other->entityType != ENTITYTYPE::MONSTER) {
                const bool isFlying = other->entityType == ENTITYTYPE::FLYPROP;
                if (distance < (isFlying ? 300 : 130)) lines.push_back(other->y());
            } else if (other->state != ROLESTATE_SKILL) {
                mAimedAt[other->entityId] = hero().y();
            } else if (other->skillData.skill->specialSkillType) {
                if (hasSeen(*other)) lines.push_back(mAimedAt[other->entityId]);
            } else if (other->attribute.is(Attr::endure) && hasSeen(*other)) {
                lines.push_back(other->y());
            }
        }
        return lines;
    }

    /// A part that follows another comes as no surprise.
    static bool hasSeen(const Entity& foe) {
        return foe.getCurrentFrameIndex() >= FramesToReact || foe.skillData.skill->skillCDTime == 0;
    }

    /// Goes to the nearest depth that is safe. False when there is nothing to fear.
    bool dodge() {
        const std::vector<float> lines = dangers();
        if (lines.empty()) return false;
        const auto cost = [&](float y) {
            const auto hits = std::ranges::count_if(lines, [y](float at) { return std::abs(at - y) < Lane; });
            return std::pair(hits, std::abs(y - hero().y()));
        };
        const float safe = std::ranges::min({hero().y(), 30.0f, 75.0f, 120.0f, 165.0f, 210.0f}, {}, cost);
        steer({0, safe - hero().y()});
        return true;
    }

    int mStep = 0;
    std::map<char, bool> mIsDown;
    std::map<std::string, float> mAimedAt;
};

}  // namespace

TEST_F(SkilfulPlayLongTest, CostsFarLessLifeThanHoldingOneButton) {
    double lostBluntly = 0;
    double lostSkilfully = 0;
    // The last dungeon of each chapter.
    for (const int id : {18010004, 18010008, 18010012}) {
        lostBluntly += playLevel(id, Style::OneButton).lifeLost;
        const Run skilful = playLevel(id, Style::DodgesAndCombines);
        EXPECT_TRUE(skilful.isWon) << id;
        lostSkilfully += skilful.lifeLost;
    }
    EXPECT_LT(lostSkilfully, 0.75 * lostBluntly);
}

}  // namespace game
