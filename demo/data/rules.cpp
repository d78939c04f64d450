/*
 * Turns the time that an object has been enabled into growing counters, and keeps lists of names
 * in step with the objects that use them. `addCounting` wraps a section's plan: its update reads a
 * shared `Meter` and multiplies the seconds by the object's pace, and its two commands clear the
 * same meter. `addNamesInUse` gathers the names from its sources and adjusts the list to them,
 * once at the start and again after each change of a source.
 */
#include "demo/data/rules.h"

#include "base/contains.h"

#include <memory>

namespace sample {

// Counters

unsigned Meter::read(unsigned id, bool isWorking, unsigned uptime) {
    const auto found = readings.find(id);
    // Has to return before anything is written, since an uptime of 0 would look like a restart
    // below and wipe the reading.
    if (uptime == 0) return found == readings.end() ? 0 : found->value.seconds; // 0: the caller gave no time
    // An object first seen at uptime 100 starts there with 0 seconds; read again at 130, it has
    // 30.
    if (found == readings.end()) readings[id] = {0, uptime};
    Reading& reading = readings[id];
    if (uptime < reading.uptime) reading = {}; // the router was restarted
    if (isWorking) reading.seconds += uptime - reading.uptime;
    // Moves on for disabled objects too, so that their idle time isn't added once they are enabled
    // again.
    reading.uptime = uptime;
    return reading.seconds;
}

Counters::Write bytesAndPackets(BigNumber bytes, BigNumber packets) {
    return [=](nv::message& object, unsigned long long count) {
        packets.set(object, count);
        bytes.set(object, count * 412);
    };
}

Section& addCounting(DemoRouter& router, SectionPlan plan, const Counters& counters,
                     std::initializer_list<Fields> samples) {
    const auto meter = std::make_shared<Meter>();
    const auto clear = [meter](DemoRouter& router, Section& section, const vector<unsigned>& ids) {
        for (unsigned id : ids) {
            meter->clear(id);
            router.set(section, id, {});
        }
        return Answer{};
    };
    plan.commands.push_back(
        {counters.clearOne, [clear](DemoRouter& router, Section& section, const Request& request) {
             return clear(router, section, {request.id()});
         }});
    plan.commands.push_back(
        {counters.clearAll, [clear](DemoRouter& router, Section& section, const Request&) {
             return clear(router, section, section.ids());
         }});
    // The capture takes the plan's former update before the assignment replaces it. It runs last
    // and so finds the counters already written.
    plan.update = [meter, write = counters.write, own = plan.update](unsigned id, nv::message& object,
                                                                     unsigned uptime) {
        // The object with id 5 has a pace of 1 + 35 % 23 = 13, so ten seconds give a count of 130.
        const unsigned long long pace = paceOf(id);
        write(object, pace * meter->read(id, !disabled.of(object), uptime));
        if (own) own(id, object, uptime);
    };
    Section& section = router.add(plan, samples);
    for (unsigned id : section.ids()) meter->startAtBoot(id);
    return section;
}

// Names

static vector<string> namesInUse(DemoRouter& router, vector<string> names,
                                 const vector<NameSource>& sources) {
    // `names` is a copy that begins with the built-in ones, so they come first and are never
    // dropped.
    for (const NameSource& source : sources)
        router.objects.find(source.path, false)->visit(noID, 0, [&](unsigned, const nv::message& object) {
            for (const Text& field : source.fields)
                if (const string name = field.of(object); !name.empty() && !contains(names, name))
                    names.push_back(name);
            return true;
        });
    return names;
}

// Makes the list hold exactly these names. A name that is listed already keeps its id.
static void listOnly(DemoRouter& router, Section& list, const vector<string>& names) {
    vector<string> listed;
    for (unsigned id : list.ids()) {
        listed.push_back(listedName.of(list.get(id).fields));
        if (!contains(names, listed.back())) router.change(list, id, {});
    }
    for (const string& name : names)
        if (!contains(listed, name)) router.insert(list, {listedName(name)});
}

void addNamesInUse(DemoRouter& router, const Path& path, const vector<string>& builtIn,
                   const vector<NameSource>& sources) {
    Section& list = router.add({.path = path, .name = "name", .access = Section::readOnly});
    // The names and sources are captured by value because the followers outlive this call. The
    // router and the list are captured by reference and must outlive the followers.
    const auto follow = [&router, &list, builtIn, sources] {
        listOnly(router, list, namesInUse(router, builtIn, sources));
    };
    for (const NameSource& source : sources)
        router.objects.find(source.path, false)->follow([follow](auto&&...) { follow(); });
    follow();
}

} // namespace sample
