/*
 * Stands in for the phone's native side and writes down each static call, so a test can check them
 * all as one text.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Services.h"
#include "engine/platform/NativeBridge.h"

/// A phone that notes what its operator's code is told, a line for each call.
struct HeardPhone : engine::NativeBridge {
    static HeardPhone& provide() {
        return static_cast<HeardPhone&>(
            engine::Services::provide<engine::NativeBridge>(std::make_unique<HeardPhone>()));
    }
    bool isPresent() const override { return true; }
    Answer callStatic(const std::string&, const std::string& method,
                      const std::vector<engine::Value>& arguments, const std::string&) override {
        // Method "pay" with 1 and "a" adds the line "pay 1 a"; the two unnamed strings are not
        // noted.
        told += method;
        for (const engine::Value& argument : arguments) told += " " + argument.text();
        told += "\n";
        return {true, {}};
    }
    std::string told;
};
