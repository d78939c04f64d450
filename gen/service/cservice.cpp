/*
 * Hands each step of a menu's declaration to a CTypeService. The steps return the handle, so that
 * calls can be chained.
 */
#include "gen/service/cservice.h"

#include "gen/service/typeservice.h"

CService::CService(const char* entry, const char* title, unsigned order)
    : CService(nullptr, entry, title, order) {}

// The new service enters itself in the list of declared services, which holds a reference to it.
CService::CService(const char* group, const char* entry, const char* title, unsigned order)
    : built(new CTypeService(group, entry, title, order)) {}

CService& CService::add(CType& type) {
    built->addType(&type);
    return *this;
}

CService& CService::on(Predicate* predicate) {
    // There is room for one predicate; a second call replaces the first.
    built->predicate = predicate;
    return *this;
}

CService& CService::oninit(void (*hook)()) {
    built->initHook = hook;
    return *this;
}

CService& CService::onstart(void (*hook)()) {
    built->startHook = hook;
    return *this;
}

CService& CService::nonpublic() {
    built->setNonpublic();
    return *this;
}

IService* CService::service() { return built; }
