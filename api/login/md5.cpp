#include "api/login/md5.h"

#include <bit>
#include <cmath>
#include <cstdint>

namespace {

struct State {
    std::uint32_t a = 0x67452301, b = 0xefcdab89, c = 0x98badcfe, d = 0x10325476;
};

// MD5's table of constants: the first 32 bits of the fraction of |sin(1)| to |sin(64)|.
const std::uint32_t* sines() {
    static const auto& table = [] {
        static std::uint32_t numbers[64];
        for (int i = 0; i < 64; ++i)
            numbers[i] = static_cast<std::uint32_t>(std::fabs(std::sin(i + 1.0)) * 4294967296.0);
        return numbers;
    }();
    return table;
}

void digestBlock(State& state, const unsigned char* block) {
    static constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    std::uint32_t words[16];
    for (int i = 0; i < 16; ++i)
        words[i] = block[4 * i] | block[4 * i + 1] << 8 | block[4 * i + 2] << 16 |
                   std::uint32_t(block[4 * i + 3]) << 24;

    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i) {
        std::uint32_t mixed = 0;
        int word = 0;
        switch (i / 16) {
        case 0:
            mixed = (b & c) | (~b & d), word = i;
            break;
        case 1:
            mixed = (d & b) | (~d & c), word = (5 * i + 1) % 16;
            break;
        case 2:
            mixed = b ^ c ^ d, word = (3 * i + 5) % 16;
            break;
        case 3:
            mixed = c ^ (b | ~d), word = 7 * i % 16;
            break;
        }
        const std::uint32_t turned = std::rotl(a + mixed + sines()[i] + words[word], turns[i / 16][i % 4]);
        a = d;
        d = c;
        c = b;
        b += turned;
    }
    state = {state.a + a, state.b + b, state.c + c, state.d + d};
}

} // namespace

vector<unsigned char> md5(const vector<unsigned char>& data) {
    vector<unsigned char> padded = data;
    padded.push_back(0x80);
    while (padded.size() % 64 != 56) padded.push_back(0);
    for (int i = 0; i < 8; ++i)
        padded.push_back(static_cast<unsigned char>(std::uint64_t(data.size()) * 8 >> 8 * i));

    State state;
    for (unsigned at = 0; at < padded.size(); at += 64) digestBlock(state, &padded[at]);
    vector<unsigned char> digest;
    for (std::uint32_t word : {state.a, state.b, state.c, state.d})
        for (int i = 0; i < 4; ++i) digest.push_back(static_cast<unsigned char>(word >> 8 * i));
    return digest;
}
