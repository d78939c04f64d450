#include "gen/type/cquery.h"

#include <vector>

#include "api/object/iobject.h"
#include "api/owners/iobjectquery.h"
#include "gen/type/formcheck.h"
#include "gen/type/views.h"
#include "ui/objwin/windows.h"
#include "ui/tablepane/itablepane.h"
#include "values/convertors/enums.h"
#include "wtk/winmgr/provider.h"

namespace {

// The queries that windows can show. Whoever adds a query removes it again before releasing it.
std::vector<IObjectQuery*>& shownQueries() {
    static auto& queries = *new std::vector<IObjectQuery*>;
    return queries;
}

// Makes the window for "New Window", with a query of its own that runs apart from all others.
class QueryWindowProducer : public IWindowProducer {
public:
    explicit QueryWindowProducer(CQuery* type) : type(type), query(type->createQuery()) {
        shownQueries().push_back(query);
    }
    ~QueryWindowProducer() override {
        std::erase(shownQueries(), query.get());
        query->close();
    }

    IBase* createWindow() override { return type->createWindow(query); }
    IBase* createWindow(void*) override { return nullptr; }
    string getType() override { return name2key(type->typeName); }
    string getSubtype() override { return {}; }
    unsigned getID() override { return id; }

private:
    static inline unsigned lastID = 0;

    CQuery* const type;
    const Reference<IObjectQuery> query;
    const unsigned id = ++lastID;
};

class QueryProvider : public IObjectProvider {
public:
    explicit QueryProvider(CQuery* type) : type(type) {}

    void provide(const string&, unsigned, IObjectConsumer* consumer) override {
        const Reference<IWindowProducer> producer = new QueryWindowProducer(type);
        consumer->consume(producer);
    }

private:
    CQuery* const type;
};

} // namespace

CQuery& cquery(const char* name) { return declareType<CQuery>(name); }

CQuery::CQuery() : results(&cmap()), statusType(&ctype()) { results->readOnly = true; }
CQuery::~CQuery() { std::erase(shownQueries(), query.get()); }

IObjectQuery* findQueryOf(IGenericMap* results) {
    for (IObjectQuery* query : shownQueries())
        if (query->getResultMap() == results) return query;
    return nullptr;
}

void CQuery::realize() {
    titleAfterType();
    CType::realize();
    for (CType* part : {static_cast<CType*>(results), statusType}) {
        part->routerPath = routerPath;
        part->realize();
    }
    checkForm(FormWindow::object, {this, statusType});
}

void CQuery::init() {
    std::erase(shownQueries(), query.get());
    query = createQuery();
    shownQueries().push_back(query);
    if (!typeName) return;
    provider = new QueryProvider(this);
    registerProvider(name2key(typeName), provider);
}

IObjectQuery* CQuery::createQuery() {
    check(routerPath);
    IObjectQuery* made = createObjectQuery(create(), results->getFactory(), statusType->create(), routerPath,
                                           orderedResults, queryArgument);
    made->setStartCommand(startCommand, true);
    made->setCancelCommand(cancelCommand, true);
    made->setRefresh(pollPeriod, pollArgument);
    return made;
}

IObjectQuery* CQuery::getObjectQuery() const { return query; }

IObject* CQuery::getObject(bool) { return query ? query->getArguments() : nullptr; }

IObject* CQuery::findObject(unsigned id) { return query ? query->getResultMap()->find(id) : nullptr; }

// Windows

void CQuery::fillTable(ITablePane* pane) {
    if (!noTable) addOpenButton(pane);
}

IBase* CQuery::open(bool) { return noTable ? nullptr : createWindow(query); }

IBase* CQuery::createWindow(IObject*, bool) { return createWindow(query); }

IBase* CQuery::createWindow(IObjectQuery* shown) {
    if (!shown) return nullptr;
    ObjectPaneWindow* window = createQueryWindow(shown, paneColumns, noCloseButton, resultsFlag);
    addViews(window, shown->getArguments(), false);

    ITablePane* table = castTo<ITablePane>(window);
    table->setHierarchical(treeResults);
    results->addColumns(table);

    window->setObject(shown->getSubject());
    statusType->addViews(window, shown->getSubject(), false);

    auto openAnother = [this](IEvent*) {
        const Reference<IWindowProducer> producer = new QueryWindowProducer(this);
        openWindow(producer, nullptr);
    };
    if (typeName) window->addButton(bindFunction(openAnother), "New Window", 0);
    window->reload();
    return window;
}
