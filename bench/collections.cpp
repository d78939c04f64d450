// The client's collections beside the standard ones.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <map>
#include <numeric>
#include <random>
#include <string>
#include <vector>

#include "base/map.h"
#include "base/string.h"
#include "base/vector.h"

namespace {

// Times the client's map, vector and string against the standard ones on the same work. Each
// benchmark is a template over the container, so both sides run the same code. The map benchmarks
// take their keys from keys(), which makes them once per key type in a fixed shuffled order, so
// rivals meet the same sequence.
constexpr unsigned keyCount = 100000;

// A text key for 42 is "interface42", so comparing two of them has to get past nine equal
// characters first. Going through c_str() lets either string class be the key.
template<class Key> Key makeKey(unsigned number) {
    if constexpr (std::is_same_v<Key, unsigned>)
        return number;
    else
        return Key(("interface" + std::to_string(number)).c_str());
}

// Every key once, in no order.
template<class Key> const std::vector<Key>& keys() {
    static const std::vector<Key> keys = [] {
        std::vector<unsigned> numbers(keyCount);
        std::iota(numbers.begin(), numbers.end(), 0);
        // The numbers are shuffled before they become keys, and with a fixed seed, so unsigned and
        // text keys come in the same order.
        std::shuffle(numbers.begin(), numbers.end(), std::mt19937(1));
        std::vector<Key> made;
        for (unsigned number : numbers) made.push_back(makeKey<Key>(number));
        return made;
    }();
    return keys;
}

template<class Map, class Key> void fillMap(benchmark::State& state) {
    for (auto _ : state) {
        // Made and destroyed in each iteration, so the time includes freeing the entries.
        Map map;
        for (const Key& key : keys<Key>()) map[key] = 1;
        benchmark::DoNotOptimize(map);
    }
    state.SetItemsProcessed(state.iterations() * keyCount);
}

template<class Map, class Key> void findInMap(benchmark::State& state) {
    Map map;
    for (const Key& key : keys<Key>()) map[key] = 1;
    // A second order for the lookups, since the order of insertion could follow the entries'
    // places in memory. Every lookup finds its key.
    std::vector<Key> wanted = keys<Key>();
    std::shuffle(wanted.begin(), wanted.end(), std::mt19937(2));
    for (auto _ : state)
        for (const Key& key : wanted) benchmark::DoNotOptimize(map.find(key));
    state.SetItemsProcessed(state.iterations() * keyCount);
}

template<class Map> void walkMap(benchmark::State& state) {
    Map map;
    for (unsigned key : keys<unsigned>()) map[key] = 1;
    for (auto _ : state) {
        unsigned sum = 0;
        for (const auto& [key, value] : map) sum += value;
        benchmark::DoNotOptimize(sum);
    }
    state.SetItemsProcessed(state.iterations() * keyCount);
}

template<class Vector> void fillVector(benchmark::State& state) {
    for (auto _ : state) {
        Vector vector;
        // Nothing is reserved, so growing from empty is part of the time.
        for (unsigned i = 0; i < 1000; ++i) vector.push_back(i);
        benchmark::DoNotOptimize(vector.begin());
    }
    state.SetItemsProcessed(state.iterations() * 1000);
}

template<class String> void buildString(benchmark::State& state) {
    for (auto _ : state) {
        // Grows from empty to 20 * 5 = 100 characters, by text and by single character in turn.
        String text;
        for (unsigned i = 0; i < 20; ++i) {
            text += "word";
            text += ' ';
        }
        benchmark::DoNotOptimize(text.begin());
    }
}

BENCHMARK(fillMap<map<unsigned, unsigned>, unsigned>);
BENCHMARK(fillMap<std::map<unsigned, unsigned>, unsigned>);
BENCHMARK(findInMap<map<unsigned, unsigned>, unsigned>);
BENCHMARK(findInMap<std::map<unsigned, unsigned>, unsigned>);
BENCHMARK(fillMap<map<string, unsigned>, string>);
BENCHMARK(fillMap<std::map<std::string, unsigned>, std::string>);
BENCHMARK(findInMap<map<string, unsigned>, string>);
BENCHMARK(findInMap<std::map<std::string, unsigned>, std::string>);
BENCHMARK(walkMap<map<unsigned, unsigned>>);
BENCHMARK(walkMap<std::map<unsigned, unsigned>>);
BENCHMARK(fillVector<vector<unsigned>>);
BENCHMARK(fillVector<std::vector<unsigned>>);
BENCHMARK(buildString<string>);
BENCHMARK(buildString<std::string>);

} // namespace
