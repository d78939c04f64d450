#include "ui/comments/commenteditor.h"

#include "api/container/igenericmap.h"
#include "api/object/saveattribute.h"
#include "base/map.h"
#include "wtk/bars/toolbar.h"
#include "wtk/edit/itextedit.h"
#include "wtk/winmgr/mdipane.h"

static constexpr int okButton = 0, cancelButton = 1;

// The editor of each object. An editor removes itself when its window is destroyed, or when it dies without
// ever having had a window.
static map<IObject*, CommentEditor*>& editors() {
    static auto& editors = *new map<IObject*, CommentEditor*>;
    return editors;
}

CommentEditor* CommentEditor::obtain(IObject* object) {
    CommentEditor*& editor = editors()[object];
    if (!editor) editor = new CommentEditor(object);
    return editor;
}

CommentEditor::CommentEditor(IObject* object) : object(object), owner(object->getOwner()) {}

CommentEditor::~CommentEditor() {
    if (!frame) leaveRegistry();
}

void CommentEditor::leaveRegistry() { editors().erase(object.get()); }

void* CommentEditor::cast(unsigned id) {
    return id == castId || !frame ? IWindowProducer::cast(id) : frame->cast(id);
}

IBase* CommentEditor::createWindow() {
    if (frame) return nullptr;
    frame = createMDIPane("Comment for " + object->getName(), object->getIcon(), 6, 0);
    frame->addDestroyListener(bindCounted(this, &CommentEditor::onWindowDestroyed));

    text = createTextEdit(true, true);
    text->setColumns(20);
    text->setRows(5);
    text->addChangeListener(bindMember(this, &CommentEditor::onEdited));
    frame->setCenter(text);

    Toolbar* buttons = createToolbar(true, 16);
    buttons->addButton(okButton, "OK", nullptr, nullptr, {});
    buttons->addButton(cancelButton, "Cancel", nullptr, nullptr, {});
    buttons->setButtonListener(okButton, bindMember(this, &CommentEditor::onOK));
    buttons->setButtonListener(cancelButton, bindMember(this, &CommentEditor::onCancel));
    buttons->setDefaultButton(okButton);
    frame->setRight(buttons);

    if (owner) owner->addListener(object, objectListener);
    loadComment();
    return this;
}

void CommentEditor::loadComment() {
    if (!modified) text->setText(getAttribute(object, commentAttribute, string()));
}

void CommentEditor::onObjectChanged(IEnumEvent* event) {
    if (event && event->getType() == IEnumEvent::Removed) return onCancel(event);
    loadComment();
}

// Saving a map's object that has no id would add it to the router. So a new object only gets the comment set,
// and takes it along when its own window sends it. If that window has sent it already, the comment is saved
// as a further change.
void CommentEditor::onOK(IEvent*) {
    const Reference<CommentEditor> kept = this;
    const string comment = text->getText();
    if (!modified) return frame->destroy();
    if (object->hasID() || !castTo<IGenericMap>(owner) || isBeingAdded(object))
        saveAttribute(object, commentAttribute, comment);
    else if (IPacker* packer = object->getPacker())
        packer->set(commentAttribute, object, &comment);
    frame->destroy();
}

void CommentEditor::onCancel(IEvent*) {
    const Reference<CommentEditor> kept = this;
    frame->destroy();
}

void CommentEditor::onWindowDestroyed(IEvent*) {
    if (owner) owner->removeListener(object, objectListener);
    leaveRegistry();
}
