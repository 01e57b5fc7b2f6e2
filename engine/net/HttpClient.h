#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

struct HttpAnswer {
    /// 0 when there was no answer at all.
    int status = 0;
    std::string body;
    bool isGood() const { return status >= 200 && status < 300; }
};

/// Requests that run in the background; each answer arrives on the game thread. Wrap the callback
/// in `whileAlive` when it belongs to a screen.
class HttpClient {
public:
    using Done = std::function<void(const HttpAnswer&)>;

    virtual ~HttpClient() = default;
    /// A POST with an empty body; what is asked stands in the address. https certificates are
    /// checked.
    virtual void post(const std::string& address, Done done, double timeoutSeconds = 10) = 0;
    /// Has `connectSeconds` to reach the server. From then on it may take long, as long as it does
    /// not stall.
    virtual void get(const std::string& address, Done done, double connectSeconds = 10) = 0;
    /// The same into a file; `progress` hears the percentage on the game thread.
    virtual void download(const std::string& address, const std::string& file,
                          std::function<void(int)> progress, Done done,
                          double connectSeconds = 10) = 0;
};

/// Letters, digits, "." and "-" stay, a blank becomes "+", every other byte "%" and two upper-case
/// hexadecimal digits.
std::string encodeQuery(std::string_view value);

}  // namespace engine
