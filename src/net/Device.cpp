/*
 * Answers questions about the device by calling static Java methods through the native bridge, or
 * with texts fixed at build time where there is no bridge.
 */
#include "src/net/Device.h"

#include "engine/base/Services.h"
#include "engine/platform/NativeBridge.h"

#ifdef __APPLE__
#include <TargetConditionals.h>
#endif

namespace game {

namespace {

#if defined(__APPLE__) && TARGET_OS_IPHONE
constexpr bool IsApplePhone = true;
constexpr const char* Unasked = "";
#elif defined(_WIN32)
constexpr bool IsApplePhone = false;
constexpr const char* Unasked = "windows";
#else
constexpr bool IsApplePhone = false;
// Stands in for brand, model and system version too, not only for the IMEI.
constexpr const char* Unasked = "UnKnow IMIE";
#endif

// `otherwise` serves only when no bridge is present; it does not replace an empty answer. Nothing
// is kept, so each question is a new call.
std::string ask(const char* method, const char* otherwise) {
    auto& bridge = engine::the<engine::NativeBridge>();
    if (!bridge.isPresent()) return otherwise;
    return bridge
        .callStatic("com/dvk/pellmark/interfaces/NativeHelperBase", method, {},
                    "()Ljava/lang/String;")
        .value.text();
}

}  // namespace

// The native side spells it so.
std::string Device::getPhoneIMEI() const {
    return ask("getPhoneIMIE", Unasked);
}
std::string Device::getPhoneBrand() const {
    return ask("getPhoneBrand", Unasked);
}
std::string Device::getPhoneModel() const {
    return ask("getPhoneModel", Unasked);
}
std::string Device::getPhoneSysVersion() const {
    return ask("getPhoneSysVersion", Unasked);
}
std::string Device::getPlatformId() const {
    // The same "0" that `Config` ships as its PLATFORM_ID.
    return ask("getPlatformId", "0");
}
bool Device::reportsLoginSteps() const {
    return !IsApplePhone;
}

}  // namespace game
