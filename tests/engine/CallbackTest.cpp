/*
 * Checks that callbacks bound to methods of an Owner can be called, compared and outlived by the
 * list that holds them.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Callback.h"

namespace engine {
namespace {

class Watchman : public Owner {
public:
    explicit Watchman(std::string& heard) : mHeard(heard) {}
    void onHour(int hour) { mHeard += std::to_string(hour); }
    void ring() { mHeard += 'r'; }
    void shout() { mHeard += 's'; }

private:
    std::string& mHeard;
};

// Methods with and without a parameter share one list of Callback<int>; those without one are
// called and the hour is dropped.
TEST(CallbackTest, AnOperationWithoutParametersIsToldAndTakenOutLikeOthers) {
    std::string heard;
    Watchman old(heard);
    auto young = std::make_unique<Watchman>(heard);
    std::vector<Callback<int>> atFullHours;
    for (Watchman* one : {&old, young.get()}) {
        atFullHours.push_back(callback<&Watchman::onHour>(one));
        atFullHours.push_back(callback<&Watchman::ring>(one));
        atFullHours.push_back(callback<&Watchman::shout>(one));
    }
    const auto strike = [&](int hour) {
        heard.clear();
        for (const auto& told : atFullHours) told(hour);
        return heard;
    };
    EXPECT_EQ(strike(3), "3rs3rs");
    // A callback made anew equals the stored one if object and method are the same, so just the
    // old watchman's "r" goes.
    std::erase(atFullHours, callback<&Watchman::ring>(&old));
    EXPECT_EQ(strike(4), "4s4rs");
    // The list still holds three callbacks to the young watchman. Calling them now does nothing.
    young.reset();
    EXPECT_EQ(strike(5), "5s");
}

}  // namespace
}  // namespace engine
