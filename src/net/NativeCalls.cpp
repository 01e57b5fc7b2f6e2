/*
 * Each report becomes a static call on one Java helper class, and goes out only on a phone whose
 * configured channel matches. Opening the login or the account centre skips that check. Server and
 * copy names are kept between calls, to go out later with the role or at the end of a copy.
 */
#include "src/net/NativeCalls.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/base/Services.h"
#include "engine/platform/NativeBridge.h"
#include "src/base/config.h"
#include "src/net/Device.h"

namespace game {

using engine::the;

namespace {

constexpr const char* Helper = "com/dvk/pellmark/util/NativeHelper";
// A JNI descriptor: one string in, nothing back. It has to match the Java method exactly.
constexpr const char* TakesText = "(Ljava/lang/String;)V";

}  // namespace

bool NativeCalls::isAndroid() const {
    return the<engine::NativeBridge>().isPresent();
}

std::string NativeCalls::getPlatformId() const {
    return the<Device>().getPlatformId();
}

void NativeCalls::showLogin() {
    the<engine::NativeBridge>().callStatic(Helper, "showLogin", {}, "()V");
}

void NativeCalls::showPlatformCenter() {
    the<engine::NativeBridge>().callStatic(Helper, "showPlatformCenter", {}, "()V");
}

void NativeCalls::setServerName(const std::string& name, std::int64_t id) {
    const std::string& channel = the<Config>().PLATFORM_ID;
    if (!isAndroid()) return;
    // Only channels that use the name later get it; elsewhere it stays empty.
    if (channel == PLATFORM_XIAOMI || channel == PLATFORM_UC) mServerName = name;
    if (channel == PLATFORM_UC) mServerId = std::to_string(id);
}

void NativeCalls::setServer(const std::string& roleName) {
    // The channel is checked before `tell` does it, because building the argument empties the
    // name, which `setRoleData` still needs on the other channel.
    if (mServerName.empty() || the<Config>().PLATFORM_ID != PLATFORM_XIAOMI) return;
    tell(PLATFORM_XIAOMI, "setServer", {std::exchange(mServerName, "") + roleName}, TakesText);
}

void NativeCalls::setLevel(int level) {
    tell(PLATFORM_XIAOMI, "setLevel", {level}, "(I)V");
}

void NativeCalls::setTaskBegin(const std::string& questName) {
    tell(PLATFORM_XIAOMI, "setTaskBegin", {questName}, TakesText);
}

void NativeCalls::setTaskComplete(const std::string& questName) {
    tell(PLATFORM_XIAOMI, "setTaskComplete", {questName}, TakesText);
}

// An amount of 3000000000 is told as 2147483647; only the upper end is cut.
void NativeCalls::setMoneyNum(std::int64_t amount, Currency currency) {
    // The operator's code counts in an int.
    const auto told = std::min<std::int64_t>(amount, std::numeric_limits<int>::max());
    tell(PLATFORM_XIAOMI, "setMoneyNum", {told, static_cast<int>(currency)}, "(II)V");
}

void NativeCalls::setCopyBegin(const std::string& copyName) {
    // The name must not be kept on other channels or machines: `endCopy` takes a kept name for a
    // copy that has begun.
    if (!isAndroid() || the<Config>().PLATFORM_ID != PLATFORM_XIAOMI) return;
    mCopyName = copyName;
    tell(PLATFORM_XIAOMI, "setCopyBegin", {copyName}, TakesText);
}

void NativeCalls::setCopyFail() {
    endCopy("setCopyFail");
}

void NativeCalls::setCopyComplete() {
    endCopy("setCopyComplete");
}

void NativeCalls::setRoleData(std::int64_t playerId, const std::string& roleName, int level) {
    constexpr const char* TakesFiveTexts =
        "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;"
        "Ljava/lang/String;)V";
    tell(PLATFORM_UC, "setRoleData", {playerId, roleName, level, mServerId, mServerName},
         TakesFiveTexts);
}

void NativeCalls::tell(const char* channel, const char* method,
                       const std::vector<engine::Value>& arguments, const char* signature) {
    if (!isAndroid() || the<Config>().PLATFORM_ID != channel) return;
    the<engine::NativeBridge>().callStatic(Helper, method, arguments, signature);
}

void NativeCalls::endCopy(const char* method) {
    // Since the name is taken out below, the end of a copy is told once: a second call, or one
    // without a beginning, stops here.
    if (mCopyName.empty()) return;
    tell(PLATFORM_XIAOMI, method, {std::exchange(mCopyName, "")}, TakesText);
}

}  // namespace game
