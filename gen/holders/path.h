#pragma once

class IObjectMap;

// A place on the router, as declarations name it: up to three handler numbers, and then the end mark.
constexpr unsigned endOfPath = 0xffffffff;

unsigned* path(unsigned first, unsigned second = endOfPath, unsigned third = endOfPath);

// Refers to the live map at a path; the map need not exist yet.
class ObjectMapRef {
public:
    ObjectMapRef(unsigned first, unsigned second) : path{first, second, endOfPath, endOfPath} {}

    IObjectMap* getObjectMap() const; // null while there is none

private:
    unsigned path[4];
};
