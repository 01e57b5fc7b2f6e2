#pragma once

#include <set>
#include <string>
#include <vector>

namespace game {

/// What the server says will be met in the next scene.
struct SceneCast {
    int mapId = 0;
    /// With the actors of the cut-scene that opens it.
    std::vector<std::string> npcs;
    std::vector<int> monsters;
    std::vector<int> barriers;
    /// Rows of the skill book that other players bring along.
    std::vector<int> skills;
};

/// The figures, sounds and pictures that a scene needs, worked out from the designers' tables. An
/// id that a table does not have is an error that names the table: the content is wrong, not the
/// player.
class SceneResources {
public:
    explicit SceneResources(const SceneCast& cast);

    /// Ids of `TB_armature`, each once, in the order in which they are wanted.
    const std::vector<std::string>& armatures() const { return mArmatures; }
    const std::set<int>& sounds() const { return mSounds; }
    /// Small ones that a fight shows without warning: numbers, drops, heads and the icons of buffs.
    const std::set<std::string>& pictures() const { return mPictures; }

    /// The digits that fly up from a hit, and those of a hit that stands out.
    static constexpr const char* PlainDigits = "res/font/fightHover_1.png";
    static constexpr const char* LoudDigits = "res/font/fightHover_2.png";
    /// The figure that fills the screen while a killing blow is slowed down.
    static constexpr const char* SlowMotionStreaks = "13030085";
    /// Points to enemies who are out of sight, on maps without an arrow of their own.
    static constexpr const char* LostEnemyArrow = "26000101";

    /// What that figure needs to show these skills: what they let loose, and their buffs' effects.
    static std::vector<std::string> ofSkillPreview(const std::string& figure,
                                                   const std::vector<std::string>& skills);

private:
    SceneResources() = default;

    void addPlayers();
    void addMonsters(std::vector<int> monsters);
    void addBarriers(const std::vector<int>& barriers);
    void addHitEffects();
    void addDoors(int mapId);
    void addDrops();
    void addHudPictures(int mapId);
    /// A skill with all that follows from it.
    void addSkill(const std::string& skillId);
    void addSkillStep(const std::string& skillId, std::set<std::string>& met);
    /// What a monster throws without being told to.
    void addPassiveSkill(const std::string& skillId);
    void addSkillFigure(const std::string& armature);
    void addBuffEffects(int buffId);
    void addComponents(const std::string& armature);
    void addSounds(const std::vector<int>& sounds);
    void add(const std::string& armature);

    bool mIsFight = false;
    std::vector<std::string> mArmatures;
    std::set<std::string> mKnown;
    std::set<int> mSounds;
    std::set<std::string> mPictures;
};

}  // namespace game
