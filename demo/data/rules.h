#pragma once

#include "demo/router.h"

// What lists of rules have in common, in the firewall, the bridge and elsewhere: counters that grow and can
// be cleared, and lists of the names that the rules use.
namespace sample {

// Knows for how many seconds each object has been at work since its counters were cleared.
class Meter {
public:
    void startAtBoot(unsigned id) { readings[id] = {}; } // other objects count from their first read
    unsigned read(unsigned id, bool isWorking, unsigned uptime);
    void clear(unsigned id) { readings.erase(id); }

private:
    struct Reading {
        unsigned seconds = 0, uptime = 0;
    };
    map<unsigned, Reading> readings;
};

struct Counters {
    // Writes into an object how many packets or requests it has met.
    using Write = std::function<void(nv::message& object, unsigned long long count)>;

    Write write;
    unsigned clearOne = 2, clearAll = 1; // commands
};
Counters::Write bytesAndPackets(BigNumber bytes, BigNumber packets);
inline unsigned paceOf(unsigned id) { return 1 + id * 7 % 23; } // packets or requests a second

// As DemoRouter::add, for a list whose objects count while they are enabled, each at a pace of its own.
Section& addCounting(DemoRouter& router, SectionPlan plan, const Counters& counters,
                     std::initializer_list<Fields> samples);

// addNamesInUse adds a list of names at `path`: the built-in names, and every name that an object of a source
// has in one of the source's fields. The list follows changes of the sources, whose sections must exist
// already.
struct NameSource {
    Path path;
    vector<Text> fields;
};
void addNamesInUse(DemoRouter& router, const Path& path, const vector<string>& builtIn,
                   const vector<NameSource>& sources);

} // namespace sample
