/*
 * Fetches while the caller waits and hands the answer to the Director, so that the callback runs
 * later and not inside the call that asked.
 */
#include "tests/journey/PromptHttp.h"

#include <httplib.h>

#include "engine/scene/Director.h"

namespace journey {

namespace {

void tellSoon(const engine::HttpClient::Done& done, const engine::HttpAnswer& answer) {
    // Both are copied, as the posted call outlives this function.
    if (done) engine::the<engine::Director>().post([done, answer] { done(answer); });
}

engine::HttpAnswer fetch(const std::string& address, bool isPost) {
    // The search starts behind the scheme, whose own slashes would split the address too early.
    // The address needs a path, or substr throws.
    const auto pathBegins = address.find('/', std::string("http://").size());
    httplib::Client office(address.substr(0, pathBegins));
    office.set_url_encode(false);
    const std::string path = address.substr(pathBegins);
    const httplib::Result result = isPost ? office.Post(path) : office.Get(path);
    // No connection gives a default answer instead of an error.
    return result ? engine::HttpAnswer{result->status, result->body} : engine::HttpAnswer();
}

}  // namespace

void PromptHttp::post(const std::string& address, Done done, double) {
    tellSoon(done, fetch(address, true));
}

void PromptHttp::get(const std::string& address, Done done, double) {
    tellSoon(done, fetch(address, false));
}

void PromptHttp::download(const std::string&, const std::string&, std::function<void(int)>,
                          Done done, double) {
    // Still calls back, or the asker would wait for ever.
    tellSoon(done, {});
}

}  // namespace journey
