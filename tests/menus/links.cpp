/*
 * Checks every context menu entry that leads to another service, without opening a window. It
 * gathers the entries from all types of the registered type services, then looks up service, type
 * and slots for each as a click would. At last it runs each converter on two fresh objects, so a
 * name or a converter that doesn't fit is found here.
 */
#include "api/object/iobject.h"
#include "gen/service/cservice.h"
#include "gen/service/typeservice.h"
#include "gen/slots/commands/link.h"
#include "gen/slots/compound/section.h"
#include "gen/slots/layout/table.h"
#include "gen/type/cmap.h"
#include "tests/menus/menutest.h"

namespace {

using AllLinks = MenuTest;

// Goes down into nested messages and table rows, since their types have menus too. Entries without
// a service link nowhere and are left out. Visited types aren't remembered, so a type must not
// contain itself.
void collectLinks(CType* type, std::vector<SContextMenu*>& found) {
    for (Slot* slot : type->slots) {
        if (auto* entry = dynamic_cast<SContextMenu*>(slot); entry && entry->service) found.push_back(entry);
        if (auto* section = dynamic_cast<SMessage*>(slot)) collectLinks(section->nestedType, found);
        if (auto* table = dynamic_cast<STable*>(slot)) collectLinks(table->itemType, found);
    }
}

// A link looks its names up only when it is used, and a wrong name or converter then stops the process.
TEST_F(AllLinks, FindTheirTargetsAndFitTheirSlots) {
    logIn();
    std::vector<SContextMenu*> entries;
    for (IService* service : getServiceManager()->getServices())
        if (auto* declared = dynamic_cast<CTypeService*>(service))
            for (CType* type : declared->getTypes()) collectLinks(type, entries);
    // If the search found nothing, the loop below would pass without a check.
    ASSERT_GT(entries.size(), 20u);

    for (SContextMenu* entry : entries) {
        SCOPED_TRACE(Text(entry->label()) + " to " + entry->service);
        CTypeService* service = getService(entry->group, entry->service);
        ASSERT_TRUE(service);
        // An entry may name a service alone; it then has no links to fill a new object with.
        if (!entry->type) continue;
        CType* type = service->findType(entry->type);
        ASSERT_TRUE(type);
        const Reference<IObject> source = entry->master->getType()->create(), target = type->create();
        source->setID(1);
        for (const SContextMenu::Link& link : entry->links) {
            // A link may have no source slot, and its converter then gets null. A name that is
            // given but not found is an error.
            Slot* from = link.from ? entry->master->slot(link.from) : nullptr;
            Slot* to = type->slot(link.to);
            ASSERT_TRUE(from || !link.from) << link.from;
            ASSERT_TRUE(to) << link.to;
            link.convert(from, source, to, target);
        }
    }
}

} // namespace
