/*
 * Holds unsent texts in one map shared by all callers, keyed by the current role and a name.
 */
#include "src/ui/common/Drafts.h"

#include <cstdint>
#include <map>
#include <utility>

#include "engine/base/Services.h"
#include "src/state/role/DTRole.h"

namespace game {

namespace {

struct Drafts {
    /// By the role and what it writes about.
    std::map<std::pair<std::int64_t, std::string>, std::string> written;
};

std::string& draft(const std::string& about) {
    // Looking up a missing entry creates it empty, which is why draftOf needs no check.
    return engine::the<Drafts>().written[{engine::the<DTRole>().mPlayerID, about}];
}

}  // namespace

std::string draftOf(const std::string& about) {
    return draft(about);
}

void keepDraft(const std::string& about, const std::string& written) {
    draft(about) = written;
}

}  // namespace game
