#pragma once

#include "api/object/iobject.h"
#include "base/iconvertor.h"
#include "wtk/exchange/istatustext.h"

// Shows one value of an object in one field of a status bar, and keeps it up to date while this part lives.
class StatusPart : public IBase {
public:
    StatusPart(IObject* object, const member& field, IConvertor* convertor, bool onlyWhenSet,
               IStatusText* text);
    ~StatusPart() override;

private:
    void refresh(IEvent*);

    const Reference<IObject> object;
    const Reference<IObjectOwner> owner; // may be null
    const void* const value;             // in the object
    const Reference<IConvertor> convertor;
    const bool onlyWhenSet;
    const Reference<IStatusText> text;
    const Reference<EventListener> listener = bindMember(this, &StatusPart::refresh);
};
