#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "src/world/role/Role.h"

namespace game {

/// A row of the monster table come to life. One with an entrance cannot be touched and does not
/// think until that is over. One of the friendly camp fights on the hero's side.
class Monster : public Role {
public:
    struct Record {
        std::int64_t id = 0;
        int monsterId = 0;
        /// Where it stands once it has come in.
        engine::Point position{};
        ELEMENTDIRE direction = ELEMENTDIRE::LEFT;
        /// Left out, all of them.
        std::optional<double> hp{};
    };

    /// None, and a line in the log, for an unknown monster.
    static std::shared_ptr<Monster> create(Stage& stage, const Record& record);

    Monster(Stage& stage, const Record& record, const MonsterRow& row);

    void onAfterEnter() override;
    /// Also ends the effect that it came with.
    void setAllVisible(bool isVisible) override;

    const int monsterId;
    /// Who has called it, if anybody.
    std::string motherEntityId;

protected:
    void onEnter() override;

private:
    bool walksIn() const;
    void playAppearAction();
    void playAppearEffect();
    void remvoeAppearEffect();
    void initTeamInfo();
    void bindingAiToSelf();

    /// From where it shows up to where it belongs.
    engine::Point mMoveVec;
    bool mIsShowAppearEffect = true;
    engine::Weak<engine::Node> mAppearEffect;
};

}  // namespace game
