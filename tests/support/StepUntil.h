#pragma once

#include <chrono>
#include <source_location>
#include <stdexcept>
#include <string>

#include "engine/base/Background.h"
#include "engine/base/Services.h"
#include "engine/scene/Director.h"

/// Steps the game until something has happened. No step runs ahead of the other threads. Whoever
/// waits for two minutes waits in vain.
template <class Condition>
void stepUntil(const Condition& hasHappened,
               std::source_location asker = std::source_location::current()) {
    const auto patience = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    while (!hasHappened()) {
        engine::the<engine::Director>().step();
        engine::the<engine::Background>().finish();
        if (std::chrono::steady_clock::now() < patience) continue;
        throw std::runtime_error("what is awaited in " + std::string(asker.file_name()) +
                                 ", line " + std::to_string(asker.line()) + ", has not happened");
    }
}
