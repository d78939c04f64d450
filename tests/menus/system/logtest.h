/*
 * Lets a test speak for the router to a real log store. A test calls start() or fill() first,
 * because notify() needs the subscriber that start() reads from the subscription. Entries,
 * removals and pages are built as the messages that the store would receive.
 */
#pragma once

#include "demo/sample.h"
#include "menus/system/logstore.h"
#include "tests/api/router.h"
#include "tests/print.h"
#include "tests/wtk/windowtest.h"

// A log store, and a router that says what the test wants when the test wants it.
class LogTest : public WindowTest {
protected:
    using Entries = std::vector<nv::message>;

    static nv::message entry(unsigned id, const string& text, const vector<unsigned>& topics = {},
                             const string& log = "memory") {
        using namespace sample;
        return Fields{sample::id(id), Text{2}(log), Text{3}(text), Numbers{4}(topics)};
    }
    static nv::message gone(unsigned id) {
        return sample::Fields{sample::id(id), sample::Number{STD_DEAD}(1)};
    }
    static nv::message page(const Entries& entries, unsigned next = noID) {
        nv::message fields;
        // The array is put into the message first and filled in place, one flattened entry per
        // element.
        vector<nv::bytes>& all = *fields.messageArrayRef(STD_OBJS) = vector<nv::bytes>(entries.size());
        for (unsigned i = 0; i < all.size(); ++i) entries[i].flatten(all[i]);
        // Without this id the page is the last one.
        if (next != noID) fields.setU32(STD_GETALLID, next);
        return fields;
    }

    nv::message start() { // answers the first fetch
        store.startFollowing();
        subscriber = router.take(CMD_SUBSCRIBE, {3, 4}).getU32Array(SYS_FROM);
        return takeFetch();
    }
    nv::message takeFetch() { return router.take(CMD_GETALL, {3, 4}); }
    void fill(const Entries& entries) { router.reply(start(), page(entries)); }
    void notify(const Entries& entries) { router.notify(subscriber, page(entries)); }

    // Declared before the store, so the router is constructed first and destroyed last.
    Router router;
    vector<unsigned> subscriber;
    LogStore store;
};
