#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Services.h"
#include "engine/net/HttpClient.h"

/// A back office that keeps what was asked until the test answers.
class HeldHttp : public engine::HttpClient {
public:
    static HeldHttp& provide() {
        return static_cast<HeldHttp&>(
            engine::Services::provide<engine::HttpClient>(std::make_unique<HeldHttp>()));
    }

    void post(const std::string& address, Done done, double) override { hold(address, done); }
    void get(const std::string& address, Done done, double) override { hold(address, done); }
    /// One that is answered well has told of its progress before.
    void download(const std::string& address, const std::string& file,
                  std::function<void(int)> progressed, Done done, double) override {
        lastFile = file;
        hold(address, [progressed, done](const engine::HttpAnswer& answer) {
            if (answer.isGood() && progressed) {
                for (const int percent : {50, 100}) progressed(percent);
            }
            done(answer);
        });
    }

    /// How many of the addresses hold these words.
    std::ptrdiff_t asked(const std::string& words) const {
        return std::ranges::count_if(
            addresses, [&](const std::string& one) { return one.find(words) != one.npos; });
    }

    /// Answers the first open request with these words in its address; false when there is none.
    bool answer(const std::string& words, const engine::HttpAnswer& with) {
        for (std::size_t i = 0; i < addresses.size(); ++i) {
            if (!answers[i] || addresses[i].find(words) == std::string::npos) continue;
            std::exchange(answers[i], nullptr)(with);
            return true;
        }
        return false;
    }

    std::vector<std::string> addresses;
    std::vector<Done> answers;
    /// Where the last download is expected.
    std::string lastFile;

private:
    void hold(const std::string& address, const Done& done) {
        addresses.push_back(address);
        answers.push_back(done);
    }
};
