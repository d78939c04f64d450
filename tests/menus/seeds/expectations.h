#pragma once

#include <algorithm>
#include <deque>

#include "tests/menus/seeds/things.h"
#include "wtk/window/iwindow.h"

// The seeded user's own books: what he has typed and saved, and what the router has answered. They are kept
// from his deeds and from the messages on the link alone. A save is known by its number on the link.
namespace things {

inline constexpr const char* editable[] = {"Name",   "Size",   "Limited", "Port",  "Servers",
                                           "Action", "Prefix", "Target",  "Rate",  "Timeout",
                                           "Mode",   "Peer",   "Extra",   "Weight"};

// Fields that are grey, in a closed section or on a hidden page, unless another field has this value.
inline const std::map<Text, std::pair<Text, Text>> switchOf = {{"Port", {"Limited", "yes"}},
                                                               {"Weight", {"Extra", "yes"}},
                                                               {"Prefix", {"Action", "jump"}},
                                                               {"Target", {"Action", "jump"}},
                                                               {"Rate", {"Action", "limit"}}};

inline bool isOn(const Text& field, const Values& form) {
    const auto found = switchOf.find(field);
    return found == switchOf.end() || form.at(found->second.first) == found->second.second;
}

// What the user knows of one object, and so what he may expect.
struct Thing {
    struct Edit {
        Text value;
        unsigned save = 0;    // the last one that carried it
        bool mayGo = false;   // he has answered No, or saved while its field was switched off
        unsigned dropper = 0; // the save for which he answered No
    };
    struct Save {
        unsigned number;
        Values carried, meant;
        Values before; // what the save before it carried, if that one was not answered yet
    };

    unsigned id;                      // noID: a new one
    Values accepted = {};             // as far as the router's answers have arrived
    std::deque<Save> unanswered = {}; // oldest first

    Reference<IWindow> form = {}, commentEditor = {};
    std::map<Text, Edit> edits = {};
    unsigned lastFormSave = 0;
    bool awaitsSave = false; // he has applied something new, and nothing was sent yet
    bool pressedOK = false;
    Text comment = {}; // in its editor

    // Saves that are asked for while the add is unanswered all leave with its answer.
    static constexpr unsigned afterAdd = noID; // stands for their number until then
    Values meantAfterAdd = {}, lastSent = {};
    bool isJustAdded = false, isRemoved = false;
    bool isBeingAdded() const { return id == noID && !unanswered.empty(); }

    const Text& latest(const Text& field) {
        return unanswered.empty() || !unanswered.back().carried.contains(field)
                   ? accepted[field]
                   : unanswered.back().carried[field];
    }
    Values shown() {
        Values form;
        for (const Text field : editable)
            form[field] = edits.contains(field) ? edits[field].value : latest(field);
        return form;
    }
    // As every save may, also a save that the client refuses itself, and that therefore never shows on the
    // link.
    void giveUpSwitchedOffEdits() {
        const Values form = shown();
        for (auto& [field, edit] : edits) edit.mayGo |= !isOn(field, form);
    }
    bool isCurrent(const Text& field, const Text& value) {
        return accepted[field] == value || std::ranges::any_of(unanswered, [&](const Save& save) {
                   return save.carried.contains(field) && save.carried.at(field) == value;
               });
    }
};

} // namespace things
