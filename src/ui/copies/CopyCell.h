#pragma once

#include <memory>
#include <string>

#include "engine/widget/Widget.h"
#include "src/tables/Tables.h"

namespace game {

/// The card of one copy on its chapter's page, after `model`: its view and its boss, the role's
/// stars, a lock while it is out of reach, and a mark when a quest leads there.
std::shared_ptr<engine::Widget> makeCopyCell(const engine::Widget& model, const GamelevelRow& copy);

/// What of it changes: the stars, the lock and the mark.
void showProgress(engine::Widget& cell, const GamelevelRow& copy);

std::string nameOfCopyCell(const GamelevelRow& copy);

}  // namespace game
