#pragma once

#include "base/listeners.h"
#include "ui/table/finder.h"
#include "ui/table/headermouse.h"
#include "ui/table/rowdrop.h"
#include "ui/table/rowmouse.h"
#include "ui/table/selection.h"
#include "ui/table/sourcefollower.h"
#include "ui/table/tablekeys.h"
#include "ui/table/viewport.h"
#include "wtk/edit/itextedit.h"
#include "wtk/exchange/icopyhooks.h"
#include "wtk/exchange/ipastehooks.h"
#include "wtk/exchange/istatustext.h"
#include "wtk/widget/linklabel.h"

// The window of a table (itable.h). The state lies in the parts below; this class joins the parts to each
// other, to the sources and to the owner.
//
// The sources' events are only noted. Code that needs the positions of rows (a paint, a key, the mouse) calls
// `catchUp` first. Code that calls the owner holds a reference to the view, and must expect that afterwards
// the rows are different or all gone.
class TableView : public ITable, public IPasteHooks, private FilterBarOwner {
public:
    explicit TableView(bool strictOrdering);
    ~TableView() override;

    // For its parts

    RowSources sources;
    ColumnLayout columns{sources};
    RowOrder rows{sources, columns};
    Selection selection{rows};
    Finder finder{sources, columns, rows};
    Viewport viewport{rows, columns};

    struct Owner {
        Reference<EventListener> activateListener, moveListener;
        Reference<ITableMenuHooks> menuHooks;
        Reference<ICopyHooks> copyHooks;
        Reference<IPasteHooks> pasteHooks;
        Reference<IStatusText> statusText;
        Reference<ITextEdit> findField;
        bool hasComments = false;
    } owner;

    void catchUp();   // settles the rows: applies the noted changes
    void rearrange(); // after a change of columns, modes or order; repaints
    void repaintNow();
    void selectionChanged();
    void writeStatus();
    void offerFilters();
    IRowEvent* createRowEvent(unsigned key, const Point* point = nullptr, unsigned targetKey = noID);
    // Asks the owner to move the selected rows before the row `gap`.
    void askToMove(unsigned draggedKey, const Point& point, int gap);
    bool isMovingRows() const { return rowMouse.isMovingRows() && hasCapturedCursor(); }
    void cancelMove() { rowMouse.cancel(); }
    void findNext();
    void clearFind();
    bool isFindFieldFocused() const { return owner.findField && owner.findField->hasFocus(); }
    bool isFilterBarVisible() const { return filterBar->isVisible(); }

    // ITable

    void setSource(IBase* source) override;
    void addSource(IBase* source) override;
    void setMenuHooks(ITableMenuHooks* hooks) override { owner.menuHooks = hooks; }
    void setCopyHooks(ICopyHooks* hooks) override { owner.copyHooks = hooks; }
    void setPasteHooks(IPasteHooks* hooks) override;
    IRowSource* getSource() override { return sources.getPrimary(); }
    void setStatusText(IStatusText* text) override;
    void copy() override;
    void paste() override;
    void setFindField(IWindow* field) override;

    void setHierarchical(bool on) override;
    void setStrictOrdering(bool on) override;
    void setShowCategories(bool on) override;
    bool isShowCategories() override { return rows.isShowCategories(); }
    void setFilterBarVisible(bool visible) override;
    void setDetailMode(bool on) override;
    bool isDetailMode() override { return columns.isDetailMode(); }
    void setCommentsAvailable(bool available) override { owner.hasComments = available; }
    void setInlineComments(bool on) override;
    bool isInlineComments() override { return columns.isInlineComments(); }

    void setSortOrder(const vector<unsigned>& codes) override;
    void getSortOrder(vector<unsigned>& codes) override;
    void setRowFilter(RowTest test, void* first, void* second) override;
    void reload() override { follower.reload(); }

    void addColumn(IColumn* renderer, const string& name, int width, const string& qualifier, bool visible,
                   IFilter* filter) override;
    void insertColumn(const string& name, IFilter* filter) override {
        addColumn(nullptr, name, 0, {}, false, filter);
    }
    void setColumnVisible(int index, bool visible) override;
    void setColumnVisible(const string& name, bool visible) override {
        setColumnVisible(columns.findDeclared(name) - firstDeclaredColumn, visible);
    }

    bool scrollToKey(unsigned key) override;
    void setAutoScroll(bool on) override { viewport.setAutoScroll(on); }
    void setPreferredRows(int count) override { preferredRows = count; }

    void setSingleSelection(bool on) override { selection.setSingle(on); }
    void selectAll() override;
    bool hasSelection() override { return !selection.getKeys().empty(); }
    unsigned getSelection(vector<unsigned>& keys) override;
    bool hasSelectedComments() override { return false; }
    unsigned getSelectedComments(vector<unsigned>& keys) override;
    unsigned keyAt(const Point& point, bool) override;
    unsigned getSelectionInRowOrder(vector<unsigned>& keys) override;

    void setActivateListener(EventListener* listener) override { owner.activateListener = listener; }
    void removeActivateListener(EventListener* listener) override;
    void setMoveListener(EventListener* listener) override;
    void removeMoveListener(EventListener* listener) override;
    void addSelectionListener(EventListener* listener) override { selectionListeners.add(listener); }
    void removeSelectionListener(EventListener* listener) override { selectionListeners.remove(listener); }
    void addKeyHandler(int key, EventListener* listener, void* value) override {
        keyboard.addHandler(key, listener, value);
    }

    void restoreState(IMessage* record) override;
    void saveState(IMessage* record, unsigned) override;

    // IWindow

    void* cast(unsigned id) override;
    void realize(IWindow* parent) override;
    void destroyed() override;
    void showingWindow(bool shown) override;
    bool onMsg(unsigned message, unsigned wParam, long lParam, long* result) override;
    void layout() override;
    Point computeSize(int width, int height) override;
    IWindow* getTooltipWindow(const Point& point) override;
    bool createDragImage(IDragContext* context, const Point& at) override;

    bool onLButtonDown(int keys, const Point& point) override;
    bool onLButtonUp(int keys, const Point& point) override;
    void onCursorLost() override;
    bool onLButtonDblClick(int keys, const Point& point) override;
    bool onRButtonUp(int keys, const Point& point) override;
    bool onMouseMove(int keys, const Point& point) override;
    bool onMouseWheel(int keys, const Point& point, int delta) override;
    ICursor* getCursor(const Point& point) override;
    void onFocus() override;
    void onFocusLost() override { invalidate(false); }
    bool onKeyDown(int key, int flags) override { return keyboard.onKeyDown(key, flags & KEY_REPEATS); }
    bool onChar(char c, int) override { return keyboard.onChar(c); }
    int getDialogCode(const MSG* message) override { return keyboard.getDialogCode(message); }

    // IPasteHooks: the view as a drop target

    unsigned canPaste(IBase*, IDataObject* data, const Point& point) override {
        return drop.over(data, point);
    }
    bool paste(IBase*, IDataObject* data, const Point& point) override { return drop.drop(data, point); }
    void leave(IBase*, IDataObject* data) override { drop.leave(data); }

private:
    const vector<ColumnRecord>& getColumns() const override { return columns.getAll(); }
    void applyFilter(const vector<FilterCondition>& conditions) override;
    void filterBarResized() override;

    void changePrimary(IRowSource* primaryOrNull);
    template<class Change> void keepingTopRow(Change change);
    unsigned findTarget(int gap);
    void becomeDropTarget();
    void onFindTextChanged(IEvent*);
    void showFound(int row);
    void paintWindow();

    SourceFollower follower{*this};
    HeaderMouse headerMouse{*this};
    RowMouse rowMouse{*this};
    RowDrop drop{*this};
    TableKeys keyboard{*this};

    const Reference<IFilterBar> filterBar = createFilterBar(*this);
    const Reference<IWindow> corner;
    const Reference<LinkLabel> showAllLink = new LinkLabel("Or click here to see them all.");
    int preferredRows = 15;
    bool isDropTarget = false, isDestroyed = false;

    Listeners selectionListeners;
    const Reference<EventListener> findListener = bindMember(this, &TableView::onFindTextChanged);
};
