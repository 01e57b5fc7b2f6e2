#pragma once

#include <memory>
#include <string>

#include "engine/widget/RichText.h"

namespace game {

/// Texts that designers colour by writing "#" and a colour before a run: "想抢？#0xffcc66先问桨。"
/// A run without a colour is white. Never for what players have written.

void addColouredText(engine::RichText& block, const std::string& text, float size);
/// As one line of its own.
std::shared_ptr<engine::RichText> createRichTextByString(const std::string& text, float size = 20);

}  // namespace game
