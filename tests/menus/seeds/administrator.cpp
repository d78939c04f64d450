/*
 * Plays a second user who changes the objects of a menu through a session of his own. begin sets
 * the menu and the fields and has to run before act, which follows the menu pointer without a
 * check. One act counts a hit, changes the rows or changes one field, and the last two go through
 * ask straight into the router's receive. The chronicle observes afterwards, even if no request
 * was sent.
 */
#include "tests/menus/seeds/administrator.h"

using namespace things;

static constexpr unsigned mostObjects = 6;

class Administrator::Connection : public Session {
public:
    explicit Connection(DemoRouter& router) : Session(router) {
        user = "other";
        policy = DemoRouter::writePolicy;
    }
    void close() override {}

private:
    // What is written to this session is thrown away unread, so that it doesn't pile up.
    void flush() override { output = {}; }
};

Administrator::Administrator(DemoRouter& router, FarLink& link, Chronicle& chronicle, Story& story)
    : router(router), link(link), chronicle(chronicle), story(story), session(new Connection(router)) {}

void Administrator::begin(const Menu& newMenu, const std::vector<Text>& newFields, bool newChangesRows) {
    menu = &newMenu;
    fields = newFields;
    changesRows = newChangesRows && menu->isList;
}

void Administrator::act(Dice& dice, unsigned favourite) {
    if (chronicle.ids().empty()) return;
    // When the favourite has gone, another object is picked without asking the dice first.
    const unsigned id = chronicle.has(favourite) && !dice.oneIn(4) ? favourite : dice.pick(chronicle.ids());
    ++link.moment;
    router.notify(keyPath(*menu), {});
    if (dice.oneIn(8)) {
        const unsigned hits = std::stoul(chronicle.held(id).at("Hits")) + 1;
        router.set(sectionOf(router, *menu), id, write("Hits", std::to_string(hits)));
    } else if (changesRows && dice.oneIn(3)) {
        changeRows(dice, id);
    } else {
        changeField(dice, id);
    }
    chronicle.observe();
}

void Administrator::changeField(Dice& dice, unsigned id) {
    const Text field = menu->hasMarks && dice.oneIn(6) ? Text(dice.pick(marks)) : dice.pick(fields);
    const Values& held = chronicle.held(id);
    const Text value = anotherValue(field, held.contains(field) ? held.at(field) : Text());
    story.note("other: #" + std::to_string(id) + " " + field + "=" + value);
    menu->isList ? ask(CMD_SETOBJ, {sample::id(id), write(field, value)}) : ask(CMD_SET, write(field, value));
}

void Administrator::changeRows(Dice& dice, unsigned id) {
    const Text about = "#" + std::to_string(id);
    const std::size_t count = chronicle.ids().size();
    const unsigned deed = dice.below(4), next = dice.pick(chronicle.ids());
    // With six objects deed 0 falls through to the move below, like deed 3. With one object left
    // deed 1 does nothing, since next is then that same object.
    if (deed == 0 && count < mostObjects) {
        story.note("other: copies " + about + " to before it");
        nv::message copy = sectionOf(router, *menu).get(id).fields;
        // The copy must not bring the id of its original. STD_NEXTID names the original instead,
        // as the row before which the copy goes.
        copy.eraseU32(STD_ID);
        copy.setU32(STD_NEXTID, id);
        ask(CMD_ADDOBJ, {copy, write("Name", std::to_string(newNumber()))});
    } else if (deed == 1 && count > 1) {
        story.note("other: removes " + about);
        ask(CMD_REMOVEOBJ, sample::id(id));
    } else if (deed == 2) {
        story.note("other: takes the last change back");
        ask(historyPath, errandOf("Undo").command, {});
    } else if (menu->isOrdered && next != id) {
        story.note("other: moves " + about + " before #" + std::to_string(next));
        ask(CMD_MOVEOBJ, {sample::id(id), sample::Number{STD_NEXTID}(next)});
    }
}

void Administrator::ask(const Path& path, unsigned command, const sample::Fields& request) {
    nv::message message = request;
    message.setU32Array(SYS_TO, path);
    message.setU32(SYS_CMD, command);
    router.receive(*session, message);
}
