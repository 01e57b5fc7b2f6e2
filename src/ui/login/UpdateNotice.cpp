/*
 * Posts a request for the notice and opens its window if the player is still at the login or the
 * server list when the answer comes. mAsking ends further requests, while mHasOpened drops answers
 * to those already sent.
 */
#include "src/ui/login/UpdateNotice.h"

#include "engine/base/Errors.h"
#include "engine/data/Json.h"
#include "engine/net/HttpClient.h"
#include "src/base/config.h"
#include "src/ui/login/UILoginEnter.h"
#include "src/ui/login/UIServerList.h"
#include "src/ui/login/UIUpdateNotice.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

void UpdateNotice::isOpenUpdateNotice() {
    const std::string address = the<Config>().noticeUrl();
    if (!mAsking || address.empty()) return;
    // A failed request arrives as an empty body, which onAnswer() takes as no answer.
    the<HttpClient>().post(address + "?type=1", whileAlive(this, [this](const HttpAnswer& answer) {
                               onAnswer(answer.isGood() ? answer.body : "");
                           }));
}

void UpdateNotice::onAnswer(const std::string& body) {
    if (mHasOpened) return;
    // Whoever has gone on by now is not held up; the next login screen asks again.
    const auto* const login = the<UIMgr>().get<UILoginEnter>();
    const UIBase* top = the<UIMgr>().getTopUI();
    if (login == nullptr || login->isLoggingIn() ||
        (top != login && dynamic_cast<const UIServerList*>(top) == nullptr)) {
        return;
    }
    // Comes after the look at the screens, so a failure that arrives late doesn't stop the asking.
    if (body.empty()) {
        mAsking = false;
        return;
    }
    const auto answer = readJson(body);
    check(answer.has_value(), "UIUpdateNotice: the answer is no JSON");
    // mAsking stays true here, so the next call asks again.
    if ((*answer)["ok"].text() == "false") return;
    const std::string notice = (*answer)["result"].text();
    mAsking = false;
    if (notice.empty()) return;
    the<UIMgr>().open<UIUpdateNotice>(notice);
    mHasOpened = true;
}

}  // namespace game
