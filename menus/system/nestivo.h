#pragma once

class IEnum;

// The names of the virtual machines, as far as they have been fetched for somebody else. Null while nothing
// declares their list.
IEnum* nestivoMap();
