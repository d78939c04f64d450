// A line of the log beside the same line from the run-time library.

#include <benchmark/benchmark.h>

#include <cstdio>
#include <fcntl.h>

#include "base/buffers.h"
#include "base/stream.h"

namespace {

// Times one formatted line through the client's stream and through stdio, both into /dev/null, so
// no disk is involved.
const char* const name = "ether1";

void writeLogLine(benchmark::State& state) {
    filebuf_out buffer(open("/dev/null", O_WRONLY));
    ostream stream(&buffer);
    unsigned count = 0;
    // Without the closing dec, the next count would come out in hexadecimal.
    for (auto _ : state)
        stream << "received " << ++count << " bytes on " << name << hex << " flags " << 255 << dec << endl;
}

void printLogLine(benchmark::State& state) {
    std::FILE* file = std::fopen("/dev/null", "w");
    unsigned count = 0;
    for (auto _ : state) {
        std::fprintf(file, "received %u bytes on %s flags %x\n", ++count, name, 255);
        // Otherwise stdio would gather many lines into one write.
        std::fflush(file);
    }
    std::fclose(file);
}

BENCHMARK(writeLogLine);
BENCHMARK(printLogLine);

} // namespace
