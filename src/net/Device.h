#pragma once

#include <string>

namespace game {

/// What the reports to the back office say about the device. These are the values of a machine
/// without an operator's native side; the bridge to one provides its own in their place.
class Device {
public:
    virtual ~Device() = default;
    virtual std::string getPhoneIMEI() const { return "UnKnow IMIE"; }
    virtual std::string getPhoneBrand() const { return "UnKnow IMIE"; }
    virtual std::string getPhoneModel() const { return "UnKnow IMIE"; }
    virtual std::string getPhoneSysVersion() const { return "UnKnow IMIE"; }
    /// The operator's channel.
    virtual std::string getPlatformId() const { return "0"; }
    /// iPhones and iPads report no login steps.
    virtual bool reportsLoginSteps() const { return true; }
};

}  // namespace game
