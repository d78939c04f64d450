/*
 * Checks which flag texts and which colour an object shows for its state.
 */
#include <gtest/gtest.h>

#include "api/object/iobject.h"
#include "tests/api/thing.h"
#include "tests/print.h"
#include "wtk/widget/iflag.h"

TEST(Object, ShowsItsState) {
    // Each flag adds its text and a comma, so "enabled,," means two flags, the second without
    // text. The second row shows that being disabled hides being invalid, in the texts and in the
    // colour; the last, that dynamic takes the place of enabled.
    struct {
        bool enabled, dynamic, invalid;
        const char* flags;
        Color color;
    } cases[] = {
        {true, false, false, "enabled,,", SysColor(8)},
        {false, false, true, "disabled,,", SysColor(17)},
        {true, false, true, "enabled,invalid,", Color(255, 0, 0)},
        {true, true, false, "dynamic,,", SysColor(8)},
    };
    for (auto& c : cases) {
        const Reference<Thing> object = new Thing;
        object->enabled = c.enabled;
        object->dynamic = c.dynamic;
        object->invalid = c.invalid;
        vector<IFlag*> flags;
        string texts;
        getFlags(object, flags);
        for (IFlag* flag : flags) texts += flag->getText() + ",";
        EXPECT_EQ(texts, c.flags);
        EXPECT_EQ(object->getColor(), c.color) << c.flags;
    }
}
