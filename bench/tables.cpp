// How long the tables take to load when there is ten times as much in them, and how long one
// look-up takes.

#include "src/tables/Tables.h"

#include <benchmark/benchmark.h>

#include <sstream>

#include "engine/file/Files.h"
#include "tests/support/TempFolder.h"

namespace {

/// `text` ten times over; each copy has a digit in front of its ids, as if so much had been
/// written.
std::string tenfold(const std::string& text) {
    std::string all = text;
    for (char copy = '1'; copy <= '9'; ++copy) {
        std::istringstream lines(text);
        for (std::string line; std::getline(lines, line);) {
            const bool isHeading = line.find(" | ") != std::string::npos &&
                                   std::isalpha(static_cast<unsigned char>(line.front()));
            const bool isRow =
                !line.empty() && line.front() != ' ' && line.front() != '#' && !isHeading;
            all += '\n';
            if (isRow) all += copy;
            all += line;
        }
    }
    return all;
}

void LoadTenfold(benchmark::State& state) {
    const TempFolder folder;
    const engine::Files package(PACKAGE_FOLDER);
    for (const auto& table : std::filesystem::directory_iterator(PACKAGE_FOLDER "/data")) {
        const std::string path = "data/" + table.path().filename().string();
        folder.write(path, tenfold(package.read(path)));
    }
    const engine::Files files(folder);
    for (auto _ : state) {
        const game::Tables tables(files);
        benchmark::DoNotOptimize(tables.TB_monster.size());
    }
}
BENCHMARK(LoadTenfold)->Unit(benchmark::kMillisecond);

void FindByNumber(benchmark::State& state) {
    const game::Tables tables(engine::Files(PACKAGE_FOLDER));
    int id = 24010001;
    for (auto _ : state) {
        benchmark::DoNotOptimize(tables.TB_role_state_relation.find(id));
        id = id == 24010361 ? 24010001 : id + 1;
    }
}
BENCHMARK(FindByNumber);

void FindByText(benchmark::State& state) {
    const game::Tables tables(engine::Files(PACKAGE_FOLDER));
    for (auto _ : state) benchmark::DoNotOptimize(tables.ActionBoxData.find("20000001"));
}
BENCHMARK(FindByText);

}  // namespace

BENCHMARK_MAIN();
