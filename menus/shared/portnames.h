#pragma once

struct MapEntry;

// The names of well-known TCP and UDP ports, by ascending number: values(portNameTable()). A service with
// several ports has the same name for each.
const MapEntry* portNameTable();
