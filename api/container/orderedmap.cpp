#include "api/container/functionfactory.h"
#include "api/container/objectmap.h"
#include "api/container/objectorder.h"
#include "platform/types.h"

static constexpr unsigned longestWait = 10000; // milliseconds for the answer to a move

namespace {

// Keeps its objects in the router's order, and asks the router to move them.
class OrderedObjectMap : public ObjectMap {
public:
    OrderedObjectMap(IObjectFactory* factory, const unsigned* path, bool editable, bool movable)
        : ObjectMap(factory, path, editable) {
        command(moveOne).set(CMD_MOVEOBJ, movable);
    }

    bool canMove() override { return command(moveOne).allowed; }
    bool isMovePermitted() override { return command(moveOne).permitted; }
    bool isOrdered() override { return true; }
    void setMoveCommand(unsigned code, bool supported) override { command(moveOne).set(code, supported); }

    IObject* create(const nv::message& message, unsigned id) override;
    void insert(unsigned id, IObject* object) override;
    void erase(unsigned id, IObject* object) override;
    bool place(IObject* object, unsigned nextID) override { return order.place(object->getID(), nextID); }
    bool placeAfter(IObject* object, unsigned previousID) override {
        return order.placeAfter(object->getID(), previousID);
    }
    void move(IObject* object, unsigned nextID, EventListener* done) override;

    unsigned getNextID(IObject* object) override { return order.getNext(object->getID()); }
    int getLevel(IObject* object) override { return order.getIndex(object->getID()); }
    void values(vector<unsigned>& ids) override {
        for (unsigned id = order.getFirst(); id != noID; id = order.getNext(id)) ids.push_back(id);
    }

protected:
    void writeObject(nv::message& message, IObject* object) override;
    bool applyNotified(const nv::message& message) override;

private:
    void onMoved(const nv::message& reply, IObject* object, EventListener* done, unsigned nextID,
                 unsigned sentAt);

    ObjectOrder order;
};

} // namespace

IObject* OrderedObjectMap::create(const nv::message& message, unsigned id) {
    IObject* object = ObjectMap::create(message, id);
    if (object) object->setWantedNextID(message.getU32(STD_NEXTID, noID));
    return object;
}

void OrderedObjectMap::insert(unsigned id, IObject* object) {
    ObjectMap::insert(id, object);
    order.insert(id, object->getWantedNextID());
    object->setWantedNextID(0);
}

void OrderedObjectMap::erase(unsigned id, IObject* object) {
    order.erase(id);
    ObjectMap::erase(id, object);
}

// A copy goes right behind its original, wherever that stands by now, or to the end if the original has gone.
void OrderedObjectMap::writeObject(nv::message& message, IObject* object) {
    ObjectMap::writeObject(message, object);
    if (object->hasID() || !object->getWantedNextID()) return;
    const unsigned original = object->getOriginal();
    message.setU32(STD_NEXTID, original == noID ? object->getWantedNextID() : order.getNext(original));
}

bool OrderedObjectMap::applyNotified(const nv::message& message) {
    if (!ObjectMap::applyNotified(message)) return false;
    const Reference<IObject> object = find(message.getU32(STD_ID, noID));
    if (!object) return false;
    if (!place(object, message.getU32(STD_NEXTID, noID))) return true;
    noteMoved(object, true);
    announce(Moved, object);
    return true;
}

void OrderedObjectMap::move(IObject* object, unsigned nextID, EventListener* done) {
    const Reference<EventListener> kept = done;
    if (command(moveOne) == noID || !object->hasID() || object->getID() == nextID) return;
    nv::message message = makeRequest();
    message.setU32(STD_ID, object->getID());
    if (nextID != noID) message.setU32(STD_NEXTID, nextID);
    send(moveOne, message, object, done, &OrderedObjectMap::onMoved, nextID, GetTickCount());
}

void OrderedObjectMap::onMoved(const nv::message& reply, IObject* object, EventListener* done,
                               unsigned nextID, unsigned sentAt) {
    if (isError(reply)) {
        onFailed("Couldn't move ", reply, object, done);
        return;
    }
    if (object->getID() != answeredID) return;
    if (GetTickCount() - sentAt >= longestWait)
        refreshAll(0); // it may have been moved again since
    else if (place(object, nextID))
        noteMoved(object, false);
    tell(done, createObjectEvent(object, false));
    announce(Moved, object);
}

IObjectMap* createOrderedObjectMap(IObjectFactory* factory, const unsigned* path, bool editable,
                                   bool movable) {
    return new OrderedObjectMap(factory, path, editable, movable);
}
IObjectMap* createOrderedObjectMap(ObjectMaker maker, const unsigned* path, bool editable, bool movable) {
    return new OrderedObjectMap(createFunctionFactory(maker), path, editable, movable);
}
IObjectMap* createOrderedObjectMap(ObjectMaker maker, nv::u32_id kind, const unsigned* path, bool editable,
                                   bool movable) {
    return new OrderedObjectMap(createFunctionFactory(maker, kind.number), path, editable, movable);
}
