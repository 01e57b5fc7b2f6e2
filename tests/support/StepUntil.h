#pragma once

#include "engine/base/Background.h"
#include "engine/base/Services.h"
#include "engine/scene/Director.h"

/// Steps the game until something has happened. No step runs ahead of the other threads.
template <class Condition>
void stepUntil(const Condition& hasHappened) {
    while (!hasHappened()) {
        engine::the<engine::Director>().step();
        engine::the<engine::Background>().finish();
    }
}
