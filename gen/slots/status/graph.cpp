/*
 * Draws values of a record as curves over time. The declaring calls gather curves, mostly by slot
 * name; realize turns the names into slots and refuses slots of the wrong type, which is what lets
 * the views read them later without a check. createView then picks a pair: a model over the
 * record's own list with a plain GraphView, or a sliding model with a view that feeds it at every
 * load. SGraphBox stacks several such graphs and passes loading, showing and hiding on to them.
 */
#include "gen/slots/status/graph.h"

#include "base/client.h"
#include "base/sort.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/slots/kit/passiveview.h"
#include "gen/type/views.h"
#include "ui/columns/columns.h"
#include "values/convertors/wrappers.h"
#include "wtk/graph/graph.h"
#include "wtk/panes/gridpane.h"

namespace {

using Curves = vector<GraphCurve>;
using Times = vector<unsigned>;
using Values = vector<unsigned long long>;

constexpr int gapInBox = 6;

// The opening sizes of a graph with a model (a series that the router has kept) and of a graph with a history
// (a running test). At the minimum size the legend would hide much of their curves.
const Point seriesSize(500, 220), historySize(0, 140);

// A null slot holds nothing, so canRead also refuses a history curve that has no time slot.
template<class T> bool holds(Slot* slot) { return slot && slot->getMbr().type == mbr_type<T>(); }

// Blue, red, magenta, green, ...: the three low bits of the curve's number switch on blue, red and green.
Color colorOfCurve(unsigned place) {
    // Counting from 1 keeps the first curve from being black: place 0 is number 1, only the lowest
    // bit, so blue. Place 7 is number 8, whose three low bits are clear, so that curve is black,
    // and place 8 is blue again.
    const unsigned number = place + 1;
    return Color(number & 2 ? 255 : 0, number & 4 ? 255 : 0, number & 1 ? 255 : 0);
}

IGraph* createGraphOf(IGraphModel* model, const Curves& curves, const Point& size) {
    IGraph* graph = createGraph(model);
    graph->setOpeningSize(size);
    // The order counts: a curve's index in the list is also the number under which the views hand
    // its samples to the model.
    for (unsigned i = 0; i < curves.size(); ++i)
        graph->addCurve(string(curves[i].name) + ": ", colorOfCurve(i));
    return graph;
}

// Used directly where the model reads the record itself. The subclasses feed their model with samples.
class GraphView : public WideView {
public:
    GraphView(IWritableGraphModel* model, const Curves& curves, void* record, const Point& size = {})
        : WideView(createGraphOf(model, curves, size)), model(model), curves(curves), record(record) {}

    // Where takeSamples does nothing, the repaint alone brings the record's new values to the
    // screen.
    void load() override {
        takeSamples();
        widget->invalidate(false);
    }

protected:
    virtual void takeSamples() {}

    const Reference<IWritableGraphModel> model;
    // This is the SGraph's own list, not a copy, so the slot must outlive the view and get no more
    // curves.
    const Curves& curves;
    void* const record;
};

class LiveGraphView : public GraphView {
public:
    using GraphView::GraphView;

private:
    void takeSamples() override {
        for (unsigned i = 0; i < curves.size(); ++i) {
            const GraphCurve& curve = curves[i];
            // Without a time slot the uptime is asked for at each curve, at the moment of loading.
            const unsigned time = curve.time ? curve.time->valueIn<unsigned>(record) : getUptime();
            // `wide` chooses the type by which the slot's memory is read. canRead has checked that
            // the two agree; a mismatch would read the wrong number of bytes.
            model->setValue(i, time,
                            curve.wide ? curve.slot->valueIn<unsigned long long>(record)
                                       : curve.slot->valueIn<unsigned>(record));
        }
    }
};

class HistoryGraphView : public GraphView {
public:
    HistoryGraphView(IWritableGraphModel* model, const Curves& curves, void* record, Slot* baseTime)
        : GraphView(model, curves, record, historySize), baseTime(baseTime) {}

private:
    struct Sample {
        unsigned curve, time;
        unsigned long long value;
    };

    // Feeds the samples oldest first, in whatever order they came: a sample that is older than all others
    // would make the model start over.
    void takeSamples() override {
        const unsigned base = baseTime ? baseTime->valueIn<unsigned>(record) : 0;
        vector<Sample> samples;
        for (unsigned i = 0; i < curves.size(); ++i) {
            const auto& values = curves[i].slot->valueIn<Values>(record);
            const auto& times = curves[i].time->valueIn<Times>(record);
            // The two lists are separate fields and may differ in length. With 5 values and 4
            // times, the fifth value is dropped. With a base of 1000, the times 0 and 5 become
            // 1000 and 1005.
            for (unsigned j = 0; j < std::min(values.size(), times.size()); ++j)
                samples.push_back({i, base + times[j], values[j]});
        }
        sortRows(samples.begin(), samples.end(), [](auto& a, auto& b) { return a.time < b.time; });
        for (const auto& [curve, time, value] : samples) model->setValue(curve, time, value);
    }

    Slot* const baseTime;
};

class GraphBoxView : public WideView {
public:
    GraphBoxView() : WideView(createGridPane(gapInBox, gapInBox)) {}

    void add(IView* graph) {
        graphs.push_back(graph);
        widget->add(graph->getLabel());
    }
    void load() override {
        // Loads the graphs in the order in which they were added, from top to bottom.
        for (IView* graph : graphs) graph->load();
    }

private:
    void setShown(bool shown) override {
        WideView::setShown(shown);
        for (IView* graph : graphs) shown ? graph->show() : graph->hide();
    }

    vector<Reference<IView>> graphs;
};

} // namespace

// Declaring

SGraph& sgraph(const char* name) { return declareSlot<SGraph>(name); }

SGraph& SGraph::time(const char* slotName) {
    // Only the first time() is bound to come early. Once a time slot is set, another call between
    // two curves is allowed and holds for the curves after it.
    if (!timeName && !curves.empty()) refuseDeclaration({"sgraph <", name, "> has curves before its time"});
    timeName = slotName;
    return *this;
}

SGraph& SGraph::curve(const char* slotName, bool wide) {
    // Keeps only the name, since the slot is looked up in realize, when the type is at hand.
    curves.push_back({.name = slotName, .slot = nullptr, .timeName = timeName, .wide = wide});
    return *this;
}

SGraph& SGraph::curve(const char* curveName, Slot& format) {
    // The current time slot is left out on purpose: samples of a model carry their own times.
    curves.push_back({.name = curveName, .slot = &format});
    return *this;
}

SGraph& SGraph::curve(unsigned limit, const Color& color) {
    // Limits and colours are parallel lists and must grow together, as createColumn passes only
    // one length for both. Give the limits in rising order: with 50 green and 80 red, and no
    // offset, 30 is green, 60 is red and 90 is red too.
    bandLimits.push_back(int(limit));
    bandColors.push_back(color.value);
    return *this;
}

SGraph& SGraph::band(unsigned limit, int red, int green, int blue) {
    return curve(limit, Color(red, green, blue));
}

SGraph& SGraph::model(Slot& samples) {
    modelSlot = &samples;
    return *this;
}

void SGraph::realize(SlotMaster* master) {
    formPart = FormPart::row;
    for (GraphCurve& curve : curves) {
        // A curve of a model brought its format slot along, so there is no name to look up.
        if (!curve.slot) curve.slot = &slotNamed(master, curve.name, "sgraph");
        if (curve.timeName) curve.time = &slotNamed(master, curve.timeName, "sgraph");
        // This can switch `wide` on but never off. A live curve that was declared wide over a
        // 32-bit slot therefore stays wide, and canRead refuses it.
        curve.wide |= holds<unsigned long long>(curve.slot);
    }
    if (baseTimeName) baseTime = &slotNamed(master, baseTimeName, "sgraph");
    if (!canRead()) refuseDeclaration({"sgraph <", name, "> can't read one of its slots"});
    if (modelSlot) master->addChild(this, modelSlot);
}

bool SGraph::canRead() const {
    // The model comes first because the format slots of its curves hold no values, so their types
    // don't matter.
    if (modelSlot) return holds<vector<unsigned>>(modelSlot);
    const auto isReadable = [this](const GraphCurve& curve) {
        // A history curve needs both lists, while a live curve may go without a time slot.
        if (history) return holds<Values>(curve.slot) && holds<Times>(curve.time);
        if (curve.time && !holds<unsigned>(curve.time)) return false;
        return curve.wide ? holds<unsigned long long>(curve.slot) : holds<unsigned>(curve.slot);
    };
    return std::all_of(curves.begin(), curves.end(), isReadable) && (!baseTime || holds<unsigned>(baseTime));
}

// Showing

IConvertor* SGraph::createConvertor() {
    if (curves.empty()) return nullptr;
    // The first curve speaks for all: its convertor and unit are used for the whole graph, so the
    // curves should share one unit.
    Slot* first = curves[0].slot;
    // The slot of a history holds a list, but the graph needs text for single values, so the
    // convertor comes from the slot that is looked up within it.
    IConvertor* plain = (history && !modelSlot ? first->lookupSlot("") : first)->getConvertor();
    return first->unit ? postfixConvertor(plain, string(" ") + first->unit) : plain;
}

IView* SGraph::createView(void* record, bool) {
    if (hidden || curves.empty()) return nullptr;
    if (modelSlot) {
        // The model gets the address of the list in the record, so the record must outlive the
        // view. With two curves, the numbers 100, 7, 9, 101, 8, 9 are two samples, at the times
        // 100 and 101.
        const auto* rows = &modelSlot->valueIn<vector<unsigned>>(record);
        auto* series = createArrayGraphModel(rows, curves.size(), getConvertor(), valueOffset, valueRange);
        const bool isGauge = valueRange != 0; // a gauge stands beside other fields, so it stays small
        return new GraphView(series, curves, record, isGauge ? Point() : seriesSize);
    }
    IWritableGraphModel* sliding = createSlidingGraphModel(curves.size(), getConvertor());
    if (history) return new HistoryGraphView(sliding, curves, record, baseTime);
    return new LiveGraphView(sliding, curves, record);
}

IColumn* SGraph::createColumn() {
    // Bars need a fixed scale, so a model without a valueRange gets no column, nor does a live
    // graph or a history.
    if (!modelSlot || !valueRange) return nullptr;
    vector<Color> colors;
    for (const unsigned value : bandColors) colors.push_back(Color(value));
    return createGraphColumn(modelSlot->getMbr(), int(valueOffset), int(valueRange), bandLimits.begin(),
                             colors.begin(), colors.size());
}

// Boxes

SGraphBox& sgraphBox() { return declare<SGraphBox>(); }

SGraphBox& SGraphBox::add(SGraph& graph) {
    graphs.push_back(&graph);
    return *this;
}

void SGraphBox::realize(SlotMaster* master) {
    formPart = FormPart::row;
    for (SGraph* graph : graphs) master->addChild(this, graph);
}

IView* SGraphBox::createView(IObjectPane* pane, void* record, bool readOnly, Views& views) {
    if (hidden) return nullptr;
    auto* box = new GraphBoxView;
    views.add(this, box);
    for (SGraph* graph : graphs) {
        // Decided once, when the form is built: a graph that is omitted now isn't added by a later
        // load.
        if (graph->isOmitted(record)) continue;
        if (IView* view = graph->createView(pane, record, readOnly, views)) box->add(view);
    }
    // A box whose graphs were all left out is still returned, empty.
    return box;
}
