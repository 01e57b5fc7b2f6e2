#pragma once

#include <optional>

#include "src/ui/common/lists/RowList.h"
#include "src/ui/labyrinth/LabyrinthLeaflet.h"

namespace game {

/// Who has the most points in the labyrinth, and the role's own place.
class UILabyrinthRank : public LabyrinthLeaflet {
protected:
    void onEnter() override;

private:
    void recvRanking(const engine::Value& answer);
    void fillPlace(engine::Widget& row, int place) const;

    /// [points, name], the best first.
    engine::Value mRanking;
    std::optional<RowList> mRows;
};

}  // namespace game
