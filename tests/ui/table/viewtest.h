#pragma once

#include "tests/print.h"
#include "tests/ui/table/items.h"
#include "tests/wtk/pixels.h"
#include "tests/wtk/windowtest.h"
#include "ui/table/tableview.h"

namespace tabletest {

constexpr std::uint32_t white = 0xFFFFFF, red = 0xFF0000, selectedBlue = 0x9DC0EA, draggedBlue = 0x7E9ABB;

// A table of 400 by 169 pixels, which is ten rows, at the corner of the screen, and its find field further
// down. The flags are 30 pixels wide, "Name" and "Size" 100 each, and it is sorted by size.
class TableTest : public WindowTest {
protected:
    TableTest();
    ~TableTest() override { frame->destroy(); }

    static int rowY(int line) { return headerHeight + line * lineHeight + 7; } // the middle of a line in view
    static constexpr int nameX = 80, sizeX = 180, headerY = 8;

    void resize(int width, int height) { table->setBounds(nullptr, {0, 0, width, height}, 0); }
    void clickRow(int line, int heldKey = 0);
    void dragTo(int fromLine, int y); // and holds the button down

    Keys shownKeys();
    Keys selected();
    unsigned focusKey();
    int scrollTop();
    std::string takeEvents() { return std::exchange(events, {}); }
    EventListener* noteRowEvent(const char* what); // "open row3 column 1 before 7; "

    struct Frame : HostWindow {
        Frame() : HostWindow({0, 0, 700, 500}) {}
        void* cast(unsigned id) override { return id == 104 ? this : HostWindow::cast(id); }
        Point computeSize(int, int) override { return {700, 500}; }
    };
    struct Status : IStatusText {
        void setText(const string& newText) override { text = newText; }
        string text;
    };

    const Reference<IWindow> frame = new Frame;
    const Reference<TableView> table = new TableView(false);
    const Reference<ITextEdit> findField = createTextEdit(false, false);
    const Reference<Status> status = new Status;
    const Reference<Items> items = new Items;
    const Reference<NameColumn> names = new NameColumn;
    std::string events;
    int selectionChanges = 0;
};

} // namespace tabletest
