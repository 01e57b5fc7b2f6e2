/*
 * Builds the artificial figures that the role tests run on. One map from figure names to movements
 * feeds three outputs in a single pass: the JSON export with lengths and events, the armature rows
 * that name this export, and the box rows that say where a body can be hit and where it strikes.
 * The export is written to the download folder of a Files service set up here, and only then are
 * the two tables read.
 */
#include "tests/world/role/Sparring.h"

#include "engine/data/Json.h"

namespace game {

void Sparring::makeFigures() {
    using engine::Value;
    // At the rate of 40 given below, 10 frames last 0.25 seconds and the cut's 20 last 0.5. The
    // tests look at moments worked out from these lengths, so a changed count shifts what they
    // see.
    const Movement stand{"stand", 10, true}, run{"run", 10, true},
        cut{"cut", 20, false, {{10, "hitback"}}};
    const std::map<int, std::string> throws{{10, "no1"}, {20, "no2"}, {30, "no3"}};
    const std::map<std::string, std::vector<Movement>> figures{
        {"fighter",
         {stand,
          run,
          cut,
          {"mount", 10, true},
          {"show"},
          {"runstop", 20},
          {"hitstop", 4},
          {"die"},
          {"behit1", 20},
          {"behitup"},
          {"behithang"},
          {"behitdown"},
          {"behitfly"},
          {"bounce"},
          {"lay"},
          {"climbup"},
          {"behitfall", 20, false, {{2, "movestart"}}},
          {"spin", 10, true},
          {"lunge", 20, false, {{2, "addbuff=1"}, {4, "movestart"}}},
          {"first", 40, false, {{15, "pause"}}},
          {"second", 40, false, {{15, "pause"}, {25, "no1"}}},
          {"endless", 20, true, {{15, "pause"}}}}},
        {"stiff", {stand, run, cut, {"behit1"}, {"behit3"}, {"die"}}},
        {"post", {stand, {"fun1", 10, true}}},
        {"beast", {{"cut", 30, false, {{5, "addbuff=1"}}}}},
        {"puff", {{"once", 8}, {"loop", 8, true}}},
        {"13030076", {{"action2", 60, false, throws}, {"action3", 60, false, throws}}},
        {"13030077", {{"action3", 40}}},
        {"13030501", {{"round", 40}}}};

    // Repeats one box for each frame from first to last, as track(1, 2, box) yields "(frames: (1:
    // box, 2: box))". Equal bounds give a single entry without a separator.
    const auto track = [](int from, int to, const std::string& box) {
        std::string frames;
        for (int frame = from; frame <= to; ++frame) {
            frames += (frame > from ? ", " : "") + std::to_string(frame) + ": " + box;
        }
        return "(frames: (" + frames + "))";
    };
    std::string armatures, boxes;
    Value listed;
    for (const auto& [name, movements] : figures) {
        armatures += name + "\n    armature: " + name + "\n    armatureFile: sparring.export\n" +
                     "    nameHeight: 100\n    speed: 300\n    defaultSkill: a1, b1, c1\n";
        boxes += name + "\n";
        Value moves;
        for (const Movement& movement : movements) {
            Value events;
            for (const auto& [frame, text] : movement.events) {
                events.append(Value::table({{"frame", frame}, {"text", text}}));
            }
            moves.append(Value::table({{"name", movement.name},
                                       {"frames", movement.frames},
                                       {"loop", movement.loops},
                                       {"events", events}}));
            const std::string feet = movement.name == "mount" ? "60" : "0";
            boxes += "    " + movement.name + ": bbox: " +
                     track(1, movement.frames, "(-20, " + feet + ", 40, 100, 1, -10, 10)");
            // Facing left from 1000, this box covers 900 to 1000 and so meets the body of a
            // monster at 940, which spans 920 to 960.
            if (movement.name == "cut" || movement.name == "first" || movement.name == "second") {
                boxes += ", abox: " + track(6, 6, "(-100, 0, 100, 100, 1, -30, 30)");
            }
            boxes += "\n";
        }
        listed.append(Value::table(
            {{"name", name},
             {"rate", 40},
             {"size", Value::list({40, 100})},
             {"anchor", Value::list({0.5, 0})},
             {"bones",
              Value::list({Value::table({{"name", "body"}}), Value::table({{"name", "horn"}}),
                           Value::table({{"name", "ribbonbind_bone"}})})},
             {"movements", moves}}));
    }

    // The service has to be there first, as the export goes into its download folder. mFolder
    // exists by now, because the constructor calls this from its body.
    const auto& files =
        engine::Services::provide(std::make_unique<engine::Files>(PACKAGE_FOLDER, mFolder));
    engine::writeWhole(files.createDownloadDir() / "sparring.export",
                       engine::writeJson(Value::table({{"figures", listed}})));
    rows(the<Tables>().TB_armature, armatures);
    rows(the<Tables>().ActionBoxData, boxes);
}

}  // namespace game
