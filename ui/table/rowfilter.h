#pragma once

#include "ui/table/ifilterbar.h"
#include "ui/table/itable.h"
#include "ui/table/rowsources.h"

// Which objects of the primary source get a row: those that pass the owner's test and all of the user's
// conditions.
struct RowFilter {
    ITable::RowTest ownersTest = nullptr;
    void *first = nullptr, *second = nullptr; // passed to ownersTest
    vector<FilterCondition> conditions;

    bool passes(const RowSources& sources, IObject* item, unsigned key) const {
        if (ownersTest && !ownersTest(item, first, second)) return false;
        return std::ranges::all_of(conditions, [&](const FilterCondition& condition) {
            IObject* const tested = condition.sourceIndex ? sources.find(condition.sourceIndex, key) : item;
            if (!tested) return false;
            const bool isAbsent = condition.column && !condition.column->hasValue(tested);
            return isAbsent ? condition.passesAbsent : condition.predicate->test(tested);
        });
    }
};
