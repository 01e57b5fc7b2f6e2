/*
 * Reads the fuzzed bytes as armatures and blends, for each bone in each movement, the pose of
 * frame 0 halfway towards that of the last frame. An engine::Error counts as a proper refusal of
 * the input.
 */
#include "engine/armature/ArmatureData.h"
#include "engine/base/Errors.h"

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    try {
        for (const auto& figure : engine::readArmatures({data, size}, "res/figures/a.json")) {
            for (const auto& movement : figure->movements) {
                for (std::size_t bone = 0; bone < figure->bones.size(); ++bone) {
                    const int number = static_cast<int>(bone);
                    const engine::BonePose last = movement.pose(number, movement.frames - 1);
                    movement.pose(number, 0).towards(last, 0.5f);
                }
            }
        }
    } catch (const engine::Error&) {
    }
    return 0;
}
