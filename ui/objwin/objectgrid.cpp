/*
 * Lays out views of one object side by side, each column with its own page of rows and its own
 * view group. Added views and separators go to the current column until nextCell moves on, while
 * loading, storing and validating reach the groups of all columns.
 */
#include "api/object/iobject.h"
#include "ui/objwin/fieldviews.h"
#include "ui/objwin/nestingview.h"
#include "wtk/panes/fieldpane.h"
#include "wtk/panes/framedpane.h"
#include "wtk/panes/gridpane.h"

namespace {

class Grid : public NestingView<ObjectGrid> {
public:
    Grid(IObject* object, const string& title, unsigned columns);

    // Wraps round: with 3 columns the index goes 0, 1, 2, 0. There must be at least one column, or
    // this would divide by zero.
    void nextCell() override { current = (current + 1) % cells.size(); }
    void addView(IView* view, const string& unit) override;
    void addConditionalView(IView* view, ViewCondition* condition, const string& unit) override;
    void addSeparator() override { addSeparatorRow(cells[current].page); }

    IWindow* getLabel() override { return window; }
    // The first load fills all views; later ones go through update, which spares what the user has
    // changed. A tentative store clears the flag, so that the next load replaces the sent edits
    // too.
    void load() override {
        groups.each(std::exchange(keepsEdits, true) ? &IViewGroup::update : &IViewGroup::load);
    }
    void storeTentatively() override {
        NestingView::storeTentatively();
        keepsEdits = false;
    }
    void update() override { groups.each(&IViewGroup::update); }
    EditNumber getLastEdit() override { return groups.getLastEdit(); }
    void loadOverEdits(EditNumber last) override { groups.loadOverEdits(last); }
    void setNew(bool isNew) override { groups.setNew(isNew); }

private:
    struct GridCell {
        IViewGroup* group; // one of `groups`
        Reference<FieldPane> page;
    };

    const ViewGroups& getShownGroups() override { return groups; }

    ViewGroups groups;
    vector<GridCell> cells;
    unsigned current = 0;
    Reference<IWindow> window;
    bool keepsEdits = false; // through a load; but not those that were sent
};

Grid::Grid(IObject* object, const string& title, unsigned columns) {
    constexpr int betweenColumns = 12, betweenRows = 6;
    GridPane* grid = createGridPane(betweenColumns, betweenRows);
    window = grid;
    grid->setColumns(int(columns));
    for (unsigned i = 0; i < columns; ++i) {
        cells.push_back({groups.add(object, object->getOwner()), createPage(0)});
        grid->add(cells.back().page);
    }
    if (title.empty()) return;
    IFramedPane* frame = createFramedPane(title);
    frame->setCenter(grid);
    // Comes after setCenter, because until then `window` is what keeps the grid alive.
    window = frame;
}

void Grid::addView(IView* view, const string& unit) {
    // Added without a name, so a search by name doesn't find it.
    cells[current].group->add(nullptr, view);
    addRow(cells[current].page, view, unit);
}

void Grid::addConditionalView(IView* view, ViewCondition* condition, const string& unit) {
    addView(view, unit);
    condition->addView(view);
}

} // namespace

ObjectGrid* createObjectGrid(IObject* object, const string& title, unsigned columns) {
    return new Grid(object, title, columns);
}
