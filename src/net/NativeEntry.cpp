#include "src/net/NativeEntry.h"

#include <mutex>
#include <utility>

#include "engine/base/Services.h"
#include "engine/scene/Director.h"

namespace game {

namespace {

/// Outside the services, since it is asked while they are not there.
struct Gate {
    std::mutex guard;
    engine::Director* open = nullptr;
};

Gate& gate() {
    static Gate only;
    return only;
}

}  // namespace

// The director is made first, so it ends last.
NativeEntry::NativeEntry() {
    engine::Director& director = engine::the<engine::Director>();
    const std::lock_guard lock(gate().guard);
    gate().open = &director;
}

NativeEntry::~NativeEntry() {
    const std::lock_guard lock(gate().guard);
    gate().open = nullptr;
}

void NativeEntry::tell(std::function<void()> news) {
    const std::lock_guard lock(gate().guard);
    if (gate().open != nullptr) gate().open->post(std::move(news));
}

}  // namespace game
