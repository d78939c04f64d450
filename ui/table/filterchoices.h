#pragma once

#include "base/ienum.h"
#include "base/listeners.h"
#include "ui/table/ifilterbar.h"

// The lists for the combo boxes of the filter bar. A value that is not offered gets an empty name, so that a
// box with nothing to choose is blank.

class ChangingChoices : public IEnum, public IEventSource {
public:
    IEventSource* getEventSource() override { return this; }
    void addListener(EventListener* listener) override { listeners.add(listener); }
    void removeListener(EventListener* listener) override { listeners.remove(listener); }

    void announceChange();

private:
    Listeners listeners;
};

// The indexes of the columns that can be filtered by at present. Secret columns are left out while passwords
// are hidden, or a user could find out a hidden value letter by letter.
class ColumnList : public ChangingChoices {
public:
    explicit ColumnList(const FilterBarOwner& table) : table(table) {}

    void values(vector<unsigned>& out) override;
    bool name(unsigned index, string* out) override;

    const ColumnRecord* find(unsigned index) const; // null unless it is offered
    void setSourceFiltersOnly(bool only);

private:
    const FilterBarOwner& table; // outlives the filter bar, which is its child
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
