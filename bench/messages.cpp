// Encoding and decoding a message with the twelve fields of a router's interface, beside msgpack with the
// same values in a map whose keys are numbers.

#include "api/message/message.h"

#include <benchmark/benchmark.h>

#include <map>
#define MSGPACK_NO_BOOST
#include <msgpack.hpp>

#include "api/message/protocol.h"

namespace {

const char* const name = "ether1-uplink";
const char* const comment = "uplink to the provider";
const unsigned char address[6] = {0x02, 0x11, 0x22, 0x33, 0x44, 0x55};

// A field changed here must be changed in makeObject() as well, or the two formats no longer carry
// the same load.
nv::message makeMessage() {
    nv::message m;
    m.setU32(STD_ID, 7);
    m.setString(1, name);
    m.setU32(2, 1500);
    m.setU32(3, 1598);
    m.setBool(4, true);
    m.setBool(STD_DISABLED, false);
    m.setString(STD_DESCR, comment);
    m.setRaw(5, nv::bytes(address, address + sizeof address));
    m.setU64(6, 123456789012);
    m.setU64(7, 98765432109);
    m.setU32(8, 42);
    m.setU32Array(9, {1, 2, 3});
    return m;
}

// The strings, the array and the map's pairs are stored in `zone`, which must outlive the result.
// The address is only referred to, which works because it is a static array.
msgpack::object makeObject(msgpack::zone& zone) {
    using Value = msgpack::object;
    // The map sorts by key, so the order of packing follows the numbers and not this list.
    std::map<unsigned, Value> fields = {
        {STD_ID, Value(7)},
        {1, Value(name, zone)},
        {2, Value(1500)},
        {3, Value(1598)},
        {4, Value(true)},
        {STD_DISABLED, Value(false)},
        {STD_DESCR, Value(comment, zone)},
        {5, Value(msgpack::type::raw_ref(reinterpret_cast<const char*>(address), sizeof address))},
        {6, Value(123456789012)},
        {7, Value(98765432109)},
        {8, Value(42)},
        {9, Value(std::vector<unsigned>{1, 2, 3}, zone)},
    };
    return Value(fields, zone);
}

void encodeMessage(benchmark::State& state) {
    const nv::message message = makeMessage();
    for (auto _ : state) {
        // A new buffer in each round, so its allocation and growth are measured too, as in
        // encodeMsgpack().
        nv::bytes flat;
        message.flatten(flat);
        benchmark::DoNotOptimize(flat.begin());
    }
}

void encodeMsgpack(benchmark::State& state) {
    // Declared before the object that points into it, and so destroyed after it.
    msgpack::zone zone;
    const msgpack::object object = makeObject(zone);
    for (auto _ : state) {
        msgpack::sbuffer flat;
        msgpack::pack(flat, object);
        benchmark::DoNotOptimize(flat.data());
    }
}

void decodeMessage(benchmark::State& state) {
    // Encoded once, outside the loop, so that only decoding is timed.
    nv::bytes flat;
    makeMessage().flatten(flat);
    for (auto _ : state) {
        // The message is also destroyed within the round, so freeing its fields counts.
        const nv::message message(flat);
        benchmark::DoNotOptimize(&message);
    }
}

void decodeMsgpack(benchmark::State& state) {
    msgpack::zone zone;
    msgpack::sbuffer flat;
    msgpack::pack(flat, makeObject(zone));
    for (auto _ : state) {
        // The handle owns the memory of the decoded object and frees it in each round, which
        // matches the destruction in decodeMessage().
        const msgpack::object_handle object = msgpack::unpack(flat.data(), flat.size());
        // Reading the map member is valid because makeObject() packs a map at the top level.
        benchmark::DoNotOptimize(object.get().via.map.ptr);
    }
}

BENCHMARK(encodeMessage);
BENCHMARK(encodeMsgpack);
BENCHMARK(decodeMessage);
BENCHMARK(decodeMsgpack);

} // namespace
