#include "wtk/graph/graphmodel.h"

#include <climits>
#include <ctime>

#include "base/client.h"
#include "base/reference.h"

// A sample that was stored before the router's last start has an uptime below 0.
static string clockText(unsigned uptime, const char* format) {
    const std::time_t time = std::time(nullptr) + int(uptime - getUptime());
    std::tm local;
    char text[128];
    tzset(); // the user may have gone to another time zone
    if (!localtime_r(&time, &local)) return {};
    return {text, unsigned(std::strftime(text, sizeof text, format, &local))};
}

namespace {

class SlidingGraphModel : public IWritableGraphModel {
public:
    SlidingGraphModel(unsigned curveCount, IConvertor* convertor)
        : curves(curveCount), convertor(convertor) {}

    unsigned getCurveCount() override { return curves.size(); }
    Rect getRange() override { return {int(start), 0, int(start + getLength()), 0}; }
    unsigned long long getMaxValue() override;
    void setSpan(unsigned steps) override;
    unsigned long long getValue(unsigned curve, unsigned time) override {
        return curves[curve][time - start];
    }
    string valueToText(unsigned long long value) override { return convertor->toString(&value); }
    string timeToText(unsigned time) override { return clockText(time, "%H:%M:%S"); }
    void setValue(unsigned curve, unsigned time, unsigned long long value) override;

private:
    using Curve = vector<unsigned long long>;

    unsigned getLength() const { return curves.empty() ? 0 : curves[0].size(); }
    unsigned getMostKept() const { return std::max(300u, span); }
    void dropOldest(unsigned count);
    void advanceTo(unsigned time);

    vector<Curve> curves; // all of one length
    unsigned start = 0;   // the time of their first values
    unsigned span = 300;
    const Reference<IConvertor> convertor;
};

unsigned long long SlidingGraphModel::getMaxValue() {
    unsigned long long largest = 0;
    for (const Curve& curve : curves)
        for (const unsigned long long value : curve)
            if (value != noValue) largest = std::max(largest, value);
    return largest;
}

void SlidingGraphModel::setSpan(unsigned steps) {
    span = steps;
    if (getLength() > getMostKept()) dropOldest(getLength() - getMostKept());
}

void SlidingGraphModel::dropOldest(unsigned count) {
    for (Curve& curve : curves) curve.erase(curve.begin(), curve.begin() + count);
    start += count;
}

// Makes room for a value at `time`. A time before `start` wraps around in the unsigned subtraction, so it
// counts as far ahead and empties the curves.
void SlidingGraphModel::advanceTo(unsigned time) {
    const unsigned place = time - start;
    if (place >= getMostKept()) dropOldest(std::min(place - getMostKept() + 1, getLength()));
    if (!getLength()) start = time;
    for (Curve& curve : curves) curve.resize(std::max(curve.size(), time - start + 1), noValue);
}

void SlidingGraphModel::setValue(unsigned curve, unsigned time, unsigned long long value) {
    if (time >= INT_MAX) return; // getRange could not express such a time in an int
    advanceTo(time);
    curves[curve][time - start] = value;
}

class ArrayGraphModel : public IWritableGraphModel {
public:
    ArrayGraphModel(const vector<unsigned>* rows, unsigned curves, IConvertor* convertor, unsigned base,
                    unsigned fixedMax)
        : rows(rows), curves(curves), convertor(convertor), base(base), fixedMax(fixedMax) {}

    unsigned getCurveCount() override { return curves; }
    Rect getRange() override { return {0, 0, int(getRowCount()), 0}; }
    unsigned long long getMaxValue() override;
    void setSpan(unsigned) override {}
    unsigned long long getValue(unsigned curve, unsigned row) override {
        return getEntry(row, curve + 1) + base;
    }
    string valueToText(unsigned long long value) override {
        const unsigned stored = unsigned(value) - base;
        return convertor->toString(&stored);
    }
    string timeToText(unsigned row) override { return clockText(getEntry(row, 0), "%b/%d/%Y %H:%M:%S"); }
    void setValue(unsigned, unsigned, unsigned long long) override {}

private:
    unsigned getRowCount() const { return rows->size() / (curves + 1); }
    unsigned getEntry(unsigned row, unsigned column) const { return (*rows)[row * (curves + 1) + column]; }

    const vector<unsigned>* rows; // belongs to the model's creator, and outlives the model
    const unsigned curves;
    const Reference<IConvertor> convertor;
    const unsigned base;
    const unsigned fixedMax;
};

unsigned long long ArrayGraphModel::getMaxValue() {
    if (fixedMax) return fixedMax;
    unsigned long long largest = 0;
    for (unsigned row = 0; row < getRowCount(); ++row)
        for (unsigned curve = 0; curve < curves; ++curve) largest = std::max(largest, getValue(curve, row));
    return largest;
}

} // namespace

IWritableGraphModel* createSlidingGraphModel(unsigned curves, IConvertor* convertor) {
    return new SlidingGraphModel(curves, convertor);
}

IWritableGraphModel* createArrayGraphModel(const vector<unsigned>* rows, unsigned curves,
                                           IConvertor* convertor, unsigned base, unsigned fixedMax) {
    return new ArrayGraphModel(rows, curves, convertor, base, fixedMax);
}
