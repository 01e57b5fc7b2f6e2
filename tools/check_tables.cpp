// Says what is wrong with the designers' tables of a package folder: check_tables build/package

#include <algorithm>
#include <cstdio>

#include "engine/file/Files.h"
#include "tools/check/ContentCheck.h"

int main(int count, char** arguments) {
    if (count != 2) {
        std::puts("check_tables PACKAGE");
        return 2;
    }
    const auto mistakes = game::contentMistakes(engine::Files(arguments[1]));
    constexpr std::size_t AtOnce = 20;
    for (std::size_t at = 0; at < std::min(mistakes.size(), AtOnce); ++at)
        std::puts(mistakes[at].c_str());
    if (mistakes.size() > AtOnce) std::printf("... and %zu more\n", mistakes.size() - AtOnce);
    return mistakes.empty() ? 0 : 1;
}
