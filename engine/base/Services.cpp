/*
 * Keeps the list of process-wide objects in the order they were provided, each with its slot and
 * the function that ends it. Ending takes an entry off the list first and then destroys the
 * object.
 */
#include "engine/base/Services.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/Errors.h"

namespace engine {
namespace {

struct Entry {
    void** slot;
    void (*end)(void*);
};

std::vector<Entry>& entries() {
    static std::vector<Entry> all;
    return all;
}

// The slot still names the object while its destructor runs: what it ends may still ask for it.
void finish(const Entry& entry) {
    void* object = *entry.slot;
    entry.end(object);
    // The destructor may have provided a successor in this slot, which has to stay.
    if (*entry.slot == object) *entry.slot = nullptr;
}

}  // namespace

void Services::adopt(void*& slot, void* object, void (*end)(void*)) {
    // The old object ends first, because finish reads it from the slot.
    drop(slot);
    slot = object;
    entries().push_back({&slot, end});
}

void Services::drop(void*& slot) {
    auto& all = entries();
    const auto found =
        std::find_if(all.begin(), all.end(), [&slot](const Entry& e) { return e.slot == &slot; });
    if (found == all.end()) return;
    const Entry entry = *found;
    all.erase(found);
    finish(entry);
}

void Services::clear() {
    auto& all = entries();
    while (!all.empty()) {
        const Entry entry = all.back();
        all.pop_back();
        finish(entry);
    }
}

void Services::missing(const char* type) {
    throw Error(std::string("no such service was provided: ") + demangled(type));
}

}  // namespace engine
