#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/widget/RichText.h"

namespace game {

/// Texts that designers colour by writing "#" and a colour before a run: "想抢？#0xffcc66先问桨。"
/// A run without a colour is white. Never for what players have written.

struct ColouredRun {
    std::string text;
    engine::Color color;
};

std::vector<ColouredRun> colouredRunsOf(const std::string& text);
void addColouredText(engine::RichText& block, const std::string& text, float size);
/// As one line of its own.
std::shared_ptr<engine::RichText> createRichTextByString(const std::string& text, float size = 20);

}  // namespace game
