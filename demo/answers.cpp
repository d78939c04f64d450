// What every path answers that holds objects: reading, changing, subscribing.
#include "demo/router.h"

static constexpr unsigned largestPage = 60000; // bytes; a message holds 65535

void allowCommands(nv::message& policies, const vector<unsigned>& commands, bool allowed) {
    vector<nv::bytes>* all = policies.messageArrayRef(STD_OBJS);
    for (unsigned command : commands) {
        nv::message policy;
        policy.setU32(STD_ID, command);
        policy.setBool(2, allowed);
        all->push_back({});
        policy.flatten(all->back());
    }
}

static void allowCommands(nv::message& policies, const Section& section) {
    if (section.kind == Section::item) {
        allowCommands(policies, {CMD_GET});
        allowCommands(policies, {CMD_SET}, !section.readOnly);
    } else {
        allowCommands(policies, {CMD_GETALL, CMD_GETOBJ});
        allowCommands(policies, {CMD_SETOBJ, CMD_ADDOBJ, CMD_REMOVEOBJ}, !section.readOnly);
        if (section.kind == Section::ordered) allowCommands(policies, {CMD_MOVEOBJ}, !section.readOnly);
    }
    allowCommands(policies, section.commands);
}

// What a request wants to store: all but the fields that only address it.
static nv::message valuesOf(const Request& request) {
    nv::message values = request.fields;
    for (unsigned field : {STD_ID, STD_NEXTID, STD_DETAILS}) values.eraseU32(field);
    return values;
}

Answer DemoRouter::answerFromObjects(const Request& request) {
    Section *list = objects.find(request.path, false), *item = objects.find(request.path, true);
    if (!list && !item) return {ERROR_NOTIMP};
    Answer answer;
    switch (request.command) {
    case CMD_GETPOLICIES:
        if (list) allowCommands(answer.fields, *list);
        if (item) allowCommands(answer.fields, *item);
        return answer;
    case CMD_SUBSCRIBE:
        subscriptions.push_back({&request.session, request.sender, request.path, request.fields});
        return answer;
    case CMD_UNSUBSCRIBE:
        for (unsigned i = subscriptions.size(); i-- > 0;)
            if (subscriptions[i].session == &request.session && subscriptions[i].subscriber == request.sender)
                subscriptions.erase(subscriptions.begin() + i);
        return answer;
    case CMD_GET:
        if (!item) break;
        answer.fields = item->get(itemID, getUptime()).fields;
        return answer;
    case CMD_SET:
        if (item) return edit(*item, itemID, request);
        break;
    }
    return list ? answerFromList(*list, request) : Answer{ERROR_NOTIMP};
}

Answer DemoRouter::answerFromList(Section& section, const Request& request) {
    const unsigned id = request.id();
    if (request.command == section.listCommand) return listObjects(section, request);
    if (request.command == CMD_ADDOBJ) {
        const unsigned added = section.newID();
        Answer answer = edit(section, added, request);
        if (!answer.error) answer.fields.setU32(STD_ID, added);
        return answer;
    }
    if (!section.has(id)) return {ERROR_UNKNOWNID};
    switch (request.command) {
    case CMD_GETOBJ: {
        const ObjectState object = section.get(id, getUptime());
        Answer answer{ERROR_OK, {}, object.fields};
        if (object.next != noID) answer.fields.setU32(STD_NEXTID, object.next);
        return answer;
    }
    case CMD_SETOBJ:
        return edit(section, id, request);
    case CMD_REMOVEOBJ:
        return store(section, id, {}, request);
    case CMD_MOVEOBJ: {
        ObjectState object = section.get(id);
        object.next = request.fields.getU32(STD_NEXTID, noID);
        return store(section, id, object, request);
    }
    }
    for (unsigned known : section.commands)
        if (known == request.command) return {};
    return {ERROR_NOTIMP};
}

// One page of the list. A request may name the first object of the page, a limit, and fields that all objects
// must have: the parent of a list within a list.
Answer DemoRouter::listObjects(Section& section, const Request& request) {
    const unsigned first = request.fields.getU32(STD_GETALLID, noID);
    const unsigned limit = request.fields.getU32(STD_LIMIT);
    if (first != noID && !section.has(first)) return {ERROR_UNKNOWNID};
    if (limit && section.size() > limit) return {ERROR_TOOMANY};
    nv::message wanted = request.fields;
    wanted.erase(0xfe0000, 0xff0000);

    Answer answer;
    answer.fields.setU32(STD_TOTAL, section.size());
    vector<nv::bytes>* page = answer.fields.messageArrayRef(STD_OBJS);
    unsigned bytes = 0, following = noID;
    section.visit(first, getUptime(), [&](unsigned id, const nv::message& object) {
        if (!object.includes(wanted)) return true;
        page->push_back({});
        object.flatten(page->back());
        bytes += page->back().size();
        if (page->size() <= pageSize && bytes <= largestPage) return true;
        page->erase(page->end() - 1);
        following = id;
        return false;
    });
    if (following != noID) answer.fields.setU32(STD_GETALLID, following);
    return answer;
}

Answer DemoRouter::edit(Section& section, unsigned id, const Request& request) {
    ObjectState object = section.get(id);
    if (!object.exists) object.next = request.fields.getU32(STD_NEXTID, noID);
    object.exists = true;
    object.fields.merge(valuesOf(request));
    for (unsigned secret : section.secrets) object.fields.eraseField(nv::stringType | secret);
    return store(section, id, object, request);
}

Answer DemoRouter::store(Section& section, unsigned id, const ObjectState& state, const Request& request) {
    if (section.readOnly) return {ERROR_NOTALLOWED};
    if (state.next == id || (state.next != noID && !section.has(state.next))) return {ERROR_UNKNOWNNEXTID};
    history->record(section, id, change(section, id, state), request.session.user);
    return {};
}
