#pragma once

#include <memory>

#include "engine/sound/AudioPlayer.h"

namespace engine {

/// The player for the machine's own speaker; a silent one when there is none.
std::unique_ptr<AudioPlayer> openAudio();

}  // namespace engine
