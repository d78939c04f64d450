/*
 * Reads a value through a pointer into its object and writes it as text into a status field, at
 * the start and after each event from the object's owner. Without an owner the first text stays.
 */
#include "ui/tablepane/statuspart.h"

#include "values/kit/wrapper.h"

StatusPart::StatusPart(IObject* object, const member& field, IConvertor* convertor, bool onlyWhenSet,
                       IStatusText* text)
    : object(object), owner(object->getOwner()), value(partOf(object, field)), convertor(convertor),
      onlyWhenSet(onlyWhenSet), text(text) {
    if (owner) owner->addListener(object, listener);
    text->setText(convertor->toString(value));
}

StatusPart::~StatusPart() {
    if (owner) owner->removeListener(object, listener);
}

void StatusPart::refresh(IEvent*) {
    text->setText(onlyWhenSet && !convertor->isSet(value) ? string() : convertor->toString(value));
}
