/*
 * Finds a field's view by name, first in the pane, then through the object and its outer objects,
 * the nearest first.
 */
#include "gen/holders/fieldview.h"

#include "api/message/member.h"
#include "api/object/iobject.h"
#include "gen/slots/kit/standaloneowner.h"
#include "gen/type/ctype.h"
#include "gen/type/views.h"
#include "ui/objwin/iobjectpane.h"
#include "ui/view/hiddenview.h"

IView* findFieldView(IObjectPane* pane, IObject* object, const char* name) {
    if (IView* view = pane->findView(name)) return view;
    for (IObject* holder = object; holder && holder->getCType(); holder = findOuterObject(holder)) {
        Slot* const field = holder->getCType()->slot(name);
        if (!field) continue;
        const bool isNumber = field->getMbr().type == mbr_type<unsigned>(); // the lists read nothing else
        // The nearest slot of that name ends the search even when it isn't a number; null means
        // that the walk found no slot.
        return isNumber ? addStoredView(field, pane, holder) : new HiddenView(nullptr);
    }
    return nullptr;
}
