#pragma once

#include "src/rules/fight/AttributeSources.h"
#include "src/world/components/SkillFrame.h"
#include "tests/support/TempFolder.h"
#include "tests/world/TestStage.h"

namespace game {

/// Somebody with a body and a thousand hit points, who casts when he is told and only counts the
/// hits he takes.
class Caster : public Entity {
public:
    Caster(Stage& stage, ENTITYTYPE type) : Entity(stage, type, getLocalEntityId()) {
        const bool isHero = type == ENTITYTYPE::PLAYER;
        isCurrent = isHero;
        team = isHero ? ENTITYTEAM::PLAYER : ENTITYTEAM::MONSTER;
        friendTeams = {team};
        enemyTeams = {isHero ? ENTITYTEAM::MONSTER : ENTITYTEAM::PLAYER, ENTITYTEAM::BARRIER};
        attribute.set(Attr::maxHp, 1000);
        attribute.set(Attr::hp, 1000);
        attribute.set(Attr::physicalAttack, 10);
        attribute.set(Attr::hitTarget, 100'000);
    }

    void cast(const std::string& skill) {
        skillId = skill;
        skillFrame.updateFrameInfo(true);
        armature()->play("cast");
    }
    Moved update(float seconds) override {
        skillFrame.update(seconds);
        return Entity::update(seconds);
    }
    void turnToBeHit(Entity&, BoxAttackType, std::optional<double>) override { ++hitsTaken; }

    SkillFrame skillFrame{*this};
    int hitsTaken = 0;
};

/// A stage for tests that write their own rows, so that no designer's change can upset them. The
/// armature "puppet" shows nothing, but has the movements listed below. Its body is 40 wide in all
/// of them, and in "strike" and "attack" so is its blow.
class WithOwnRows : public OnStage {
protected:
    WithOwnRows() {
        const struct {
            std::string name;
            int frames;
            bool loops;
        } movements[] = {{"stand", 12, true},  {"cast", 30, false},  {"short", 6, false},
                         {"strike", 12, true}, {"trigger", 6, true}, {"attack", 6, false},
                         {"behit", 6, false},  {"cool", 6, true},    {"die", 6, false}};
        std::string listed;
        std::string boxes = "puppet\n";
        for (const auto& [name, frames, loops] : movements) {
            listed += (listed.empty() ? "" : ",") + (R"({"name":")" + name) + R"(","frames":)" +
                      std::to_string(frames) + R"(,"loop":)" + (loops ? "true" : "false") +
                      R"(,"bones":[{}]})";
            boxes += "    " + name + ": bbox: " + boxIn(frames);
            boxes +=
                name == "strike" || name == "attack" ? ", abox: " + boxIn(frames) + "\n" : "\n";
        }
        const engine::Files& files =
            engine::Services::provide(std::make_unique<engine::Files>(PACKAGE_FOLDER, mFolder));
        mFolder.write(files.createDownloadDir() / "puppet.export",
                      R"({"figures":[{"name":"puppet","rate":30,"size":[40,100],"anchor":[0.5,0],
                          "bones":[{"name":"body","parent":-1}],"movements":[)" +
                          listed + "]}]}");
        addRows(the<Tables>().TB_armature,
                "puppet\n    armature: puppet\n    armatureFile: puppet.export\n");
        addRows(the<Tables>().ActionBoxData, boxes);
    }

    /// Before anybody has looked into that table.
    void addRows(AnyTable& table, const std::string& rows) {
        std::string& added = mAdded[table.path()] += "\n" + rows + "\n";
        EXPECT_EQ(table.read(the<engine::Files>().read(table.path()) + added),
                  std::vector<std::string>());
    }

    Caster& putCaster(ENTITYTYPE type, const Element::Look& look) {
        const auto puppet = engine::make<Caster>(*stage, type);
        puppet->init(look);
        puppet->armature()->play("stand");
        return put(puppet);
    }
    Caster& putHero(engine::Point place) {
        return putCaster(ENTITYTYPE::PLAYER, {"puppet", place});
    }
    Caster& putFoe(engine::Point place) {
        return putCaster(ENTITYTYPE::MONSTER, {"puppet", place});
    }

    /// All of that class on the stage, in the order in which they came.
    template <class Kind>
    std::vector<Kind*> all() const {
        std::vector<Kind*> found;
        for (Element* element : stage->getElements()) {
            if (auto* one = dynamic_cast<Kind*>(element)) found.push_back(one);
        }
        return found;
    }

private:
    static std::string boxIn(int frames) {
        std::string track;
        for (int frame = 1; frame <= frames; ++frame) {
            track +=
                (frame > 1 ? ", " : "") + std::to_string(frame) + ": (-20, 0, 40, 100, 1, -10, 10)";
        }
        return "(frames: (" + track + "))";
    }

    TempFolder mFolder;
    std::map<std::string, std::string> mAdded;
};

}  // namespace game
