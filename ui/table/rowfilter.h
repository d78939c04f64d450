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
            return tested && passes(condition, tested);
        });
    }

private:
    // A cell may be empty although its column has a value there: one condition may stand within another. The
    // texts are slow, so they are asked for last.
    static bool passes(const FilterCondition& condition, IObject* tested) {
        IColumn* const column = condition.column;
        const bool mayBeAbsent = column && !column->alwaysHasValue();
        if (mayBeAbsent && !column->hasValue(tested)) return condition.passesAbsent;
        const bool holds = condition.predicate->test(tested);
        if (!mayBeAbsent || holds == condition.passesAbsent) return holds;
        return column->getText(tested).empty() ? condition.passesAbsent : holds;
    }
};
