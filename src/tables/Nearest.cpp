#include "src/tables/Nearest.h"

#include <algorithm>
#include <numeric>

#include "src/tables/Form.h"

namespace game {
namespace {

/// How many letters have to be put in, taken out, changed or exchanged with the next one.
std::size_t slipsBetween(std::string_view a, std::string_view b) {
    std::vector<std::size_t> before, last(b.size() + 1), now(b.size() + 1);
    std::iota(last.begin(), last.end(), 0);
    for (std::size_t i = 1; i <= a.size(); ++i) {
        now[0] = i;
        for (std::size_t j = 1; j <= b.size(); ++j) {
            now[j] = std::min({last[j] + 1, now[j - 1] + 1, last[j - 1] + (a[i - 1] != b[j - 1])});
            const bool isExchanged = i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1];
            if (isExchanged) now[j] = std::min(now[j], before[j - 2] + 1);
        }
        before = std::exchange(last, now);
    }
    return last.back();
}

}  // namespace

std::vector<std::string> idsOf(const AnyTable& table) {
    const Field& key = table.form().fields().front();
    std::vector<std::string> ids;
    for (const auto& row : table.rows()) ids.push_back(key.value(row.get()).text());
    return ids;
}

std::string perhaps(std::string_view written, const std::vector<std::string>& known) {
    constexpr std::size_t LettersASlip = 3;
    std::string_view nearest;
    std::size_t fewest = written.size() / LettersASlip;
    for (const std::string& name : known) {
        const std::size_t slips = slipsBetween(written, name);
        // A sign is left out more often than one is put in.
        if (slips > fewest || (slips == fewest && name.size() <= nearest.size())) continue;
        fewest = slips;
        nearest = name;
    }
    return nearest.empty() ? "" : ", perhaps " + std::string(nearest);
}

}  // namespace game
