#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/widget/Picture.h"
#include "engine/widget/RichText.h"
#include "src/state/social/ChatText.h"

/// Words and expressions, as `analyzeExpression` cuts them, in a rich text of any size.
namespace game::ExpressionMgr {

struct Look {
    engine::Color color{};
    float fontSize = 22;
    float imageScale = 1;
};

/// Keeps its size, whatever it holds.
std::shared_ptr<engine::RichText> getRichText(const std::vector<ChatPiece>& pieces,
                                              engine::Size size, const Look& look = {});
/// Behind what it holds already.
void updateRichText(engine::RichText& text, const std::vector<ChatPiece>& pieces,
                    const Look& look = {});

std::shared_ptr<engine::Text> createText(const std::string& text, const Look& look = {});
std::shared_ptr<engine::Picture> createExpression(const std::string& path, float scale = 1);

}  // namespace game::ExpressionMgr
