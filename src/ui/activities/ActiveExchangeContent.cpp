#include "src/ui/activities/ActiveExchangeContent.h"

#include "engine/input/Touches.h"
#include "engine/net/HttpClient.h"
#include "src/base/config.h"
#include "src/state/role/DTRole.h"
#include "src/ui/activities/ActivityList.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/LoginFlags.h"

namespace game {

using namespace engine;

namespace {

constexpr const char* CodePrompt = "请输入兑换码";

/// Also to who has closed the form since: the code is spent, and once more it would be refused.
bool tellResult(const HttpAnswer& answer) {
    constexpr double Seconds = 2;
    const auto reply = ExchangeCodeReply::of(answer);
    the<Tips>().showRoleTips({{reply.content, reply.isExchanged ? colors::Green : colors::Red}},
                             Seconds);
    return reply.isExchanged;
}

}  // namespace

ActiveExchangeContent::ActiveExchangeContent()
    : ActivityPart("UIActiveContent_3"),
      mKey(part<Text>("lab_key")),
      mBox(part<EditBox>("editCode")) {
    mBox.setEditListener([this](EditBox& box, EditEvent event) { onEdited(box, event); });
    addCallBackToGUIButton(&part("btn_exchange"), callback<&ActiveExchangeContent::sendCode>(this));
}

void ActiveExchangeContent::onEdited(EditBox& box, EditEvent event) {
    if (event == EditEvent::Began) {
        if (box.text().empty()) box.setText(mKey.text() == CodePrompt ? "" : mKey.text());
        mKey.setVisible(false);
    } else if (event == EditEvent::Return) {
        mKey.setText(box.text().empty() ? CodePrompt : box.text());
        mKey.setVisible(true);
        box.setText("");
    }
}

void ActiveExchangeContent::sendCode() {
    const Config& config = the<Config>();
    if (config.EXCHANGE_CODE().empty()) {
        tellResult({});
        return;
    }
    // The prompt may soon stand in its place.
    the<Touches>().missSecondTap();
    // The same code once more would be refused, and the player would believe that.
    const std::string code = mKey.text();
    if (std::exchange(mSentCode, code) == code) return;
    const std::function<void(bool)> answered = whileAlive(this, [this, code](bool isExchanged) {
        // The next one may stand there by now.
        if (mSentCode == code) mSentCode.clear();
        if (isExchanged && mKey.text() == code) mKey.setText(CodePrompt);
    });
    const DTRole& role = the<DTRole>();
    the<HttpClient>().post(
        config.EXCHANGE_CODE() +
            "serverId=" + encodeQuery(std::to_string(the<LoginFlags>().serverID)) +
            "&channelId=" + encodeQuery(config.PLATFORM_ID.empty() ? "0" : config.PLATFORM_ID) +
            "&playerId=" + encodeQuery(std::to_string(role.mPlayerID)) +
            "&name=" + encodeQuery(role.name) + "&code=" + encodeQuery(code),
        [answered](const HttpAnswer& answer) { answered(tellResult(answer)); });
}

}  // namespace game
