#pragma once

#include "engine/net/HttpClient.h"

namespace journey {

/// Asks the back office at once and tells the answer with the next step, however busy the machine
/// is. It fetches no files.
class PromptHttp : public engine::HttpClient {
public:
    void post(const std::string& address, Done done, double timeoutSeconds) override;
    void get(const std::string& address, Done done, double connectSeconds) override;
    void download(const std::string& address, const std::string& file,
                  std::function<void(int)> progress, Done done, double connectSeconds) override;
};

}  // namespace journey
