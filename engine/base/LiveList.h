#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace engine {

/// What a member of a LiveList carries. Whoever ends it sets `ended`; `listed` belongs to the list.
struct LiveMember {
    bool ended = false;
    bool listed = false;
};

/// A list that game code may change while the engine walks it. Its members end by a mark and leave
/// the list after the walk, so nothing is freed while it runs. Members added during a walk wait for
/// the next one.
template <class T>
class LiveList {
public:
    /// A member that ended and comes back before it was swept keeps its place.
    void add(std::shared_ptr<T> member) {
        member->ended = false;
        if (member->listed) return;
        member->listed = true;
        // Lists that are seldom walked are tidied before they grow.
        if (mWalks == 0 && mMembers.size() == mMembers.capacity()) sweep();
        mMembers.push_back(std::move(member));
    }

    template <class Visit>
    void walk(const Visit& visit) {
        ++mWalks;
        bool ended = false;
        for (std::size_t i = 0, count = mMembers.size(); i < count; ++i) {
            T& member = *mMembers[i];
            if (!member.ended) visit(member);
            ended = ended || member.ended;
        }
        if (--mWalks == 0 && ended) sweep();
    }

    /// Only between walks. Equal members keep their order.
    template <class Less>
    void sort(const Less& less) {
        const auto byMember = [&less](const auto& a, const auto& b) { return less(*a, *b); };
        if (std::is_sorted(mMembers.begin(), mMembers.end(), byMember)) return;
        std::stable_sort(mMembers.begin(), mMembers.end(), byMember);
    }

    const std::vector<std::shared_ptr<T>>& all() const { return mMembers; }

private:
    void sweep() {
        // Freed after the list is whole again: what a member held may add others in its destructor.
        std::vector<std::shared_ptr<T>> gone;
        std::erase_if(mMembers, [&gone](std::shared_ptr<T>& member) {
            if (!member->ended) return false;
            member->listed = false;
            gone.push_back(std::move(member));
            return true;
        });
    }

    std::vector<std::shared_ptr<T>> mMembers;
    int mWalks = 0;
};

}  // namespace engine
