/*
 * Checks the stack of screens that UIMgr keeps: the order of opening and closing, who gets a
 * touch, the veil behind windows, and screens that wait to be opened later. Small screens made for
 * the tests count touches, keep their argument or listen for answers, so that the stack can be
 * watched from outside. Closing takes a screen off the stack at once, but its node leaves the
 * scene only in a later step, which is why many tests run a few steps before they look again.
 * Later tests add the dialog of a lost connection, the loading screen and the change of role or
 * scene.
 */
#include <regex>

#include "engine/sound/AudioPlayer.h"
#include "src/state/service/Reminders.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/stack/LifePoints.h"
#include "src/world/resources/SwitchSceneDataMgr.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/StepUntil.h"

using namespace engine;

namespace game {
namespace {

/// Screens of the tests' own, without layouts.
class UIFirst : public UIBase {
public:
    UIFirst() : UIBase("") {}
};
class UISecond : public UIBase {
public:
    // The argument given to openByType ends up here, and about keeps its text for the test to
    // compare.
    explicit UISecond(const Value& arguments = {}) : UIBase(""), about(arguments.text()) {}
    const std::string about;
};
/// Lets touches through on its right half.
class UIHalf : public UIBase {
public:
    UIHalf() : UIBase("") {}
    int touches = 0;

protected:
    // Called for each phase of a touch that reaches the screen. A tap on the left is taken and
    // counts 2, for its beginning and its end. One on the right is refused at its beginning and
    // counts 1.
    bool onTouch(const Touch& touch) override {
        ++touches;
        return touch.place.x < 568;
    }
};
/// A tap on its X closes it.
class UITapped : public UIBase {
public:
    UITapped() : UIBase("") {}
    // Public, so that the tests can tap the very place where the button stands.
    static constexpr Point X{1096, 582};

protected:
    void onEnter() override {
        UIBase::onEnter();
        auto* button = add(make<Button>("res/pieces/close_N.png"));
        button->setPosition(X);
        button->setTouchListener(onTap([this] { close(); }));
    }
};
/// With a veil.
class UIWindow : public UIBase {
public:
    UIWindow() : UIBase("res/ui/UIHelp.json") {}
};
/// Asks the server and hears of events.
class UIAsking : public UIBase {
public:
    UIAsking() : UIBase("") {}
    // Leaves two ways open by which the screen may be called back, an answer of the server and an
    // event. Each of them adds one to heard.
    void ask() {
        send(protocolno::COMMON_DO_HEART, Value::list({}), callback<&UIAsking::onAnswer>(this));
        the<NotifyMgr>().reg("changed", callback<&UIAsking::onEvent>(this));
    }
    // Static, because the count is read after the screen that did the counting has been deleted.
    static inline int heard = 0;

private:
    void onAnswer(const Value&) { ++heard; }
    void onEvent(const NotifyEvent&) { ++heard; }
};

class ScreenStackTest : public ScreenTest {
protected:
    UIMgr& screens = the<UIMgr>();
};

TEST_F(ScreenStackTest, KeepsTheOrderOfOpening) {
    EXPECT_EQ(screens.getTopUIType(), "NULL");
    auto* oldest = screens.open<UIFirst>();
    screens.open<UISecond>();
    auto* newest = screens.open<UIFirst>();
    EXPECT_EQ(screens.getTopUIType(), "UIFirst");
    EXPECT_EQ(screens.getUIByType("UIFirst"), oldest);

    // Takes the newest screen, so 3 become 2. Its node keeps its parent until the next step, and
    // closing that same screen once more must not count against the ones below it.
    screens.close();
    EXPECT_EQ(screens.getUICount(), 2);
    EXPECT_EQ(newest->parent(), scene) << "until the next step";
    screens.closeWithUI(newest);
    EXPECT_EQ(screens.getUICount(), 2) << "a second tap on its way out closes no other";
    // A weak reference turns empty when the screen is really deleted, which a plain pointer could
    // not tell.
    const Weak<UIBase> gone = newest;
    steps(2);
    EXPECT_FALSE(gone);

    screens.closeWithType("UIFirst");
    EXPECT_EQ(screens.getTopUIType(), "UISecond");
    // With no UIFirst left, closing by type throws and must leave the remaining screen where it
    // is.
    EXPECT_THROW(screens.closeWithType("UIFirst"), Error);
    EXPECT_EQ(screens.getUICount(), 1);
    screens.closeAll();
    // Closing an empty stack is allowed and does nothing.
    screens.close();
    steps(2);
    EXPECT_FALSE(screens.isExistUI());
}

TEST_F(ScreenStackTest, ADoubleTapThatOpensAScreenTouchesNothingOnIt) {
    constexpr Point Door{300, 300};
    the<Touches>().tap(Door);
    // The answer that opens it may take a while.
    passSeconds(0.5);
    // Half a second has gone by since the first tap, so the guard cannot be counted from that tap
    // alone. It must still hold at Door a few steps after the opening.
    auto* opened = screens.open<UIHalf>();
    steps(4);
    the<Touches>().tap(Door);
    EXPECT_EQ(opened->touches, 0);
    // Only the place of the first tap is guarded. A tap elsewhere gets through at once with both
    // of its phases.
    the<Touches>().tap({100, 100});
    EXPECT_EQ(opened->touches, 2);
    passSeconds(0.4);
    the<Touches>().tap(Door);
    EXPECT_EQ(opened->touches, 4);
}

TEST_F(ScreenStackTest, ADoubleTapOnTheLastScreensXReachesNothingBelow) {
    int below = 0;
    // Counts the touches that fall through to the scene. The comparison with 0 is false for every
    // count, so the listener never takes a touch and adds 1 for each beginning.
    the<Touches>().add(
        scene, [&below](const Touch&) { return ++below < 0; }, 1);
    const auto tap = [this](Point place) {
        the<Touches>().tap(place);
        steps(2);
    };
    constexpr Point X = UITapped::X, Elsewhere{1000, 80};
    screens.open<UITapped>();
    screens.open<UITapped>();
    // Both screens have their X in the same place. The guard against double taps must not swallow
    // the second tap, which belongs to the second screen.
    tap(X);
    tap(X);
    EXPECT_FALSE(screens.isExistUI()) << "two taps close two screens";
    // A third tap given in its single phases, with a move of a few points between, since a real
    // finger seldom lies still. It must be stopped just like a tap without a move.
    the<Touches>().began(0, X);
    the<Touches>().moved(0, X + Point{2, 1});
    the<Touches>().ended(0, X);
    EXPECT_EQ(below, 0) << "nor when the finger stirs";
    tap(Elsewhere);
    EXPECT_EQ(below, 1);
    // Some steps later the guard has run out, and the same place can be touched again.
    steps(14);
    tap(X);
    EXPECT_EQ(below, 2);
}

TEST_F(ScreenStackTest, AScreenThatNoSceneHoldsCloses) {
    screens.addScreenType<UIWindow>();
    // The screen is put on the stack without being opened in a scene, so close must manage without
    // the scene.
    screens.getOpenUILayer("UIWindow");
    screens.close();
    EXPECT_FALSE(screens.isExistUI());
}

TEST_F(ScreenStackTest, OneVeilIsSeenAtATimeAndNothingFlashesBetweenTwoWindows) {
    const auto veilOf = [](const UIBase* window) {
        return findNodeByName(window, "veil")->opacity();
    };
    // Gives the opacity of the node that stands in for the veil after the last window has closed,
    // or 0 when the scene has no such node.
    const auto dusk = [this] {
        const auto& all = scene->children();
        const auto found = std::ranges::find(all, "Dusk", &Node::className);
        return found == all.end() ? 0 : (*found)->opacity();
    };
    const auto* lower = screens.open<UIWindow>();
    const auto* upper = screens.open<UIWindow>();
    EXPECT_EQ(veilOf(lower), 0);
    EXPECT_EQ(veilOf(upper), 255);
    screens.close();
    // The lower window takes over the full veil in the same step, so no dusk is needed between the
    // two.
    EXPECT_EQ(veilOf(lower), 255);
    EXPECT_EQ(dusk(), 0);
    screens.close();
    steps(3);
    // With no window left the dusk stays nearly dark for a moment and then fades. A window opened
    // meanwhile brings a veil of its own, so the dusk must go at once or the two would darken the
    // scene together.
    EXPECT_GT(dusk(), 180) << "the next one may be on its way";
    screens.open<UIWindow>();
    EXPECT_EQ(dusk(), 0);
    screens.close();
    steps(15);
    EXPECT_EQ(dusk(), 0);
}

TEST_F(ScreenStackTest, OpensByName) {
    screens.addScreenType<UISecond>();
    const auto* opened = dynamic_cast<UISecond*>(screens.openByType("UISecond", "剑"));
    ASSERT_NE(opened, nullptr);
    EXPECT_EQ(opened->about, "剑");
    // A name that was never added gives null and no error.
    EXPECT_EQ(screens.openByType("UINobody"), nullptr);

    // The same name may wait twice. The count of 3 below is the screen opened above and both
    // waiting ones, while UIFail was taken back in time.
    screens.addReadyUI("UISecond");
    screens.addReadyUI("UIFail");
    screens.addReadyUI("UISecond");
    screens.removeReadyUI("UIFail");
    screens.openReadyUI();
    screens.openReadyUI();
    EXPECT_EQ(screens.getUICount(), 3);
}

/// Whoever adds a screen and forgets its line would learn of it only when somebody opens it by
/// name.
TEST_F(ScreenStackTest, EveryScreenIsKnownByItsName) {
    const std::vector<std::string> known = screens.screenTypes();
    // Finds a class whose name begins with UI and whose base is UIBase or ItemPopup. The part
    // between may hold neither a semicolon nor a brace, so a forward declaration is not taken
    // together with the class after it. A screen with another base is not found.
    const std::regex declaration(R"(class (UI\w+)[^;{]*: public (UIBase|ItemPopup))");
    int found = 0;
    for (const auto& entry :
         std::filesystem::recursive_directory_iterator(PROJECT_FOLDER "/src/ui")) {
        if (entry.path().extension() != ".h") continue;
        const std::string text = readWhole(entry.path());
        for (std::sregex_iterator next(text.begin(), text.end(), declaration), end; next != end;
             ++next) {
            const std::string type = (*next)[1];
            // These have places of their own beside the stack.
            if (type == "UIConfirm" || type == "UILoading" || type == "UIPanel") continue;
            // This one is opened by the name of the part that it frames.
            if (type == "UISpareActivityPart") continue;
            // Exactly one, so a name that was added twice fails as well.
            EXPECT_EQ(std::ranges::count(known, type), 1)
                << type << " is missing in src/app/ScreenTypes.cpp";
            ++found;
        }
    }
    // Without this the test would pass if the folder or the pattern gave nothing at all.
    EXPECT_GT(found, 5);
}

TEST_F(ScreenStackTest, TellsTheGuide) {
    logIn("小梅");
    play("with guide");
    // The condition row leads to guide row 11 by its firstGuideId, and both rows name UIFirst, so
    // opening that screen is all that the guide waits for.
    the<Tables>().TB_newGuideCondition.read(R"(
id | conditionType | firstGuideId | firstGuideUI
1  | screen        | 11           | UIFirst
)");
    the<Tables>().TB_newGuide.read(R"(
id | conditionId | guideUI | enterFlag | operateX | operateY | operateW | operateH
11 | 1           | UIFirst | last      | 0        | 0        | 40       | 40
)");
    screens.open<UIFirst>();
    play("wait for UINewGuide");
}

TEST_F(ScreenStackTest, TouchesStopAtTheTopScreenUnlessItLetsThemThrough) {
    auto* below = screens.open<UIHalf>();
    auto* above = screens.open<UIHalf>();
    the<Touches>().tap({100, 100});
    EXPECT_EQ(above->touches, 2);
    EXPECT_EQ(below->touches, 0);
    // The upper screen refuses this one, so it goes on to the lower. That one refuses it too and
    // therefore counts only the beginning.
    the<Touches>().tap({900, 100});
    EXPECT_EQ(below->touches, 1);
    // UIFirst does not override onTouch, and the default lets nothing through, on the right half
    // either.
    screens.open<UIFirst>();
    the<Touches>().tap({900, 100});
    EXPECT_EQ(below->touches, 1);
}

TEST_F(ScreenStackTest, HearsNothingAfterItHasLeft) {
    UIAsking::heard = 0;
    logIn("小梅");
    screens.open<UIAsking>()->ask();
    // Closed before the answer has come. Neither the answer nor the event may then call a screen
    // that is gone.
    screens.close();
    steps(2);
    the<NotifyMgr>().push("changed");
    settle();
    EXPECT_EQ(UIAsking::heard, 0);

    // The same two calls with the screen left open give 2, which shows that the 0 above was not
    // for want of an answer.
    screens.open<UIAsking>()->ask();
    the<NotifyMgr>().push("changed");
    settle();
    EXPECT_EQ(UIAsking::heard, 2);
}

TEST_F(ScreenStackTest, TheDialogOfALostLineStaysOnTopUntilItIsAnswered) {
    logIn("小梅");
    play(R"(
        server cuts
        wait for text 服务器已断开连接
    )");
    auto& ui = the<UIMgr>();
    // Another question, its closing, a new scene and a new screen each might push the dialog
    // aside. It must outlast all four, because its BtnConfirm is what leads back to UILoginEnter.
    ui.openConfirm("提示", {.textContent = "还要吗"});
    ui.closeConfirm();
    showEmptyScene();
    ui.open<UIFirst>();
    play(R"(
        wait 0.5
        expect no text 还要吗
        tap BtnConfirm
        wait for UILoginEnter
        expect no UIConfirm
    )");
}

TEST_F(ScreenStackTest, AScreenWithoutItsLayoutIsAnErrorAndCloses) {
    class UINowhere : public UIBase {};
    the<UIMgr>().open<UINowhere>();
    play("wait until gone UINowhere");
    EXPECT_FALSE(the<UIMgr>().isExistUI());
    // Exactly one error is expected. The exchange takes it out of the list in the same stroke and
    // leaves the list empty.
    EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
}

TEST_F(ScreenStackTest, LoadingTakesThePlaceOfAllElse) {
    screens.open<UIFirst>();
    screens.openConfirm("", {});
    screens.openLoading();
    EXPECT_FALSE(screens.isExistUI() || screens.isExistConfirm());
    // Shown as 99%, so the number is cut off and not rounded up to a 100 that would not be true
    // yet.
    screens.setLoadingPercent(99.9);
    play("wait 0.1\nexpect text （99%）\nexpect no UIFirst\nexpect no UIConfirm");
    screens.removeLoading();
    // Progress may still be reported after the loading screen has gone. That must not bring it
    // back.
    screens.setLoadingPercent(5);
    play("expect no UILoading");
}

TEST_F(ScreenStackTest, ANewSceneEndsTheLoadingOfTheLast) {
    Services::provide<AudioPlayer>(std::make_unique<SilentPlayer>());
    auto& swap = the<SwitchSceneDataMgr>();
    std::vector<double> first;
    swap.startProcess([&first](double percent) { first.push_back(percent); });
    // Cancelled right after the start. The list must stay at its single 0, so no later progress
    // reaches a listener whose scene has been left.
    swap.cancel();
    // All that the first one has not begun is left for others. It begins a few side by side.
    constexpr std::size_t Begun = 4;
    const std::vector<std::string> wanted = SceneResources(SceneCast()).armatures();
    std::size_t left = 0;
    // Asks for the same armatures as the cancelled process and notes how many this call had to
    // load itself. That is all but the 4 already begun.
    swap.asynLoadArmatures(wanted, [&left](double percent, const auto& loaded) {
        if (percent == 100) left = loaded.size();
    });
    stepUntil([&left] { return left > 0; });
    EXPECT_EQ(left, wanted.size() - Begun);
    EXPECT_EQ(first, std::vector<double>{0});

    std::vector<double> second;
    swap.startProcess([&second](double percent) { second.push_back(percent); });
    // Everything is there by now, so the new process reports 100 at once, without a 0 before it.
    EXPECT_EQ(second, std::vector<double>{100});
}

TEST_F(ScreenStackTest, TheNextRoleInheritsNoWaitingScreenNoMarksAndNoAutoFight) {
    logIn("小梅");
    the<UIMgr>().addScreenType<UIFirst>();
    the<UIMgr>().addReadyUI("UIFirst");
    the<UIMainMgr>().isAutoFight = true;
    the<Reminders>().rewardNumber = 2;
    the<Reminders>().trunCardCount = 3;

    the<UIMgr>().openLoginAgain(false);
    the<LifePoints>().initMgrWithLoginEveryTime();
    // UIFirst was waiting for the former role. If the list had outlived the change, it would open
    // here on top of UILoginEnter.
    the<UIMgr>().openReadyUI();
    EXPECT_EQ(the<UIMgr>().getTopUIType(), "UILoginEnter");
    EXPECT_FALSE(the<UIMainMgr>().isAutoFight);
    EXPECT_EQ(the<Reminders>().rewardNumber, 0);
    EXPECT_FALSE(the<Reminders>().trunCardCount);
}

TEST_F(ScreenStackTest, ALostCopyLeadsBackToTown) {
    logIn("小梅");
    push(protocolno::COMMON_SCENE_FAIL_UI, {});
    play(R"(
        wait for UIFail
        tap text 回城
        wait until gone UIFail
    )");
}

TEST_F(ScreenStackTest, ACopyThatIsLostWhileItLoadsIsLostOnArrival) {
    constexpr int Bamboo = 18020001;
    logInAsHero(60);
    push(protocolno::COMMON_ENTER_GAME, Value::table({{"map_id", Bamboo}}));
    play("wait for UILoading");
    screens.addScreenType<UISecond>();
    // Asked for while the copy is still loading, so the wish is kept for the town.
    screens.openInTown("UISecond");
    // The loss is told before the hero is in the scene. It has to be remembered until
    // COMMON_FIRST_IN_SCENE brings him there, and only then may UIFail open.
    push(protocolno::COMMON_SCENE_FAIL_UI, {});
    push(protocolno::COMMON_FIRST_IN_SCENE,
         Value::list({playerId, "阿青", 1, 60, 0, 300, 100, 1, 500}));
    play("wait for UIFail\nexpect UIFightPremise");
    screens.openInTown("UISecond");
    EXPECT_EQ(screens.getUICount(), 1) << "what was asked for in town stays there";
}

}  // namespace
}  // namespace game
