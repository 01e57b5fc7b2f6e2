/*
 * Keeps the running account of a journey, read from the game's live state at the moment of each
 * call. keepUp adds the time since its last call to the current chapter and refreshes level, power
 * and strength, so it has to be called often. beginChapter must come first, because chapter()
 * takes the last of the list. The other notes fill the lists from which tables and lastDeeds make
 * their text.
 */
#include "tests/journey/Diary.h"

#include <iomanip>
#include <iostream>

#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/bag/DTBag.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/world/scene/SceneMgr.h"
#include "tests/journey/Sight.h"

namespace journey {

namespace {

std::string nameOfEntry(const std::string& key) {
    for (const MainMenuRow& row : the<Tables>().TB_mainMenu) {
        if (row.buttonIcon == key) return row.operateDesc;
    }
    return key;
}

}  // namespace

void Diary::beginChapter(const std::string& name) {
    mChapters.push_back({.name = name});
}

void Diary::keepUp() {
    // The exchange stores the present minute and gives back the one before: at 12.5 after 12.0 the
    // chapter gains 0.5.
    const double minutes = minute() - std::exchange(mCounted, minute());
    chapter().minutes += minutes;
    // The whole span counts as fighting if a fight scene is on right now, so long gaps between
    // calls would blur this share.
    if (the<SceneMgr>().isFightType()) chapter().minutesInFights += minutes;
    chapter().level = role().mLevel;
    // Attributes are worked out only when the power has changed. A new chapter starts with power
    // 0, so its first look fills the strength of any hero whose power is not 0.
    if (std::exchange(chapter().power, role().mFight) != role().mFight) {
        const FinalAttributeMap own = getCurrentPlayerStaticAttribute();
        const auto whole = [&own](Attr key) { return static_cast<int>(own[key]); };
        chapter().strength = {whole(Attr::physicalAttack), whole(Attr::physicalAbsorb),
                              whole(Attr::maxHp)};
    }
    for (const std::string& key : the<OpenIconMgr>().getOpenList()) noteArrival(key);
}

void Diary::noteArrival(const std::string& key) {
    if (std::ranges::count(mUnlocks, key, &Unlock::key) > 0) return;
    mUnlocks.push_back({key, minute(), role().mLevel});
}

void Diary::noteUse(const std::string& key) {
    const auto unlock = std::ranges::find(mUnlocks, key, &Unlock::key);
    // A key that has not arrived is passed over, so noteArrival has to come before noteUse.
    if (unlock != mUnlocks.end() && !unlock->usedInMinute) unlock->usedInMinute = minute();
}

void Diary::note(const std::string& deed) {
    std::ostringstream line;
    line << std::fixed << std::setprecision(1) << "minute " << minute() << ", level "
         << role().mLevel << ", " << role().exp << " experience, " << role().money << " coins, "
         << role().energy << " stamina, power " << role().mFight << ", "
         << the<DTBag>().mBagGrid.size() << " cells: " << deed << '\n';
    mDeeds.push_back(line.str());
    if (std::getenv("DIARY") != nullptr) std::cout << line.str() << std::flush;
}

std::string Diary::tables() const {
    std::ostringstream page;
    page << std::fixed << std::setprecision(0)
         << "| chapter | minutes | in fights | fights | deaths | level | power "
            "| attack, defence, life |\n";
    for (const Chapter& one : mChapters) {
        page << "| " << one.name << " | " << one.minutes << " | " << one.minutesInFights << " | "
             << one.fights << " | " << one.deaths << " | " << one.level << " | " << one.power
             << " | " << one.strength[0] << ", " << one.strength[1] << ", " << one.strength[2]
             << " |\n";
    }
    page << "\n| entry | comes in minute | at level | of use in minute |\n";
    for (const Unlock& one : mUnlocks) {
        page << "| " << nameOfEntry(one.key) << " | " << one.minute << " | " << one.level << " | ";
        if (one.usedInMinute) {
            page << *one.usedInMinute << " |\n";
        } else {
            page << "never |\n";
        }
    }
    return page.str();
}

std::string Diary::lastDeeds() const {
    constexpr std::size_t Told = 12;
    std::string lines;
    // The sizes are unsigned, so min keeps the start from wrapping below zero: 5 deeds start at 0,
    // 30 deeds at 18.
    for (std::size_t at = mDeeds.size() - std::min(Told, mDeeds.size()); at < mDeeds.size(); ++at) {
        lines += mDeeds[at];
    }
    return lines;
}

}  // namespace journey
