// Profile: how the router's tasks share its processors. A board with a single processor has no "CPU" to
// choose, so there the query starts as soon as its window opens.
#include "menus/menus.h"
#include "menus/shared/resources.h"
#include "menus/system/common.h"

static constexpr unsigned eachProcessor = 0xFFFFFFFE, sumOfProcessors = 0xFFFFFFFD,
                          allProcessors = 0xFFFFFFFF;

static Predicate* createSmpPredicate() {
    return createAnyPredicate({isX86(), createBoardPredicate(boards::withSeveralProcessors)});
}

// clang-format off
static CEnum* processors() { return joinEnums({{eachProcessor, "all"}, {sumOfProcessors, "total"}}, resourcesPath()); }

static CQuery& profile() {
    return cquery("Profile").path(49) | with({
        senum("CPU").id(1_u32)         | when("smp") | values(processors()) | otherwise(snumber()) | def(sumOfProcessors),
        scond("smp").on(createSmpPredicate()) | omitUnless,
    }) | withReply({
        sstring("Name").id(1_string)   | width(200),
        senum("CPU").id(3_u32)         | when("smp") | values({{allProcessors, "all"}}) | otherwise(snumber()) | width(50),
        sfixedPoint("Usage").id(2_u32) | scale(10) | bar(0, 1000) | width(120),
        scond("smp").on(createSmpPredicate()) | omitUnless,
    });
}
// clang-format on

IService* profileService() { return CService("Tools", "Profile", "Profile", 500).add(profile()).service(); }
