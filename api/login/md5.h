#pragma once

#include "base/vector.h"

// The MD5 digest, 16 bytes. It serves the router's login and nothing else: it protects no data.
vector<unsigned char> md5(const vector<unsigned char>& data);
