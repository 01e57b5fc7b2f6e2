#pragma once

#include <string>
#include <vector>

#include "tests/journey/Hands.h"

namespace journey {

/// What the journey has cost: chapter by chapter, and until each entry of the menu. With DIARY=1 in
/// the environment it also tells every deed as it is done.
class Diary {
public:
    struct Chapter {
        std::string name;
        double minutes = 0;
        double minutesInFights = 0;
        /// At its end.
        int level = 0;
        std::int64_t power = 0;
        /// His attack, defence and life.
        std::array<int, 3> strength{};
        int fights = 0;
        int deaths = 0;
    };
    struct Unlock {
        std::string key;
        double minute = 0;
        int level = 0;
        /// When it first did something for him.
        std::optional<double> usedInMinute{};
    };

    explicit Diary(const Hands& hands) : mHands(hands) {}

    void beginChapter(const std::string& name);
    Chapter& chapter() { return mChapters.back(); }
    /// Counts the time since the last look, and notes new entries of the menu.
    void keepUp();
    /// Only the first time counts.
    void noteArrival(const std::string& key);
    void noteUse(const std::string& key);
    void note(const std::string& deed);

    const std::vector<Chapter>& chapters() const { return mChapters; }
    const std::vector<Unlock>& unlocks() const { return mUnlocks; }
    /// As in docs/world.md.
    std::string tables() const;
    /// For whoever has to find out why he got stuck.
    std::string lastDeeds() const;

private:
    double minute() const { return mHands.seconds() / 60; }

    const Hands& mHands;
    double mCounted = 0;
    std::vector<Chapter> mChapters;
    std::vector<Unlock> mUnlocks;
    std::vector<std::string> mDeeds;
};

}  // namespace journey
