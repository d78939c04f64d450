#pragma once

#include "base/iconvertor.h"
#include "base/string.h"
#include "base/vector.h"
#include "wtk/drawing/geometry.h"

// What a graph draws: curves of values over time, in seconds of the router's uptime. A model tells nobody
// that it has changed; whoever feeds it invalidates the graph.

constexpr unsigned long long noValue = ~0ull; // no value came for that second

// Add-ons implement these two interfaces, so the operations keep their order.
class IGraphModel : public virtual IBase {
public:
    virtual unsigned getCurveCount() = 0;
    virtual Rect getRange() = 0; // from the first time (left) to one past the last (right)
    virtual unsigned long long getMaxValue() = 0;
    virtual void setSpan(unsigned steps) = 0; // how many time steps the graph has room for
    virtual unsigned long long getValue(unsigned curve, unsigned time) = 0; // of a time within the range
    virtual string valueToText(unsigned long long value) = 0;
    virtual string timeToText(unsigned time) = 0; // on the local clock
};

class IWritableGraphModel : public IGraphModel {
public:
    virtual void setValue(unsigned curve, unsigned time, unsigned long long value) = 0;
};

// Keeps the last five minutes, or as many seconds as the graph can show if that is more. A value whose time
// lies before the kept range, or that range's full length beyond it, drops all older values. A value whose
// time no uptime reaches, such as the mark for "never", is ignored.
IWritableGraphModel* createSlidingGraphModel(unsigned curves, IConvertor* convertor);

// A read-only view of rows that the caller owns and fills; each row is a time and then a value for every
// curve. What the interface calls a time is here the index of a row. `base` is added to each value for
// drawing, but not in the value's text. With a `fixedMax` of 0 the largest value is the maximum.
IWritableGraphModel* createArrayGraphModel(const vector<unsigned>* rows, unsigned curves,
                                           IConvertor* convertor, unsigned base, unsigned fixedMax);
