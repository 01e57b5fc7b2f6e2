#pragma once

#include <string>

namespace game {

/// What the reports to the back office say about the device. Phones are asked through the native
/// bridge; other machines have fixed texts.
class Device {
public:
    virtual ~Device() = default;
    virtual std::string getPhoneIMEI() const;
    virtual std::string getPhoneBrand() const;
    virtual std::string getPhoneModel() const;
    virtual std::string getPhoneSysVersion() const;
    /// The operator's channel.
    virtual std::string getPlatformId() const;
    /// iPhones and iPads report no login steps.
    virtual bool reportsLoginSteps() const;
};

}  // namespace game
