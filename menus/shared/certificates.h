#pragma once

#include "gen/holders/path.h"

// The router's certificates, which the Certificates menu declares: values(certPath()).

inline unsigned* certPath() { return path(19, 1); }
