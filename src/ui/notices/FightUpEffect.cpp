/*
 * Watches the role's fighting power on a timer and, in town with nothing in the way, counts the
 * difference from the last told value up on a layer over the scene. mTold is the baseline and
 * moves on when a change is handed to playFightUpEffect. A hold keeps a new count from starting
 * and sends a running one straight to its end value.
 */
#include "src/ui/notices/FightUpEffect.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "engine/draw/Sprite.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/widget/DigitLabel.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/PlotMgr.h"

namespace game {

using namespace engine;

namespace {

struct PowerLook {
    const char* word;
    const char* digits;
    /// The cell of the digits that shows the sign.
    std::string_view sign;
};
constexpr PowerLook PowerRises{"res/font/fighting_Up.png", "res/font/fightNum_Up.png", ":"};
constexpr PowerLook PowerFalls{"res/font/fighting_Down.png", "res/font/fightNum_Down.png", ";"};

constexpr int PowerCountSteps = 20;
constexpr double PowerSeconds = 1.5;

}  // namespace

void FightUpEffect::init() {
    mWatch.start([this](double) { tellChange(); }, 0);
}

void FightUpEffect::tellChange() {
    const DTRole& role = the<DTRole>();
    // With no earlier power, or at level 1, the present value becomes the baseline without a
    // notice.
    if (mTold == 0 || role.mFight == 0 || role.mLevel <= 1) mTold = role.mFight;
    const bool isInTown = the<SceneMgr>().getSceneType() == SCENE_TYPE_TOWN;
    // Leaving here keeps mTold, so changes gather: told at 100, then 120 and 150 during a fight,
    // the town shows one rise of 50.
    if (!isInTown || !mHold.expired() || isInTheWay()) return;
    playFightUpEffect(std::exchange(mTold, role.mFight), role.mFight);
}

void FightUpEffect::playFightUpEffect(std::int64_t before, std::int64_t now) {
    Scene* scene = the<Director>().scene();
    if (now == before || scene == nullptr) return;
    if (mLayer) mLayer->removeFromParent();
    Node* layer = scene->add(make<Node>(), CelebrationZ);
    mLayer = layer;

    const PowerLook& look = now > before ? PowerRises : PowerFalls;
    const auto written = [&look](std::int64_t number) {
        return std::string(look.sign) + std::to_string(number);
    };
    Sprite* word = layer->add(make<Sprite>(look.word));
    word->setPosition({Director::DesignSize.width / 2 - 50, Director::DesignSize.height / 2});
    DigitLabel* number = layer->add(make<DigitLabel>(written(0), look.digits, Size{30, 48}));
    number->setAnchor({0.5f, 0.5f});
    number->setPosition(word->position() + Point{word->contentSize().width / 2 + 80, 0});

    const std::int64_t difference = std::abs(now - before);
    // Rounded up, so the count ends within 20 updates and a small change still moves: 45 gives
    // steps of 3, and 7 gives steps of 1.
    const std::int64_t step = (difference + PowerCountSteps - 1) / PowerCountSteps;
    layer->setVisible(false);
    layer->setUpdate([=, this, shown = std::int64_t{0}, wasHeld = false](float) mutable {
        const bool isHeld = !mHold.expired();
        if (shown == 0 && isHeld) return;
        // Only a gain would take the place of the one before, so that one leaves in any case.
        if (std::exchange(wasHeld, isHeld) && !isHeld) layer->runAction(act::removeSelf());
        // The time on screen starts with the first step, so waiting for a hold takes nothing from
        // it.
        if (shown == 0) {
            layer->runAction(act::sequence(act::wait(PowerSeconds), act::removeSelf()));
        }
        // The next blow leaves little time to read it.
        shown = isHeld ? difference : std::min(shown + step, difference);
        number->setText(written(shown));
        layer->setVisible(!isInTheWay());
    });
}

FightUpEffect::Hold FightUpEffect::hold() {
    Hold held = mHold.lock();
    // Holders share one object, and the weak pointer expires when the last of them lets go.
    if (!held) mHold = held = std::make_shared<int>();
    return held;
}

bool FightUpEffect::isBusy() const {
    return !mHold.expired() || mLayer || mTold != the<DTRole>().mFight;
}

void FightUpEffect::clear() {
    // A hidden layer is left in place, since its number is still to be seen.
    if (mLayer && mLayer->isVisible()) mLayer->removeFromParent();
}

bool FightUpEffect::isInTheWay() {
    return the<PlotMgr>().isPlayState() || the<Director>().timeScale() < 1;
}

}  // namespace game
