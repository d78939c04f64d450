// The requests that every path with objects answers: reading, changing, subscribing.
#include "demo/router.h"

static constexpr unsigned largestPage = 60000; // bytes; a message holds 65535

// Adds one object per command. Refused commands are listed too, with false. Calls append to the
// same array, which is how listPolicies gathers several sections into one answer.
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

// Turns the section's kind and the access bits into its standard commands. Reading has no
// condition here; the other rights follow the same bits that isAllowed tests, so both must change
// together.
static void allowCommands(nv::message& policies, const Section& section, unsigned access) {
    const bool isEditable = access & Section::editable;
    if (section.kind == Section::item) {
        allowCommands(policies, {section.getCommand});
        allowCommands(policies, {section.setCommand}, isEditable);
    } else if (section.isList()) {
        allowCommands(policies, {section.listCommand, CMD_GETOBJ});
        allowCommands(policies, {CMD_SETOBJ}, isEditable);
        allowCommands(policies, {CMD_ADDOBJ}, access & Section::addable);
        allowCommands(policies, {CMD_REMOVEOBJ}, access & Section::removable);
        if (section.kind == Section::ordered) allowCommands(policies, {CMD_MOVEOBJ}, isEditable);
    }
}

// The values that a request wants to store: its fields, without those that name the object, its place in the
// list and the details to send.
static nv::message valuesOf(const Request& request) {
    // Works on a copy, because edit still reads STD_NEXTID from the request itself.
    nv::message values = request.fields;
    for (unsigned field : {STD_ID, STD_NEXTID, STD_DETAILS}) values.eraseU32(field);
    return values;
}

// The list of policies and the checks in edit and store both come here, so what is announced and
// what is enforced agree.
unsigned DemoRouter::accessTo(const Section& section, const Session& session) const {
    return may(session, writePolicy) ? section.access : unsigned(Section::readOnly);
}

Answer DemoRouter::listPolicies(const Request& request) {
    Answer answer;
    for (const Section* section : objects.findAll(request.path)) {
        allowCommands(answer.fields, *section, accessTo(*section, request.session));
        for (const Section::Command& command : section->commands)
            allowCommands(answer.fields, {command.number}, may(request.session, command.policy));
    }
    for (const Tool& tool : tools)
        if (tool.path == request.path) allowCommands(answer.fields, {tool.start, tool.poll, tool.cancel});
    return answer.fields.messageArraySize(STD_OBJS) ? answer : Answer{ERROR_NOTIMP};
}

Answer DemoRouter::answerFromObjects(const Request& request) {
    // Comes before the test for objects, because a path with only a tool still has policies to
    // list.
    if (request.command == CMD_GETPOLICIES) return listPolicies(request);
    if (objects.findAll(request.path).empty()) return {ERROR_NOTIMP};
    Answer answer;
    switch (request.command) {
    case CMD_SUBSCRIBE:
        subscriptions.push_back({&request.session, request.sender, request.path, request.fields});
        return answer;
    case CMD_UNSUBSCRIBE:
        // Runs from the back, so that erasing shifts only entries already looked at: if 1 and 2 of
        // four match, 2 goes first and 1 keeps its place. Repeated subscriptions go too.
        for (unsigned i = subscriptions.size(); i-- > 0;)
            if (subscriptions[i].session == &request.session && subscriptions[i].subscriber == request.sender)
                subscriptions.erase(subscriptions.begin() + i);
        return answer;
    }
    Section* section = objects.findFor(request.path, request.command);
    if (!section) return {ERROR_NOTIMP};
    // The section's own commands come before the standard ones, and the policy before the id, so a
    // user without the right isn't told which ids exist. A request without an id passes, for
    // commands on the whole list.
    if (const Section::Command* command = section->findCommand(request.command)) {
        if (!may(request.session, command->policy)) return {ERROR_NOTALLOWED};
        if (section->isList() && request.id() != noID && !section->has(request.id()))
            return {ERROR_UNKNOWNID};
        return command->run ? command->run(*this, *section, request) : answer;
    }
    if (section->isList()) return answerFromList(*section, request);
    if (request.command == section->setCommand) return edit(*section, itemID, request);
    answer.fields = section->get(itemID, getUptime()).fields;
    return answer;
}

Answer DemoRouter::answerFromList(Section& section, const Request& request) {
    const unsigned id = request.id();
    if (request.command == section.listCommand) {
        for (Subscription& subscription : subscriptions)
            if (subscription.session == &request.session && subscription.subscriber == request.sender)
                subscription.listed = &section;
        return listObjects(section, request);
    }
    if (request.command == CMD_ADDOBJ) {
        // The id is new, so edit finds no object under it and isAllowed asks for the right to add
        // instead of the right to edit.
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
        // A dynamic object can't be removed by a user, except from lists that allow nothing but removing
        // (such as the connections).
        if (section.access != Section::removable && section.get(id).fields.getBool(STD_DYNAMIC))
            return {ERROR_FAILED, "cannot remove a dynamic " + section.name};
        // The empty state means that no object shall be left, for which isAllowed asks the right
        // to remove.
        return store(section, id, {}, request);
    case CMD_MOVEOBJ: {
        ObjectState object = section.get(id);
        object.next = request.fields.getU32(STD_NEXTID, noID);
        return store(section, id, object, request);
    }
    }
    return {ERROR_NOTIMP};
}

// A filter names a network, with the same field numbers that the objects use. An object passes if its network
// equals the filter's or, with the operator `inside`, lies within it.
static bool passes(const Section& section, const nv::message& object, const vector<nv::message>& filters) {
    constexpr unsigned operatorField = 0xfe0017, inside = 6;
    const unsigned address = object.getU32(section.addressField), mask = object.getU32(section.maskField);
    return std::ranges::all_of(filters, [&](const nv::message& filter) {
        const unsigned wantedMask = filter.getU32(section.maskField);
        const unsigned compared = filter.getU32(operatorField) == inside ? mask & wantedMask : mask;
        return compared == wantedMask && (address & wantedMask) == filter.getU32(section.addressField);
    });
}

static unsigned countPassing(Section& section, const vector<nv::message>& filters, unsigned uptime) {
    if (filters.empty()) return section.size();
    unsigned count = 0;
    section.visit(noID, uptime, [&](unsigned, const nv::message& object) {
        count += passes(section, object, filters);
        return true;
    });
    return count;
}

// One page of the list. A request may name the first object of the page, a limit, filters, and field values
// that every listed object must have, such as the id of their parent.
Answer DemoRouter::listObjects(Section& section, const Request& request) {
    const unsigned first = request.fields.getU32(STD_GETALLID, noID);
    const unsigned limit = request.fields.getU32(STD_LIMIT);
    // Only a first page renews the list. Doing so between pages could take away the object at
    // which the next page starts.
    if (first == noID && section.renew) section.renew(*this, section);
    if (first != noID && !section.has(first)) return {ERROR_UNKNOWNID};
    vector<nv::message> filters;
    for (const nv::bytes& flat : *request.fields.findMessageArray(STD_FILTERS))
        if (section.addressField) filters.push_back(nv::message(flat));
    if (limit && countPassing(section, filters, getUptime()) > limit) return {ERROR_TOOMANY};
    nv::message wanted = request.fields;
    wanted.erase(0xfe0000, 0xff0000);

    Answer answer;
    answer.fields.setU32(STD_TOTAL, section.size());
    vector<nv::bytes>* page = answer.fields.messageArrayRef(STD_OBJS);
    unsigned bytes = 0, following = noID;
    // The callback returns true to go on and false to stop. An object's size is known only after
    // flattening, so it is added first and taken out again if it doesn't fit. With flattened sizes
    // of 20000, two make 40004 bytes and a third 60006, so the third's id starts the next page.
    section.visit(first, getUptime(), [&](unsigned id, const nv::message& object) {
        if (!object.includes(wanted) || !passes(section, object, filters)) return true;
        page->push_back({});
        object.flatten(page->back());
        bytes += 2 + page->back().size(); // its length and itself
        // The first object stays even if it is too large, or the client would be sent back to the
        // same id for ever.
        if (page->size() == 1 || (page->size() <= pageSize && bytes <= largestPage)) return true;
        page->erase(page->end() - 1);
        following = id;
        return false;
    });
    if (following != noID) answer.fields.setU32(STD_GETALLID, following);
    return answer;
}

// Picks the right by what would change: no object wanted means removing, an existing object or an
// item means editing, and an unknown id in a list means adding.
static bool isAllowed(const Section& section, unsigned access, unsigned id, const ObjectState& wanted) {
    if (!wanted.exists) return access & Section::removable;
    return access & (section.has(id) || !section.isList() ? Section::editable : Section::addable);
}

Answer DemoRouter::edit(Section& section, unsigned id, const Request& request) {
    ObjectState object = section.get(id);
    // Only a new object takes its place from the request; an existing one keeps its place until
    // CMD_MOVEOBJ.
    if (!object.exists) object.next = request.fields.getU32(STD_NEXTID, noID);
    object.exists = true;
    object.fields.merge(valuesOf(request));
    // Asked before accept, so that accept doesn't run for a refused request. store asks again,
    // because removing and moving reach it without passing here.
    if (!isAllowed(section, accessTo(section, request.session), id, object)) return {ERROR_NOTALLOWED};
    if (section.accept)
        if (const Answer verdict = section.accept(*this, section, id, object.fields); verdict.error)
            return verdict;
    // Comes after accept, which may need to see the secrets, and before store, so that they aren't
    // kept with the object.
    for (unsigned secret : section.secrets) object.fields.eraseField(nv::stringType | secret);
    return store(section, id, object, request);
}

Answer DemoRouter::store(Section& section, unsigned id, const ObjectState& state, const Request& request) {
    if (!isAllowed(section, accessTo(section, request.session), id, state)) return {ERROR_NOTALLOWED};
    // An object can't stand before itself, and a named successor must exist; noID stands for the
    // end of the list.
    if (state.next == id || (state.next != noID && !section.has(state.next))) return {ERROR_UNKNOWNNEXTID};
    // The change takes place while the arguments are worked out; the history then records what
    // change returns, together with the user.
    history->record(section, id, change(section, id, state), request.session.user);
    return {};
}
