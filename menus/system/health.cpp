// Health: the board's sensors and fans. The bits of the slot "caps" tell which of them the board has.
#include "menus/menus.h"
#include "menus/system/common.h"

// Position 0 is "auxiliary" and 1 is "main", both for the setting "Use Fan" and for the reading
// "Active Fan".
static constexpr const char* fans[] = {"auxiliary", "main", nullptr};

// clang-format off
static CItem& healthWhere(Predicate* board) {
    // Both layouts read the same object, and their board conditions are opposites, so only one of
    // them applies to a given router. The hidden slot "caps" must be part of each, because
    // sensor() looks it up by name.
    return citem("System Health").path(12, 1) | refresh(3000) | onlyIf(board) | with({snumber("caps").id(15_u32) | hidden});
}

static SlotCondition& sensor(const char* name, unsigned bit) {
    // Holds if the bit is set in "caps". With caps of 0x0c, for instance, boardHealth() shows
    // "Voltage" (0x04) and "Temperature" (0x08) and hides the other sensors that have a bit.
    return scond(name).on("caps", createMaskPredicate(bit)) | hideViews;
}

static CType& boardHealth() {
    // Voltage and power arrive in tenths, so 241 reads 24.1 V, while the current is in whole mA.
    // The fan's speed has no bit in "caps" and goes by the type of board instead.
    return healthWhere(isNotX86()) | with({
        senum("Fan Mode").id(11_u32)               | values({"manual", "auto"}) | when("fan"),
        senum("Use Fan").id(10_u32)                | values(fans) | when("fan"),
        sseparator()                               | when("fan"),
        senum("Active Fan").id(12_u32)             | readOnly | optional | values(fans) | when("fan"),
        sfixedPoint("Voltage").id(13_u32)          | readOnly | scale(10) | unit("V") | when("voltage"),
        sinteger("Temperature").id(14_u32)         | readOnly | unit("C") | when("temp"),
        sinteger("CPU Temperature").id(17_u32)     | readOnly | unit("C") | when("cputemp"),
        snumber("Current").id(18_u32)              | readOnly | unit("mA") | when("current"),
        sfixedPoint("Power Consumtion").id(16_u32) | readOnly | scale(10) | unit("W") | when("power"),
        snumber("Fan Speed").id(19_u32)            | readOnly | unit("RPM") | when("fanspeed"),

        sensor("fan", 0x02), sensor("voltage", 0x04), sensor("temp", 0x08),
        sensor("cputemp", 0x10), sensor("power", 0x20), sensor("current", 0x80),
        scond("fanspeed").on(createBoardPredicate(boards::withFanSpeed)) | omitUnless,
    });
}

static SFixedPoint& reading(const char* name, const char* measuredIn) {
    // The scale applies whatever the unit: 3300 reads 3.3 V and 45000 reads 45 C, and fan speeds
    // are divided by 1000 too.
    return sfixedPoint(name) | readOnly | optional | scale(1000) | unit(measuredIn);
}

static CType& x86Health() {
    // Two kinds of sensor chips are served: "lm87" has a named field for each reading, "it87"
    // sends lists of any length. Their bits, 0x01 and 0x40, are ones that boardHealth() doesn't
    // use. The status bar has no condition and shows with either.
    return healthWhere(isX86()) | with({
        reading("Core", "V").id(1_u32)           | when("lm87"),
        reading("3.3V", "V").id(2_u32)           | when("lm87"),
        reading("5V", "V").id(3_u32)             | when("lm87"),
        reading("12V", "V").id(4_u32)            | when("lm87"),
        sseparator()                             | when("lm87"),
        reading("LM87 Temp.", "C").id(5_u32)     | when("lm87"),
        reading("CPU Temp.", "C").id(6_u32)      | when("lm87"),
        reading("Board Temp.", "C").id(7_u32)    | when("lm87"),
        smultiNumber("Voltages").id(38_u32s)     | readOnly | of(reading(nullptr, "V")) | when("it87"),
        smultiNumber("Temperatures").id(39_u32s) | readOnly | of(reading(nullptr, "C")) | when("it87"),
        smultiNumber("Fan Speeds").id(40_u32s)   | readOnly | of(reading(nullptr, "RPM")) | when("it87"),
        sstatusBar() | with({senum().id(8_bool)  | values({"disabled", "enabled"})}),

        sensor("lm87", 0x01), sensor("it87", 0x40),
    });
}
// clang-format on

IService* healthService() {
    return CService("System", "Health", "System Health", 500).add(boardHealth()).add(x86Health()).service();
}
