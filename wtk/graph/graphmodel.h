#pragma once

#include "base/iconvertor.h"
#include "base/string.h"
#include "base/vector.h"
#include "wtk/drawing/geometry.h"

// What a graph draws: curves of values over time, in seconds of the router's uptime. A model tells nobody
// that it has changed; whoever feeds it invalidates the graph.

constexpr unsigned long long noValue = ~0ull; // nothing came for that second

// Add-ons implement these two, so the operations keep their order.
class IGraphModel : public virtual IBase {
public:
    virtual unsigned getCurveCount() = 0;
    virtual Rect getRange() = 0; // from the first time (left) to one past the last (right)
    virtual unsigned long long getMaxValue() = 0;
    virtual void setSpan(unsigned steps) = 0; // how many times the viewer can show
    virtual unsigned long long getValue(unsigned curve, unsigned time) = 0; // of a time within the range
    virtual string valueToText(unsigned long long value) = 0;
    virtual string timeToText(unsigned time) = 0; // on the local clock
};

class IWritableGraphModel : public IGraphModel {
public:
    virtual void setValue(unsigned curve, unsigned time, unsigned long long value) = 0;
};

// Keeps the last five minutes, or as much as the viewer can show. A value before them, or a whole window
// ahead, begins anew. One at a time that no uptime reaches, such as the mark for "never", is dropped.
IWritableGraphModel* createSlidingGraphModel(unsigned curves, IConvertor* convertor);

// A view of rows that somebody else owns and fills; each is a time and a value for every curve. The times of
// its range are the numbers of the rows. `base` is added to each value that is drawn, and is not in its text.
// A `fixedMax` of 0 means the largest value.
IWritableGraphModel* createArrayGraphModel(const vector<unsigned>* rows, unsigned curves,
                                           IConvertor* convertor, unsigned base, unsigned fixedMax);
