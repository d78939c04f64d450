#pragma once

#include "gen/type/slot.h"

struct Color;

struct GraphCurve {
    const char* name;
    Slot* slot;
    const char* timeName = nullptr;
    Slot* time = nullptr; // null: a sample gets the router's uptime at its arrival
    bool wide = false;    // its value has 64 bits
};

// Curves over time, in one of three forms.
// - Live: each time the form loads its object, the value of each curve's slot is one more sample.
// - With `history`: each curve's slot holds a list of 64-bit values, and its time slot a list of 32-bit
//   times.
// - With model(): one list of numbers holds all samples, each as a time and then a value for each curve. With
//   a valueRange, such a graph also has a column of small bars.
class SGraph : public Slot {
public:
    // Names the slot with the times of the curves that are added after this call. If time() is used at all,
    // its first call comes before all curves.
    SGraph& time(const char* slotName);
    // A curve of the type's slot of that name. `wide` says that the slot has 64 bits; realize finds that out
    // by itself too.
    SGraph& curve(const char* slotName, bool wide = false);
    SGraph& model(Slot& samples);
    // A curve of the model. `format` holds no value: it only turns the curve's values into text.
    SGraph& curve(const char* curveName, Slot& format);
    // The colour of the column's bars whose value plus valueOffset is below the limit. The colour that is
    // given last also takes all higher values.
    SGraph& curve(unsigned limit, const Color& color);
    SGraph& band(unsigned limit, int red, int green, int blue); // the same, without a Color

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    using Slot::createView;
    IView* createView(void* record, bool readOnly) override;
    IColumn* createColumn() override;

    bool history = false;               // the curves' slots hold lists of samples; see above
    const char* baseTimeName = nullptr; // the slot whose value is added to each time of a history
    unsigned valueOffset = 0;           // added to a model's values, so that negative values can be drawn
    unsigned valueRange = 0;            // the top of the scale, valueOffset included; 0: the largest value

private:
    bool canRead() const; // whether the slots hold the types that this form of graph needs

    const char* timeName = nullptr;
    Slot* baseTime = nullptr;
    Slot* modelSlot = nullptr;
    vector<GraphCurve> curves;
    vector<int> bandLimits;
    vector<unsigned> bandColors; // each is a Color::value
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
