/*
 * Checks that sounds can be heard and are used for the right purpose. A shared lambda tells music
 * from effects by soundType: scenes must name music, skills and monsters effects. Scenes where a
 * fight begins must also not keep the music that was playing before.
 */
#include "tools/check/SceneUses.h"
#include "tools/check/Subjects.h"

namespace game {

void checkSounds(Content& content) {
    using Type = SoundRow::SoundTypeIs;
    const Tables& tables = content.tables;
    for (const SoundRow& sound : tables.TB_sound) {
        // Music and rows without a path are exempt from the probability.
        const bool isDrawn = sound.soundType == Type::effect && !sound.path.empty();
        content.expect(!isDrawn || sound.probability >= 0, sound, "probability",
                       "in how many of a hundred cases it sounds", "it is never heard");
    }
    const auto expect = [&](const auto& row, const char* field, int soundId, bool isMusic) {
        const SoundRow* sound = tables.TB_sound.find(soundId);
        // An unknown soundId passes here. The message is built even then, which is why the last
        // argument tests sound again before using its name.
        content.expect(sound == nullptr || isMusic == (sound->soundType != Type::effect), row,
                       field, isMusic ? "music" : "a sound, not music",
                       sound ? sound->soundName + " is not" : "");
    };
    for (const SceneRow& scene : tables.TB_scene) {
        expect(scene, "soundId", scene.soundId, true);
        content.expect(scene.mark != SceneRow::MarkIs::play || scene.soundId > 0, scene, "soundId",
                       "music, since mark says play", "there is none");
    }
    visitSceneUses(tables, [&](const auto& place, int) {
        // Only the scene entered first counts, and a place without scenes has none, so front()
        // must not be called there.
        const SceneRow* const first =
            place.levelID.empty() ? nullptr : tables.TB_scene.find(place.levelID.front());
        if (first == nullptr) return;
        content.expect(first->mark != SceneRow::MarkIs::keep, *first, "mark",
                       "play or stop, since a fight begins there",
                       "the music of the town would go on");
    });
    for (const SkilldataRow& skill : tables.TB_skilldata) {
        expect(skill, "soundId", skill.soundId, false);
        expect(skill, "hitSoundId", skill.hitSoundId, false);
    }
    for (const MonsterRow& monster : tables.TB_monster) {
        for (const int id : monster.sound) expect(monster, "sound", id, false);
    }
}

}  // namespace game
