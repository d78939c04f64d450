#pragma once

#include "base/ienum.h"
#include "base/listeners.h"
#include "ui/table/ifilterbar.h"

// What the combo boxes of the filter bar choose from. What is not offered gets an empty name, so that a box
// with nothing to choose is blank.

class ChangingChoices : public IEnum, public IEventSource {
public:
    IEventSource* getEventSource() override { return this; }
    void addListener(EventListener* listener) override { listeners.add(listener); }
    void removeListener(EventListener* listener) override { listeners.remove(listener); }

    void announceChange();

private:
    Listeners listeners;
};

// The columns that can be filtered by just now, by their index. A secret one is not among them while
// passwords are hidden: who may not see a value must not find it out letter by letter.
class ColumnList : public ChangingChoices {
public:
    explicit ColumnList(const FilterBarOwner& table) : table(table) {}

    void values(vector<unsigned>& out) override;
    bool name(unsigned index, string* out) override;

    const ColumnRecord* find(unsigned index) const; // null unless it is offered
    void setSourceFiltersOnly(bool only);

private:
    const FilterBarOwner& table; // outlives its windows
    bool sourceFiltersOnly = false;
};

bool isSecret(const ColumnRecord& column);

// The operators of one filter.
class OperatorList : public ChangingChoices {
public:
    void values(vector<unsigned>& out) override { out = operators; }
    bool name(unsigned op, string* out) override;

    void setFilter(IFilter* filterOrNull);

private:
    vector<unsigned> operators;
};
