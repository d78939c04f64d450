#pragma once

#include <optional>

#include "platform/types.h"

// Tells when an event of the X server happened, by GetTickCount: the server's clock may be another machine's.
// An event arrives some time after it has happened, so of all events, the quickest shows best how far the
// clocks are apart. They also drift, and one may sleep: then the moment of arrival counts.
class ServerClock {
public:
    DWORD toOurs(DWORD serverTime, DWORD now) {
        constexpr DWORD driftPeriod = 1000; // clocks drift by less than a millisecond in this time
        constexpr DWORD oldest = 5000;      // what seems older shows that a clock has slept
        const DWORD apart = now - serverTime;
        if (quickest) {
            const DWORD known = quickest->apart + (now - quickest->at) / driftPeriod;
            if (apart - known <= oldest) return serverTime + known;
        }
        quickest = {apart, now};
        return now;
    }

private:
    struct Arrival {
        DWORD apart, at;
    };
    std::optional<Arrival> quickest;
};
