// How fast tables are: ours beside Qt's table view over its sorting and filtering proxy, on the same rows.
// Both paint into memory. The times are the processor's, and each is the median of several rounds.

#include <algorithm>
#include <array>
#include <cstdio>
#include <ctime>
#include <functional>
#include <random>

#include "bench/tables/contender.h"

namespace {

constexpr unsigned rowCount = 100000;

struct Work {
    const char* name;
    int rounds;
    std::function<void(Contender&, int round)> prepare, run;
};

std::vector<Contender::Change> makeChanges(int round) {
    std::mt19937 random(round);
    std::vector<Contender::Change> changes(1000);
    for (auto& change : changes) change = {unsigned(random() % rowCount), unsigned(random())};
    return changes;
}

// Before each timed sort the rows are sorted by an unrelated column, so that they start in random order.
const Work works[] = {
    {"sort by a text column", 7, [](Contender& table, int) { table.sortBy(bytesField); },
     [](Contender& table, int) { table.sortBy(nameField); }},
    {"sort by an address column", 7, [](Contender& table, int) { table.sortBy(bytesField); },
     [](Contender& table, int) { table.sortBy(addressField); }},
    {"filter by a part of a text", 5, [](Contender& table, int) { table.filterNames(""); },
     [](Contender& table, int) { table.filterNames("office"); }},
    {"1,000 changes of the sort key", 7,
     [](Contender& table, int round) {
         if (round > 0) return;
         table.filterNames("");
         table.sortBy(bytesField);
     },
     [](Contender& table, int round) { table.change(makeChanges(round)); }},
    {"paint a page after scrolling", 201, [](Contender&, int) {},
     [](Contender& table, int) { table.scrollPage(); }},
};

// The two tables take turns, so that other work on the machine hinders both alike.
std::array<double, 2> measure(const Work& work, const std::array<Contender*, 2>& tables) {
    std::vector<double> times[2];
    for (int round = 0; round < work.rounds; ++round)
        for (int i : {0, 1}) {
            work.prepare(*tables[i], round);
            const double start = getCpuMilliseconds();
            work.run(*tables[i], round);
            times[i].push_back(getCpuMilliseconds() - start);
        }
    for (auto& each : times) std::ranges::sort(each);
    return {times[0][work.rounds / 2], times[1][work.rounds / 2]};
}

} // namespace

double getCpuMilliseconds() { return 1000.0 * std::clock() / CLOCKS_PER_SEC; }

std::vector<Sample> makeSamples(unsigned count) {
    const std::string places[] = {"office", "branch",  "customer", "guest",
                                  "server", "printer", "camera",   "phone"};
    std::mt19937 random(1);
    std::vector<Sample> samples(count);
    for (Sample& sample : samples) {
        sample.name = places[random() % std::size(places)] + "-" + std::to_string(100000 + random() % 900000);
        sample.list = places[random() % std::size(places)];
        sample.interface = std::string("ether") + std::to_string(1 + random() % 24);
        sample.address = random();
        for (unsigned& number : sample.numbers) number = random();
    }
    return samples;
}

int main() {
    if (!measureWholeRoad()) return 1;

    const std::vector<Sample> samples = makeSamples(rowCount);
    const auto ours = createOurTable(samples), theirs = createQtTable(samples);
    std::printf("\n%u rows%29s%12s%10s\n", rowCount, "ours", "Qt", "share");
    for (const Work& work : works) {
        const auto [our, their] = measure(work, {ours.get(), theirs.get()});
        std::printf("%-30s%7.2f ms%9.2f ms%10.2f\n", work.name, our, their, our / their);
        if (ours->countRows() == theirs->countRows() && ours->getFirstSample() == theirs->getFirstSample())
            continue;
        std::puts("The two tables differ.");
        return 1;
    }
}
