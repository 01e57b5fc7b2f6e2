// Says what is wrong with the designers' tables of a package folder: check_tables build/package

#include <cstdio>

#include "engine/file/Files.h"
#include "src/tables/check/ContentCheck.h"

int main(int count, char** arguments) {
    if (count != 2) {
        std::puts("check_tables PACKAGE");
        return 2;
    }
    const auto mistakes = game::contentMistakes(engine::Files(arguments[1]));
    for (const std::string& mistake : mistakes) std::puts(mistake.c_str());
    if (mistakes.size() > 1) std::printf("\n%zu mistakes\n", mistakes.size());
    return mistakes.empty() ? 0 : 1;
}
