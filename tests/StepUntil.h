#pragma once

#include <thread>

#include "engine/base/Services.h"
#include "engine/scene/Director.h"

/// Steps the game until something that other threads work at has happened.
template <class Condition>
void stepUntil(const Condition& hasHappened) {
    while (!hasHappened()) {
        engine::the<engine::Director>().step();
        std::this_thread::yield();
    }
}
