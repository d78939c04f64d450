#pragma once

#include "api/object/iobject.h"
#include "base/ienum.h"

class ITextEdit;
class MDIPane;

// The window with the comment of one object. Its text follows the router until the user changes the text, and
// it closes when the object is removed. The window holds this editor until the window is destroyed.
class CommentEditor : public IWindowProducer {
public:
    static constexpr const char* type = "cmnt";

    static CommentEditor* obtain(IObject* object); // the object's existing editor, or a new editor
    ~CommentEditor() override;

    void* cast(unsigned id) override;
    IBase* createWindow() override;
    IBase* createWindow(void*) override { return nullptr; }
    string getType() override { return type; }
    string getSubtype() override { return owner ? owner->getObjectType() : string(); }
    unsigned getID() override { return object->getID(); }

private:
    explicit CommentEditor(IObject* object);

    void loadComment();
    void leaveRegistry();

    void onObjectChanged(IEnumEvent* event);
    void onEdited(IEvent*) { modified = true; }
    void onOK(IEvent*);
    void onCancel(IEvent*);
    void onWindowDestroyed(IEvent*);

    const Reference<IObject> object;
    const Reference<IObjectOwner> owner; // may be null
    const Reference<EventListener> objectListener = bindMember(this, &CommentEditor::onObjectChanged);
    Reference<MDIPane> frame; // null until the window manager asks for it
    Reference<ITextEdit> text;
    bool modified = false;
};
