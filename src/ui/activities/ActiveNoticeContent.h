#pragma once

#include "engine/data/Value.h"
#include "src/ui/activities/rows/ActivityPart.h"

namespace game {

/// The panel of a notice that the operator has written: up to three texts, then blocks of awards.
class ActiveNoticeContent : public ActivityPart {
public:
    ActiveNoticeContent() : ActivityPart("UIActiveContent_2") {}
    /// An entry of the back office's activity list.
    void setData(const engine::Value& entry);
};

}  // namespace game
