#include <set>

#include "api/object/iobject.h"
#include "base/log.h"
#include "gen/service/typeservice.h"
#include "gen/type/ctype.h"
#include "tests/menus/menutest.h"
#include "tests/walk/textbuffer.h"

namespace {

using AllIcons = MenuTest;

// Which of its numbers chooses a row's icon is the type's secret: all of them get the key.
IIcon* iconFor(CType* type, unsigned key) {
    const Reference<IObject> record = type->create();
    for (Slot* slot : type->slots) {
        if (!dynamic_cast<ASlot*>(slot) || slot->parent || slot->getMbr().distance() == 0) continue;
        if (unsigned* number = memberPtr<unsigned>(record, slot->getMbr())) *number = key;
    }
    return record->getIcon();
}

// An icon is loaded when a row first shows it, and no sample has some of them.
TEST_F(AllIcons, AreAmongThePictures) {
    constexpr int largestKey = 40;
    logIn();
    TextBuffer log;
    streambuf* console = cout.rdbuf(&log);
    std::set<IIcon*> icons;
    for (IService* service : getServiceManager()->getServices())
        if (auto* declared = dynamic_cast<CTypeService*>(service))
            for (CType* type : declared->getTypes())
                for (int key = -1; key <= largestKey; ++key) icons.insert(iconFor(type, key));
    cout.rdbuf(console);
    EXPECT_EQ(log.text, "");
    EXPECT_GT(icons.size(), 50u);
}

} // namespace
