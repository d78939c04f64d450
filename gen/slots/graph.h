#pragma once

#include "gen/type/slot.h"

struct Color;

struct GraphCurve {
    const char* name;
    Slot* slot;
    const char* timeName = nullptr;
    Slot* time = nullptr; // none: a sample is of the moment in which it comes
    bool wide = false;    // its value has 64 bits
};

// Curves over time, in one of three forms.
// - Live: each time the form loads its object, the value of each curve's slot is one more sample.
// - With `history` the slots of curves and times hold lists, of 64 and 32 bits.
// - With a model, that list of numbers holds all samples: a time, and a value for each curve. Such a graph
//   with a fixed range is also a column of small bars.
class SGraph : public Slot {
public:
    SGraph& time(const char* slotName); // for the curves after it; the first comes before all curves
    // From the type's slot of that name. One of 64 bits is read whole, with or without the flag.
    SGraph& curve(const char* slotName, bool wide = false);
    SGraph& model(Slot& samples);
    SGraph& curve(const char* curveName, Slot& format); // of the model; the slot only says how values read
    // The column's colour for values below the limit, the offset included. The last takes all that are left.
    SGraph& curve(unsigned limit, const Color& color);
    SGraph& band(unsigned limit, int red, int green, int blue);

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    using Slot::createView;
    IView* createView(void* record, bool readOnly) override;
    IColumn* createColumn() override;

    bool history = false;
    const char* baseTimeName = nullptr; // of a slot from whose value the times of a history count
    unsigned valueOffset = 0;           // lifts the values of a model, so that negative ones can be drawn
    unsigned valueRange = 0;            // the top of the scale, after that; 0: the largest value

private:
    bool canRead() const; // whether its slots hold what its form needs

    const char* timeName = nullptr;
    Slot* baseTime = nullptr;
    Slot* modelSlot = nullptr;
    vector<GraphCurve> curves;
    vector<int> bandLimits;
    vector<unsigned> bandColors; // the values of Color
};

SGraph& sgraph(const char* name = nullptr);

// Graphs of equal height, one above the other.
class SGraphBox : public Slot {
public:
    SGraphBox& add(SGraph& graph);

    void realize(SlotMaster* master) override;
    using Slot::createView;
    IView* createView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;

private:
    vector<SGraph*> graphs;
};

SGraphBox& sgraphBox();
