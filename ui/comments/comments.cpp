#include "ui/comments/comments.h"

#include "ui/comments/commenteditor.h"
#include "wtk/winmgr/provider.h"

namespace {

// Turns the object that was looked up into its comment editor. The provider's name comes from the saved
// settings, so what was found may be no IObject at all.
class CommentLookup : public IObjectConsumer {
public:
    explicit CommentLookup(IObjectConsumer* asker) : asker(asker) {}

    void consume(IWindowProducer* found) override {
        const Reference<IWindowProducer> kept = found;
        auto* object = dynamic_cast<IObject*>(found);
        const Reference<CommentEditor> editor =
            object && object->getOwner() ? CommentEditor::obtain(object) : nullptr;
        asker->consume(editor);
    }
    void lookupFailed() override { asker->lookupFailed(); }

private:
    const Reference<IObjectConsumer> asker;
};

// Finds an editor of the last run again, by the type and the id of its object.
class CommentManager : public IObjectProvider {
public:
    CommentManager() { registerProvider(CommentEditor::type, this); }

    void provide(const string& objectType, unsigned id, IObjectConsumer* consumer) override {
        const Reference<IObjectConsumer> lookup = new CommentLookup(consumer);
        if (!hasProvider(objectType)) return consumer->lookupFailed();
        lookupObject(objectType, {}, id, lookup);
    }
};

} // namespace

void initCommentManager() { static const Reference<CommentManager> manager = new CommentManager; }

void openCommentFor(IObject* object) {
    initCommentManager();
    const Reference<CommentEditor> editor = CommentEditor::obtain(object);
    openWindow(editor, nullptr);
}
