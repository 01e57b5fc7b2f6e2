/*
 * Plays one small figure, kept here as JSON text, and checks what it reports, where its bones
 * stand and how its file is loaded, counted and refused. Each fixture test starts with a figure
 * fresh from the ArmatureCache in the scene, with handlers that write movement and frame events
 * into one shared list, book. A test calls play(), lets the Director run, then compares book, the
 * current frame or a bone's place in the world. The start of a movement is reported inside play()
 * itself, while frame events wait for the Director's steps. The last test leaves the fixture and
 * reads the figures of the real package.
 */
#include "engine/armature/ArmatureCache.h"
#include "engine/data/Json.h"
#include "engine/draw/BatchRenderer.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TextureCache.h"
#include "engine/file/Files.h"
#include "tests/engine/Game.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TempFolder.h"

using namespace engine;

namespace {

// Two bones; "hit" has six frames with events on 0, 2, 2 and 5, "walk" and "spin" loop over four.
constexpr const char* Figure = R"({"figures":[{"name":"hero","rate":30,"picture":"hero.png",
"size":[40,100],"anchor":[0.5,0],
"pictures":[{"part":[0,0,8,8],"scale":2,"at":[-2,2]}],
"bones":[{"name":"body","parent":-1,"displays":[]},{"name":"arm","parent":0,"displays":[{"picture":0}]}],
"order":[[0,1],[1,1]],
"movements":[
 {"name":"hit","frames":6,"loop":false,"blend":0,"events":[{"frame":0,"text":"a"},{"frame":2,"text":"b"},
  {"frame":2,"text":"c"},{"frame":5,"text":"d"}],"bones":[{"x":"0 10 20 30 40 50"},{"y":"60","a":"90"}]},
 {"name":"walk","frames":4,"loop":true,"blend":0.1,"events":[{"frame":1,"text":"step"}],
  "bones":[{"x":"-100"},{"y":"60"}]},
 {"name":"spin","frames":4,"loop":true,"blend":0,"events":[],"bones":[{"a":"0 -90 -180 -270"},{"x":"60"}]}]}]})";

class ArmatureTest : public Game {
protected:
    // The order matters: the file must be written, and Files must look into this folder, before
    // the cache reads it by its relative path. This add() is also the first of the two that the
    // counting test below takes back.
    ArmatureTest() {
        folder.write("res/hero.export", Figure);
        Services::provide<Files>(std::make_unique<Files>(folder));
        the<ArmatureCache>().add("res/hero.export");
        hero = scene->add(the<ArmatureCache>().create("hero"));
        listen();
    }
    // Sets both handlers, so a test that has put in its own can call this to have everything
    // written into book again. It is also called from inside a running movement handler, which it
    // then replaces.
    void listen() {
        hero->setMovementHandler(
            [this](Armature&, MovementEvent event, const std::string& movement) {
                // The event's number picks the word, so this order must match MovementEvent: 0
                // start, 1 complete, 2 round.
                const char* names[] = {"start", "complete", "round"};
                book.push_back(names[static_cast<int>(event)] + (" " + movement));
            });
        hero->setFrameHandler(
            [this](Armature&, const FrameEvent& event) { book.push_back(event.text); });
    }

    TempFolder folder;
    // The scene is handed the figure and add() returns this plain pointer, so the fixture must not
    // delete it.
    Armature* hero = nullptr;
    std::vector<std::string> book;
};

using Book = std::vector<std::string>;

}  // namespace

// Six frames at 30 a second last 0.4 s at speed 0.5 and 0.004 s at speed 50, where one step can
// pass over the whole movement. The list must come out the same, with both events of frame 2 in
// the order of the file.
TEST_F(ArmatureTest, ReportsEverythingOnceAndInOrderHoweverFast) {
    for (const double speed : {0.5, 1.0, 5.0, 50.0}) {
        book.clear();
        hero->setSpeed(speed);
        hero->play("hit");
        // The event of frame 0 is not told by play(); it comes with the first step.
        EXPECT_EQ(book, Book{"start hit"});
        EXPECT_EQ(hero->currentFrame(), 0);
        the<Director>().run(2);
        EXPECT_EQ(book, (Book{"start hit", "a", "b", "c", "d", "complete hit"})) << speed;
        EXPECT_EQ(hero->currentFrame(), 5);
        // Resuming a movement that has run out must not report its end again.
        hero->resumeMovement();
        the<Director>().run(1);
        EXPECT_EQ(book.size(), 6U) << "a movement ends only once";
    }
}

TEST_F(ArmatureTest, ShowsEveryFrameAtNormalSpeedAndTakesTwiceAsLongAtHalf) {
    hero->play("hit");
    std::vector<int> seen{hero->currentFrame()};
    for (int i = 0; i < 12; ++i) {
        the<Director>().step();
        if (hero->currentFrame() != seen.back()) seen.push_back(hero->currentFrame());
    }
    EXPECT_EQ(seen, (std::vector<int>{0, 1, 2, 3, 4, 5}));
    hero->setSpeed(0.5);
    hero->play("hit");
    // 0.1 s at 30 frames a second and half speed is 1.5 frames, so frame 1 is showing.
    the<Director>().run(0.1);
    EXPECT_EQ(hero->currentFrame(), 1);
}

TEST_F(ArmatureTest, LoopsReportRoundsAndNeverComplete) {
    hero->play("walk");
    the<Director>().run(0.4);  // twelve frames, three rounds
    // The fourth "step" belongs to frame 1 of the next round, which has not been reached after
    // exactly twelve frames.
    EXPECT_EQ(book, (Book{"start walk", "step", "round walk", "step", "round walk", "step",
                          "round walk"}));
    book.clear();
    // The loop argument overrides the file: "hit" is marked as not looping, yet with Forever it
    // reports a round after its six frames (0.2 s) and starts over with "a". The replaced "walk"
    // reports no end.
    hero->play("walk", Armature::Loop::Once);
    hero->play("", Armature::Loop::Forever);
    the<Director>().run(0.2);
    EXPECT_EQ(book, (Book{"start walk", "start hit", "a", "b", "c", "d", "round hit", "a"}));
}

TEST_F(ArmatureTest, HandlersMayDoAnything) {
    // The next movement starts from inside the end of the last, with a new handler.
    hero->setMovementHandler([this](Armature& figure, MovementEvent event, const std::string&) {
        if (event != MovementEvent::Complete) return;
        // The handler swaps itself out while it is running. This has to come before play(),
        // because play() reports "start walk" at once and the new handler is the one that writes
        // it down.
        listen();
        figure.play("walk");
    });
    hero->play("hit");
    // "hit" lasts 0.2 s, so "walk" has just begun. A longer run would reach its frame 1 and leave
    // "step" at the end of book.
    the<Director>().run(0.2);
    EXPECT_EQ(hero->currentMovement(), "walk");
    EXPECT_EQ(book.back(), "start walk");

    // An error in one event does not keep the others from coming.
    std::vector<std::string> told;
    hero->setFrameHandler([&](Armature&, const FrameEvent& event) {
        told.push_back(event.text);
        // "c" is on the same frame as "b", so it shows that the error does not even cost the rest
        // of that frame.
        if (event.text == "b") throw Error("a mistake");
    });
    hero->play("hit");
    the<Director>().run(1);
    EXPECT_EQ(told, (Book{"a", "b", "c", "d"}));

    // A pause in the middle of a step loses nothing.
    told.clear();
    hero->setSpeed(50);
    hero->setFrameHandler([&](Armature& figure, const FrameEvent& event) {
        told.push_back(event.text);
        // At speed 50 the step would go on to the end. The pause holds back "c", though it shares
        // frame 2 with "b", and resumeMovement() delivers it first.
        if (event.text == "b") figure.pauseMovement();
    });
    hero->play("hit");
    the<Director>().run(1);
    EXPECT_EQ(told, (Book{"a", "b"}));
    EXPECT_EQ(hero->currentFrame(), 2);
    hero->resumeMovement();
    the<Director>().run(1);
    EXPECT_EQ(told, (Book{"a", "b", "c", "d"}));

    // Another movement takes the place of a round that would have ended with this step.
    listen();
    // Runs on frame 1 of "walk" and takes itself out first, so the events of "hit" go unheard and
    // book gets movement events alone. No "round walk" may follow, though the step was long enough
    // for several rounds.
    hero->setFrameHandler([](Armature& figure, const FrameEvent&) {
        figure.setFrameHandler(nullptr);
        figure.play("hit");
    });
    hero->play("walk");
    book.clear();
    the<Director>().run(1);
    EXPECT_EQ(book, (Book{"start hit", "complete hit"}));

    // Gone with the first event: the rest is heard by nobody.
    told.clear();
    hero->setFrameHandler([&](Armature& figure, const FrameEvent& event) {
        told.push_back(event.text);
        // The figure leaves the scene in the middle of its own step. hero is not used after this
        // run, since nothing here keeps the figure alive.
        figure.removeFromParent();
    });
    hero->play("hit");
    the<Director>().run(1);
    EXPECT_EQ(told, Book{"a"});
}

TEST_F(ArmatureTest, JumpsStandsAndPauses) {
    // Before the first movement the frame is -1 and the name is empty. An unknown name changes
    // nothing, whether or not a movement is already playing.
    EXPECT_EQ(hero->currentFrame(), -1);
    EXPECT_EQ(hero->currentMovement(), "");
    hero->play("no such movement");
    EXPECT_EQ(hero->currentFrame(), -1);
    hero->play("hit");
    hero->play("no such movement");
    EXPECT_EQ(hero->currentMovement(), "hit");

    // Frame 5 is the last of six, so one step is enough to end the movement.
    hero->jumpToFrame(5);
    the<Director>().step();
    EXPECT_EQ(book.back(), "complete hit");
    // standAtFrame() shows a frame and stays there; jumpToFrame() goes to a frame and plays on
    // from it, here even after standing.
    hero->standAtFrame(3);
    the<Director>().run(1);
    EXPECT_EQ(hero->currentFrame(), 3);
    hero->jumpToFrame(2);
    the<Director>().run(1);
    EXPECT_EQ(hero->currentFrame(), 5);
    hero->play("hit");
    // The node's own pause leaves the movement alone.
    hero->pause();
    the<Director>().run(0.1);
    EXPECT_GT(hero->currentFrame(), 0);
}

TEST_F(ArmatureTest, BonesCarryWhatHangsOnThem) {
    EXPECT_EQ(hero->bone("tail"), nullptr);
    hero->setPosition({200, 50});
    hero->play("hit");
    Node* lamp = hero->bone("arm")->add(make<Node>());
    // The body stands at x 0 and the arm at y 60, so the lamp is at 200 + 0, 50 + 60. Bones count
    // from the figure's position, not from its left edge, which the anchor puts 20 further left.
    EXPECT_EQ(lamp->toWorld({0, 0}), (Point{200, 110}));
    hero->standAtFrame(4);
    // The body's x in frame 4 is 40, which the arm and the lamp inherit: 240. Mirrored, the same
    // 40 counts to the left: 160.
    EXPECT_EQ(lamp->toWorld({0, 0}), (Point{240, 110}));
    hero->setScaleX(-1);
    EXPECT_EQ(lamp->toWorld({0, 0}), (Point{160, 110}));
    hero->setScaleX(1);

    // From where the old movement stood to the new one, in 0.1 s.
    hero->play("walk");
    EXPECT_EQ(lamp->toWorld({0, 0}).x, 240);
    the<Director>().run(0.05);
    // "walk" puts the body at -100, so the lamp goes from 240 to 100 and halfway through the blend
    // is at 170. The tolerance allows for the length of a step.
    EXPECT_NEAR(lamp->toWorld({0, 0}).x, 170, 1);
    the<Director>().run(0.1);
    EXPECT_EQ(lamp->toWorld({0, 0}).x, 100);

    const auto copy = hero->bone("arm")->spriteOfDisplay();
    ASSERT_TRUE(copy);
    // The copy is placed where the arm is in the world. A part stored at scale 2 is shown at half
    // its size, hence 0.5.
    EXPECT_EQ(copy->position(), (Point{100, 110}));
    EXPECT_EQ(copy->scaleX(), 0.5f);
    // Hiding the parent bone hides the arm's part as well, so there is nothing to copy.
    hero->bone("body")->setVisible(false);
    hero->standAtFrame(0);
    EXPECT_EQ(hero->bone("arm")->spriteOfDisplay(), nullptr);
}

TEST_F(ArmatureTest, WhatSpinsGoesOnTheSameWayWhenItsLoopBeginsAgain) {
    Node* lamp = hero->bone("arm")->add(make<Node>());
    hero->play("spin");
    // 0.125 s is 3.75 frames, three quarters of the way from -270 back to 0. Turning on to -360
    // gives -337.5 degrees and x of about 55; turning back through -180 would give -67.5 and about
    // 23, which the limit of 40 tells apart.
    the<Director>().run(0.125);  // between the last frame and the first
    EXPECT_GT(lamp->toWorld({0, 0}).x, 40);
}

TEST_F(ArmatureTest, ABoneThatIsEmptiedShowsItsOwnPartAgain) {
    hero->play("hit");
    Bone& arm = *hero->bone("arm");
    arm.replaceDisplay("");
    EXPECT_EQ(arm.spriteOfDisplay(), nullptr);

    // A replacement hangs on the bone as a child, so removing the children takes it away and the
    // part from the file shows again.
    arm.removeAllChildren();
    EXPECT_NE(arm.spriteOfDisplay(), nullptr);
    EXPECT_EQ(arm.replaceDisplay("")->parent(), &arm);
}

TEST_F(ArmatureTest, FilesAreCountedAndShownFiguresStayWhole) {
    ArmatureCache& cache = the<ArmatureCache>();
    // The fixture has added the file once, so the count is now 2. The first remove() leaves 1 and
    // the figure stays known, the second leaves none, and the third must do no harm.
    cache.add("res/hero.export");
    cache.remove("res/hero.export");
    EXPECT_TRUE(cache.has("hero"));
    cache.remove("res/hero.export");
    cache.remove("res/hero.export");
    EXPECT_FALSE(cache.has("hero"));
    EXPECT_EQ(cache.create("hero"), nullptr);
    // The figure on the scene was created earlier and still plays to its end, though the cache no
    // longer knows it.
    hero->play("hit");
    the<Director>().run(1);
    EXPECT_EQ(book.back(), "complete hit");
}

TEST_F(ArmatureTest, BackgroundLoadsAnswerInOrderWhateverComes) {
    folder.write("res/broken.export", "{\"figures\":[{");
    writePicture(folder / "res/hero.png", {8, 8, std::vector<std::uint8_t>(8 * 8 * 4, 255)});
    the<TextureCache>().beginReadingAhead();
    for (const std::string name : {"hero", "missing", "broken", "hero"}) {
        // name is captured by value because the answer comes long after this round of the loop.
        // The missing and the broken file must answer too, and "hero", which is already loaded,
        // may not overtake them or answer inside this call.
        the<ArmatureCache>().addInBackground("res/" + name + ".export",
                                             [this, name] { book.push_back(name); });
    }
    EXPECT_TRUE(book.empty());
    stepUntil([this] { return book.size() == 4; });
    EXPECT_EQ(book, (Book{"hero", "missing", "broken", "hero"}));

    // The pictures have come too, and stay while the file is wanted.
    the<TextureCache>().purge();
    const auto sheet = the<TextureCache>().get("res/hero.png");
    ASSERT_TRUE(sheet);
    // With the file gone, the bytes can come from memory alone.
    std::filesystem::remove(folder / "res/hero.png");
    EXPECT_EQ(sheet->pixels().bytes.back(), 255);
}

TEST_F(ArmatureTest, BrokenFilesNameTheirFault) {
    // Replaces the first place where part occurs and returns the message of the Error, or an empty
    // text if the file is accepted. part must occur in Figure: otherwise replace() throws
    // std::out_of_range, which is not caught here.
    const auto faultWith = [](std::string part, std::string instead) -> std::string {
        std::string text = Figure;
        text.replace(text.find(part), part.size(), instead);
        try {
            readArmatures(text, "res/hero.export");
        } catch (const Error& error) {
            return error.what();
        }
        return "";
    };
    // A parent must come before its child, so bone 1 cannot name itself.
    EXPECT_EQ(faultWith("\"parent\":0", "\"parent\":1"), "parent out of range");
    EXPECT_EQ(faultWith("{\"picture\":0}", "{\"picture\":7}"), "picture out of range");
    EXPECT_EQ(faultWith("[1,1]]", "[9,1]]"), "order out of range");
    // This adds a second "bones" to the figure, and of two equal keys the later one counts.
    EXPECT_EQ(faultWith("[[0,1],[1,1]]", "[],\"bones\":[]"), "a figure without bones");
    // Five numbers are left for six frames. A single number, as in "60", is allowed and holds for
    // the whole movement.
    EXPECT_EQ(faultWith("0 10 20", "0 10"), "a movement with a gap");
    EXPECT_EQ(faultWith("0 10 20", "0 x 20"), "broken numbers in a movement");
    EXPECT_EQ(faultWith("\"frames\":6", "\"frames\":0"), "frames out of range");
    // Frames count from 0, so 6 is just past the end of a movement with six.
    EXPECT_EQ(faultWith("\"frame\":5", "\"frame\":6"), "event out of range");
    EXPECT_EQ(faultWith("\"rate\":30", "\"rate\":0"), "rate out of range");
}

TEST(FiguresOfTheGameTest, CanAllBeRead) {
    const Files files(PACKAGE_FOLDER);
    const auto figures = readJson(files.read("res/armatures.json"));
    ASSERT_TRUE(figures);
    // Without this, an empty list would pass, because the loop would check nothing.
    EXPECT_GT(figures->length(), 0U);
    for (const auto& [key, figure] : figures->entries()) {
        const std::string path = "res/" + figure["file"].text();
        EXPECT_NO_THROW(readArmatures(files.read(path), path)) << path;
    }
}
