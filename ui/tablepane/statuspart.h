#pragma once

#include "api/object/iobject.h"
#include "base/iconvertor.h"
#include "wtk/exchange/istatustext.h"

// Keeps one field of a status bar showing one value of an object, for as long as it lives.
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
