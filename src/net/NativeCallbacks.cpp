/*
 * What the operator's side reports becomes a change of screen or the end of the game. A login
 * result is split, kept in the config and then handed to the login screen, so the config has it
 * even when no screen is given back.
 */
#include "src/net/NativeCallbacks.h"

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/scene/Director.h"
#include "src/base/Screens.h"
#include "src/base/StringHelpers.h"
#include "src/base/config.h"

namespace game {

using engine::the;

namespace {

constexpr const char* LoginScreen = "UILoginEnter";
constexpr const char* PARAM_SEP = ",";

}  // namespace

void NativeCallbacks::closeToGame() {
    the<engine::Director>().end();
}

void NativeCallbacks::platformLoginBack(const std::string& result) {
    Texts fields = Split(result, PARAM_SEP);
    // Missing fields become empty and extra ones are dropped, so the four reads below stay in
    // range: "7,u,t" leaves the name empty.
    fields.resize(4);
    auto& config = the<Config>();
    config.PLATFORM_ID = fields[0];
    config.PLATFORM_UID = fields[1];
    config.PLATFORM_TOKEN = fields[2];
    config.PLATFORM_NAME = fields[3];
    if (auto* const screen = openScreen<OperatorLogin>(LoginScreen)) {
        screen->updateAccountInfo(config.PLATFORM_ID, config.PLATFORM_TOKEN, config.PLATFORM_UID,
                                  config.PLATFORM_NAME);
    }
    // The rest of the result would let others log in.
    engine::log::debug("外部传入的渠道信息:" + config.PLATFORM_ID);
}

void NativeCallbacks::logout() {
    the<Screens>().openLoginAgain(false);
}

}  // namespace game
