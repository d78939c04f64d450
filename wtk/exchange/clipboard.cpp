/*
 * Carries out copy and paste, leaving to hooks what the data is. Copying lets the hooks fill a new
 * data object, marks it with its source window and puts it on the clipboard; pasting marks the
 * found object with the target window, so that the hooks can recognize a copy within one window.
 */
#include "wtk/exchange/clipboard.h"

#include "base/log.h"
#include "base/reference.h"
#include "platform/exchange.h"
#include "wtk/exchange/dataobject.h"
#include "wtk/exchange/icopyhooks.h"
#include "wtk/exchange/ipastehooks.h"

bool copyToClipboard(IBase* source, ICopyHooks* hooks) {
    const Reference<ICopyHooks> kept = hooks;
    // Taken before the hooks run, since filling may take time and a later copy must win.
    const CopyMoment copied = getCopyMoment();
    const auto data = Held<IDataObject>::adopt(createDataObject(hooks));
    if (!hooks->fill(source, data.get())) {
        cout << "nothing to copy!" << endl;
        return false;
    }
    addSource(data.get(), source);
    if (!hooks->complete(data.get())) return false;
    setDropEffect(data.get(), DROPEFFECT_COPY);
    return setClipboardSince(copied, data.get());
}

bool pasteFromClipboard(IBase* target, IPasteHooks* hooks) {
    // A paste has no mouse position, unlike a drop.
    const Point nowhere(-1, -1);
    const Reference<IPasteHooks> kept = hooks;
    IDataObject* found = nullptr;
    if (FAILED(OleGetClipboard(&found))) return false;
    const auto data = Held<IDataObject>::adopt(found);
    if (!hooks->canPaste(target, found, nowhere)) return false;
    addTarget(found, target);
    return hooks->paste(target, found, nowhere);
}
