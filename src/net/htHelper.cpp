/*
 * Builds addresses with encoded query parameters and posts them without waiting for the answer.
 * Login steps are the one report with a memory: the step is posted, held in mStep, and written to
 * the storage when the answer is "ok", so that the next call can tell what is already
 * acknowledged. Error and update reports keep no state and are not repeated here.
 */
#include "src/net/htHelper.h"

#include <charconv>

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/file/Storage.h"
#include "engine/net/HttpClient.h"
#include "src/base/config.h"
#include "src/net/Device.h"

using engine::encodeQuery;
using engine::the;

namespace game {
namespace {

constexpr char StepKey[] = "loginStep";

// Begins without a separator, so the caller puts "?" or "&" in front. The values are encoded
// because an "&" or "=" in a model name would otherwise split the query.
std::string deviceQuery() {
    const Device& device = the<Device>();
    return "uuid=" + encodeQuery(device.getPhoneIMEI()) +
           "&manufacture=" + encodeQuery(device.getPhoneBrand()) +
           "&model=" + encodeQuery(device.getPhoneModel()) +
           "&os=" + encodeQuery(device.getPhoneSysVersion());
}

}  // namespace

void htHelper::sendLoginStepLog(int step) {
    const auto stored = static_cast<int>(the<engine::Storage>().whole(StepKey, PRESERVE_OPEN));
    mStep = stored;
    const std::string base = the<Config>().HTURL();
    // An equal step passes: with 3 stored, step 2 is dropped while 3 and 4 are posted. Once 4 is
    // acknowledged, 3 is dropped too.
    if (stored >= ROLEACTION_SUCCESSSCENE || step < stored || base.empty()) return;
    if (!the<Device>().reportsLoginSteps()) return;
    the<engine::HttpClient>().post(
        base + "liuCunData!loginStepLog.do?" + deviceQuery() + "&step=" + std::to_string(step) +
            "&channelId=" + encodeQuery(the<Config>().PLATFORM_ID),
        whileAlive(this, [this](const engine::HttpAnswer& answer) { onStepAnswer(answer); }));
    mStep = step;
}

void htHelper::onStepAnswer(const engine::HttpAnswer& answer) {
    if (answer.body != "ok") return;
    the<engine::Storage>().set(StepKey, mStep);
    the<engine::Storage>().flush();
}

void htHelper::sendErrorLog(std::string_view error) {
    const std::string base = the<Config>().HTURL();
    if (base.empty()) return;
    the<engine::HttpClient>().post(
        base + "liuCunData!gameErrorLog.do?type=1&" + deviceQuery() +
            "&error=" + encodeQuery(error),
        [](const engine::HttpAnswer& answer) {
            engine::log::debug("sendErrorLog: " + std::to_string(answer.status));
        });
}

void htHelper::sendUpdateLog(std::string_view version, int step) {
    const std::string address = the<Config>().updateLogUrl();
    if (address.empty()) return;
    the<engine::HttpClient>().post(address + "?version=" + encodeQuery(version) +
                                       "&channel=" + encodeQuery(the<Config>().PLATFORM_ID) +
                                       "&step=" + std::to_string(step),
                                   [](const engine::HttpAnswer&) {});
}

std::string decodeURI(std::string_view text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        const char* digits = text.data() + i + 1;
        // Both digits must exist and be hexadecimal, otherwise the percent sign is copied and the
        // next character is looked at by itself. So "a%20b" becomes "a b", "%2" and "%zz" stay,
        // and "%%41" becomes "%A".
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            decoded += static_cast<char>(byte);
            i += 2;
        } else {
            decoded += text[i];
        }
    }
    return decoded;
}

}  // namespace game
