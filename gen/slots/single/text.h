#pragma once

#include "gen/slots/kit/valueslot.h"

// Fields that hold text. With named values the editor suggests them, and still takes any text.

class SString : public AValueSlot<string> {
public:
    SString& id(nv::string_id field); // noID: the text stays in the client
    void setDefault(const char* text) { def = text; }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    int getFieldWidth() override { return fieldWidth; }

    string def;                               // the text of a new record
    unsigned minLen = 0, maxLen = 0xFFFFFFFF; // in bytes
    unsigned char fieldWidth = 0;             // in characters; 0: the editor's usual width
    bool loginDefault = false;                // a new record has the user's name in place of `def`

protected:
    string initial() override;
};

SString& sstring(const char* name = nullptr);
SString& ssecret(const char* name = nullptr);  // masked while passwords are hidden
SString& sscript(const char* name = nullptr);  // in a large editor
SString& sversion(const char* name = nullptr); // sorted by version

// Always masked. It has no column, and no row in a read-only window.
class SPassword : public SString {
public:
    SPassword& id(nv::string_id field) { return static_cast<SPassword&>(SString::id(field)); }

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    using SString::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    IColumn* createColumn() override { return nullptr; }

    bool untilAdded = false; // sent with a new object only, and erased once the router has added the object
    bool whileAskedFor = false; // sent only while the slot's condition holds, and erased when that fails

private:
    Slot* state = nullptr; // what addPasswordState has returned; may be null
};

SPassword& spassword(const char* name = nullptr);

class SMultilineString : public SString {
public:
    SMultilineString& id(nv::string_id field) { return static_cast<SMultilineString&>(SString::id(field)); }

    using SString::createView;
    IView* createView(void* record, bool readOnlyWindow) override;

    unsigned lines = 1;
};

SMultilineString& smultilineString(const char* name = nullptr);

// Several texts shown as one text, which can't be edited.
class SStringArray : public AValueSlot<vector<string>> {
public:
    SStringArray& id(nv::string_array_id field);
    SStringArray& view(unsigned characters, unsigned lines);

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    int getFieldWidth() override { return viewWidth; }

    unsigned viewWidth = 0, viewHeight = 0; // in characters and lines, as given to view()
};

SStringArray& sstringArray(const char* name = nullptr);
