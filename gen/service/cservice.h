#pragma once

class CType;
class CTypeService;
class IService;
class Predicate;

// Declares a menu: its entry in the launcher, its window's title, and the types that the window shows. It is
// only a handle; the service that it builds stays for good.
//
// If the first type is a table, the window has a tab for each table and a button for each other type, on the
// tab before it. Otherwise it is the first type's own window, with a button for each of the others.
class CService {
public:
    // A null entry: none in the launcher. Of the entries there, those with a smaller order come first.
    CService(const char* entry, const char* title, unsigned order);
    CService(const char* group, const char* entry, const char* title, unsigned order);

    CService& add(CType& type);         // and realizes it
    CService& on(Predicate* predicate); // the menu exists only on routers where it holds
    CService& oninit(void (*hook)());   // before the login, after its types were prepared
    CService& onstart(void (*hook)());  // after the login, after they were started
    CService& nonpublic();              // no entry, but links still find it by that name

    IService* service();

private:
    CTypeService* const built;
};

// The first service that was declared with this group, which may be null, and this entry. Null for none.
CTypeService* getService(const char* group, const char* entry);
void disableService(const char* group, const char* entry); // for who declares another in its place
