#pragma once

#include <optional>

#include "engine/data/Value.h"
#include "src/tables/Tables.h"
#include "src/ui/activities/rows/ActivityPart.h"
#include "src/ui/activities/rows/ClaimButton.h"

namespace game {

// The panels that show a row of `TB_activity`, one for each `uiType`. `setData` fills one anew with
// what the server has said by then; a panel does not follow later pushes.

/// 1: when it runs, an introduction, and a row for each reward.
class ActiveContent : public ActivityPart {
public:
    ActiveContent();
    void setData(const ActivityRow& activity);
    /// `timeData` is {type: {"0": seconds left}}, as the server told it `growTime` seconds ago.
    void setTime(const engine::Value& timeData, std::int64_t growTime);

private:
    int mType = 0;
    std::optional<ActivityStatus> mStatus;
};

/// 2: a picture, and one reward that is shown in full.
class ActiveImageContent : public ActivityPart {
public:
    ActiveImageContent();
    void setData(const ActivityRow& activity);

private:
    ClaimButton mClaim;
};

/// 3: a picture, and one reward that is not shown.
class ActiveOneImageContent : public ActivityPart {
public:
    ActiveOneImageContent();
    void setData(const ActivityRow& activity);

private:
    ClaimButton mClaim;
};

/// 4: a picture, and a line for each reward.
class ActiveImageContentH : public ActivityPart {
public:
    ActiveImageContentH();
    void setData(const ActivityRow& activity);
};

/// The same with the introduction in place of the picture. No `uiType` stands for it.
class ActiveContentH : public ActivityPart {
public:
    ActiveContentH();
    void setData(const ActivityRow& activity);
};

}  // namespace game
