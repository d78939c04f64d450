#pragma once

#include "api/services.h"
#include "base/reference.h"
#include "base/vector.h"

class CType;
class ObjectPaneWindow;
class Predicate;

// The service of a declared menu (cservice.h). It calls init() and start() of the menu's types, puts the
// entry into the launcher and makes the window. Saved windows find the service by a key made from its title.
class CTypeService : public IService {
public:
    CTypeService(const char* group, const char* entry, const char* title, unsigned order);

    IBase* createWindow() override;
    using IService::createWindow;
    string getName() override { return key; }
    void init() override;
    void start() override;
    IWindowProducer* getProducer(const string& name) override;

    virtual void addType(CType* type);
    virtual void disable() { disabled = true; }
    virtual CType* findType(const char* name); // null for none
    virtual void setNonpublic() { nonpublic = true; }

    // The producer through which the launcher or a button opens the type's own window, or null.
    IWindowProducer* findProducer(CType* type);
    const vector<CType*>& getTypes() const { return types; }
    bool isEntry(const char* ofGroup, const char* named) const;

    const char* const group; // in the launcher; either may be null
    const char* const entry;

private:
    friend class CService;

    static string freeKey(const char* title);
    bool exists() const;
    void addEntry();
    IBase* createTables();
    void addButtons(ObjectPaneWindow* window, unsigned firstType);

    const char* const title;
    const unsigned order;
    const string key;
    vector<CType*> types;
    vector<Reference<IWindowProducer>> producers; // indexed like `types`; null unless a button opens the type
    Predicate* predicate = nullptr;
    void (*initHook)() = nullptr;
    void (*startHook)() = nullptr;
    bool disabled = false;
    bool nonpublic = false;
};
