/*
 * Makes a number range read and print as BGP communities, by giving it a list of well-known names
 * and a convertor of its own; the rest comes from SNumberRange.
 */
#include "gen/slots/single/community.h"

#include "gen/holders/cenum.h"
#include "values/convertors/bgp.h"

namespace {

// Without its name, 0xFFFFFF01 would be 65535:65281. The entry with the null name closes the list.
constexpr MapEntry wellKnown[] = {
    {0xFFFFFF01, "no export"}, {0xFFFFFF02, "no advertise"}, {0xFFFFFF03, "local as"}, {0, nullptr}};

class SCommunity : public SNumberRange {
public:
    SCommunity() { values = cenum(wellKnown); }

    IConvertor* createConvertor() override { return communityConvertor(namedValues()); }

protected:
    // The whole range, with which other ranges start, is no community.
    NumberPair initial() override { return defLow > defHigh ? NumberPair() : SNumberRange::initial(); }
};

} // namespace

SNumberRange& scommunity(const char* name) { return declareSlot<SCommunity>(name); }
