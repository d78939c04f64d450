// Runs a fuzz target with every file of a folder.
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

// Each target defines this function, and is linked with this loop in place of a fuzzer.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size);

int main(int, char** arguments) {
    int files = 0;
    for (auto& entry : std::filesystem::directory_iterator(arguments[1])) {
        std::ifstream file(entry.path(), std::ios::binary);
        const std::vector<char> bytes(std::istreambuf_iterator<char>(file), {});
        LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
        files++;
    }
    printf("%d inputs\n", files);
    // A folder without entries gives 1, so a run that has tried nothing doesn't count as passed.
    return files ? 0 : 1;
}
