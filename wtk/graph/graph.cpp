#include "wtk/graph/graph.h"

#include <climits>

#include "wtk/widget/widgets.h"
#include "wtk/window/navigation.h"

namespace {

// A graph has no use for keys, but the user goes on in its window.
void bringWindowToFront(IWindow* graph) {
    const Reference<IWindow> top = graph->getTopParent();
    if (!holdsFocus(top)) top->requestFocus();
}

class GraphLegend : public IWindow {
public:
    void addEntry(const string& name, const Color& color) { entries.push_back({name, color, {}}); }
    void setText(unsigned index, const string& text);
    Color getColor(unsigned index) const { return index < entries.size() ? entries[index].color : Color(); }

    void realize(IWindow* parent) override { createLightCanvas(parent, WS_CHILD | WS_BORDER, 0); }
    Point computeSize(int, int) override;
    void paint(IDC* dc) override;
    bool onLButtonDown(int, const Point&) override { return bringWindowToFront(this), true; }

private:
    struct Entry {
        string name;
        Color color;
        string text; // of the newest value
        string getLabel() const { return name + " " + text; }
    };

    vector<Entry> entries;
    int labelWidth = 0; // of the widest label so far, so that the legend doesn't jump about
};

class Graph : public IGraph {
public:
    explicit Graph(IGraphModel* model) : model(model), legend(new GraphLegend) { add(legend); }

    void addCurve(const string& name, const Color& color) override { legend->addEntry(name, color); }
    void setOpeningSize(const Point& size) override { openingSize = size; }

    void realize(IWindow* parent) override {
        createLightCanvas(parent, WS_CHILD | WS_CLIPCHILDREN, WS_EX_CLIENTEDGE);
    }
    void layout() override;
    Point computeSize(int width, int height) override {
        const Point wanted = width == preferredSize ? openingSize : Point(width, height);
        return {std::max(wanted.x, 200), std::max({wanted.y, height, 80})};
    }
    void paint(IDC* dc) override;

    bool onLButtonDown(int, const Point& point) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }
    bool onMouseMove(int, const Point& point) override;
    bool onLButtonUp(int, const Point&) override;

private:
    using Value = unsigned long long;

    bool isFrozen() const { return hasCapturedCursor(); }
    int getStepWidth() const { return int(model->getCurveCount()) + 1; } // a bar for each curve, and a gap
    void readModel();
    void drawGrid(IDC* dc, const Point& size) const;
    void drawCurves(IDC* dc, const Point& size);
    void drawCrosshair(IDC* dc, const Point& size) const;

    const Reference<IGraphModel> model;
    const Reference<GraphLegend> legend;
    Point openingSize;

    // What the model had when it was last read
    Rect range;
    Value maxValue = 0;
    vector<vector<Value>> samples;

    Point mouse;
    struct Bar {
        Point top{-1, -1};
        unsigned time = 0;
        Value value = 0;
    } marked; // the bar that the crosshair marks; its `top` is negative until there is such a bar
};

// Legend

void GraphLegend::setText(unsigned index, const string& text) {
    if (index >= entries.size() || entries[index].text == text) return;
    entries[index].text = text;
    const int width = widgets::measureText(this, entries[index].getLabel()).x;
    if (width > labelWidth) {
        labelWidth = width;
        setBounds(nullptr, {{0, 0}, computeSize(preferredSize, preferredSize)}, SWP_NOMOVE);
    }
    invalidate(false);
}

Point GraphLegend::computeSize(int, int) {
    int rowHeight = 16;
    for (const Entry& entry : entries) {
        const Point size = widgets::measureText(this, entry.name + " 99");
        labelWidth = std::max(labelWidth, size.x);
        rowHeight = std::max(rowHeight, size.y);
    }
    return clientAreaToFrame({labelWidth + 24, int(entries.size()) * rowHeight + 4});
}

void GraphLegend::paint(IDC* dc) {
    Rect area = getClientAreaBounds();
    dc->fillRect(area, createSolidBrush(SysColor(COLOR_WINDOW)));
    if (entries.empty()) return;
    widgets::startText(dc, SysColor(COLOR_WINDOWTEXT));
    dc->selectPen(createPen(SysColor(COLOR_WINDOWTEXT)));
    area.narrow({2, 2, 2, 2});
    const int rowHeight = area.height() / int(entries.size());
    const int textHeight = dc->getTextExtent(entries[0].name).y;
    int y = area.top + (rowHeight - textHeight) / 2;
    for (const Entry& entry : entries) {
        Rect swatch({area.left, y}, {14, textHeight});
        dc->drawRect(swatch);
        dc->fillRect(swatch.narrow({1, 1, 1, 1}), createSolidBrush(entry.color));
        dc->textOut(area.left + 16, y, entry.getLabel());
        y += rowHeight;
    }
}

// Graph

void Graph::layout() {
    const Rect area = getClientAreaBounds();
    const Point size = legend->computeSize(preferredSize, preferredSize);
    legend->setBounds(nullptr, {{2, area.height() - 3 - size.y}, size}, 0);
    model->setSpan(area.width() / getStepWidth());
    invalidate(false);
}

bool Graph::onLButtonDown(int, const Point& point) {
    const Reference<IWindow> kept = this;
    bringWindowToFront(this);
    if (!isRealized()) return true;
    mouse = point;
    captureCursor();
    invalidate(false);
    return true;
}

bool Graph::onMouseMove(int, const Point& point) {
    if (!isFrozen()) return false;
    mouse = point;
    invalidate(false);
    return true;
}

bool Graph::onLButtonUp(int, const Point&) {
    releaseCursor();
    invalidate(false);
    return true;
}

void Graph::readModel() {
    range = model->getRange();
    maxValue = model->getMaxValue();
    samples.clear();
    samples.resize(model->getCurveCount(), vector<Value>(range.width()));
    for (unsigned curve = 0; curve < samples.size(); ++curve)
        for (int i = 0; i < range.width(); ++i) samples[curve][i] = model->getValue(curve, range.left + i);
}

void Graph::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    dc->fillRect(area, createSolidBrush(SysColor(COLOR_WINDOW)));
    if (!isFrozen()) readModel();
    if (!range.width()) return;
    drawGrid(dc, area.size());
    drawCurves(dc, area.size());
    if (isFrozen() && marked.top.x >= 0 && marked.top.y >= 0) drawCrosshair(dc, area.size());
}

// A grid of squares, five time steps wide. A vertical line stands before each time that is a multiple of
// five.
void Graph::drawGrid(IDC* dc, const Point& size) const {
    dc->selectPen(createPen(Color(212, 212, 212)));
    const int side = 5 * getStepWidth();
    for (int x = size.x - range.right % 5 * getStepWidth(); x >= 0; x -= side) dc->drawLine(x, 0, x, size.y);
    for (int y = size.y - side; y >= 0; y -= side) dc->drawLine(0, y, size.x, y);
}

void Graph::drawCurves(IDC* dc, const Point& size) {
    Value scale = 32;
    while (scale < maxValue && scale < Value(1) << 62) scale *= 2;

    const int height = std::max(0, size.y - 2);
    int nearest = INT_MAX;
    for (unsigned curve = 0; curve < samples.size(); ++curve) {
        const vector<Value>& values = samples[curve];
        legend->setText(curve, values.back() == noValue ? string() : model->valueToText(values.back()));
        dc->selectPen(createPen(legend->getColor(curve)));
        int x = size.x - range.width() * getStepWidth() + int(curve) + 1;
        for (unsigned i = 0; i < values.size(); ++i, x += getStepWidth()) {
            if (values[i] == noValue) continue;
            const Point top(x, height - int(static_cast<unsigned __int128>(values[i]) * height / scale));
            dc->drawLine({x, height + 1}, top);
            const int distance = std::abs(mouse.y - top.y);
            if ((mouse.x != x && mouse.x != x + 1) || distance >= nearest) continue;
            nearest = distance;
            marked = {top, range.left + i, values[i]};
        }
    }
}

// The boxes with the value and the time change sides where they would leave the graph or cover the marked
// point.
void Graph::drawCrosshair(IDC* dc, const Point& size) const {
    const Color face(220, 220, 220);
    const Point at = marked.top;
    dc->selectPen(createPen(Color(128, 128, 128)));
    dc->drawLine(at.x, 0, at.x, size.y);
    dc->drawLine(0, at.y, size.x, at.y);

    dc->setBkColor(face);
    dc->selectFont(getDefaultGUIFont());
    const auto measure = [dc](const string& text) { return dc->getTextExtent(text) + Point(4, 2); };
    const auto draw = [&](const string& text, const Point& corner) {
        dc->fillRect({corner, measure(text)}, createSolidBrush(face));
        dc->textOut(corner + Point(2, 1), text);
    };

    const string value = model->valueToText(marked.value);
    const Point valueSize = measure(value);
    Point corner(size.x - valueSize.x, at.y + 1);
    if (corner.x < at.x) corner.x = at.x - valueSize.x - 3;
    if (corner.y + valueSize.y > size.y) corner.y = at.y - valueSize.y;
    draw(value, corner);

    const string time = model->timeToText(marked.time);
    const Point timeSize = measure(time);
    corner = {at.x - timeSize.x, 0};
    if (corner.x < 0) corner.x = at.x + 1;
    if (timeSize.y > at.y) corner.y = size.y - timeSize.y;
    draw(time, corner);
}

} // namespace

IGraph* createGraph(IGraphModel* model) { return new Graph(model); }
