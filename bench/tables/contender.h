#pragma once

#include <memory>
#include <string>
#include <vector>

// What both tables show, and what both are asked to do. This header knows neither toolkit.

constexpr int windowWidth = 900, windowHeight = 650, columnWidth = 105;
enum Column { nameField, addressField, listField, interfaceField, bytesField, fieldCount = 8 };
constexpr const char* titles[fieldCount] = {"Name",  "Address", "List",  "Interface",
                                            "Bytes", "Packets", "Drops", "Errors"};

struct Sample {
    std::string name, list, interface;
    unsigned address;    // in host order
    unsigned numbers[4]; // from "Bytes" on
};

std::vector<Sample> makeSamples(unsigned count); // always the same
double getCpuMilliseconds();

// A table in a window. Each operation returns when its result is painted.
class Contender {
public:
    struct Change {
        unsigned sample, bytes;
    };

    virtual ~Contender() = default;

    // Sorts ascending. Never called with the column by which the table is already sorted.
    virtual void sortBy(Column column) = 0;
    virtual void filterNames(const std::string& part) = 0; // empty: all rows
    virtual void scrollPage() = 0;
    virtual void change(const std::vector<Change>& changes) = 0; // notifies the table of each change

    // To see that both have done the same
    virtual unsigned countRows() = 0;
    virtual unsigned getFirstSample() = 0;
};

std::unique_ptr<Contender> createOurTable(const std::vector<Sample>& samples);
std::unique_ptr<Contender> createQtTable(const std::vector<Sample>& samples);

bool measureWholeRoad(); // measures only our table, filled from a demo router; prints the figures
