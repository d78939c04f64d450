#pragma once

class CType;
class CTypeService;
class IService;
class Predicate;

// Declares a menu: its entry in the launcher, its window's title, and the types that the window shows. A
// CService is only a handle for building; the service that it builds stays for good.
//
// If the first type is a table, the window has a tab for each table, and each other type becomes a button on
// the tab of the table declared before it. Otherwise the window is the first type's own, with a button for
// each of the other types.
class CService {
public:
    // With a null `entry` the menu isn't in the launcher. Entries with a smaller `order` come first there.
    CService(const char* entry, const char* title, unsigned order);
    CService(const char* group, const char* entry, const char* title, unsigned order);

    CService& add(CType& type);         // also realizes the type
    CService& on(Predicate* predicate); // the menu exists only on routers where it holds
    CService& oninit(void (*hook)());   // runs before the login, after the init() of the menu's types
    CService& onstart(void (*hook)());  // runs after the login, after the start() of the menu's types
    CService& nonpublic();              // not in the launcher, but links still find the menu by its entry

    IService* service();

private:
    CTypeService* const built;
};

// The first service that was declared with this group and entry, or null. The group may be null.
CTypeService* getService(const char* group, const char* entry);
void disableService(const char* group, const char* entry); // so that another service can take its place
