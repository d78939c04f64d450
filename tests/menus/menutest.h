#pragma once

#include <string>
#include <vector>

#include "tests/app/sessiontest.h"
#include "tests/ui/screen.h"

class TableView;

// The whole client with all its menus, at the demo router, and a user with mouse and keys who finds things by
// the words on the screen. All goes to the window in front, and there to the tab or page that is shown. After
// each deed client and router have said all that they have to say; time passes in `wait`, and
// between two clicks on one spot.
//
// A process has one session: ctest runs each test in a process of its own, and so does --gtest_filter for
// one. What isn't there fails the test, and so does a message box that is left open.
//
//     open("IP", "Addresses");
//     add();
//     enter("Address", "192.0.2.9/24");
//     choose("Interface", "ether2");
//     press("OK");
//     EXPECT_EQ(cell("192.0.2.9/24", "Network"), "192.0.2.0");
class MenuTest : public SessionTest {
public:
    static void declareMenus(); // once in a process; the login does

protected:
    using Text = std::string;
    using Texts = std::vector<Text>;

    MenuTest();
    ~MenuTest() override;

    // The session. The first `open` logs in by itself: till then the router's board, users and objects can be
    // changed.
    void logIn(const string& user = "admin", const string& password = {});
    void becomeX86() { router.board = {"x86", "x86", "x86"}; }
    void talk(); // after the test has changed something at the router
    void wait(int milliseconds);

    // The launcher
    Text launcher(const Text& group = {}); // its entries, as "Interfaces, IP, Exit"
    static void exit();                    // the process goes on
    void open(const Text& entry) { open({}, entry); }
    void open(const Text& group, const Text& entry);

    // Windows
    IWindow* front();               // null when the desktop is empty
    std::vector<IWindow*> frames(); // from the front to the back
    Text title();                   // of the one in front
    Text windows();                 // all titles, as "New Address, Address List"
    void raise(const Text& title);
    void close(); // the one in front
    void closeAll();
    Text tabs(); // or the pages of a form, as "General, Status"
    void turnTo(const Text& tab);
    Text status() { return readStatusBar(front()); }
    void savePicture(const Text& pngPath); // of the window in front

    // Buttons, check boxes and radio buttons. A button without a text is called as its tooltip: "Remove".
    IWindow* find(const Text& text); // also a label; null when it isn't shown
    Text buttons() { return listButtons(front()); }
    void press(const Text& text);
    void click(IWindow* window);
    Text box() { return readMessageBox(); }                           // "title|text"
    void answer(const Text& button);                                  // of that box
    void expectRefused(const Text& field, const Text& button = "OK"); // a box names it, and nothing is sent

    // Tables. A row is named by its place from 0, or by the text of one of its cells or of its comment.
    // Hidden columns count too.
    struct Row {
        Row(int place) : place(place) {}
        Row(const char* text) : text(text) {}
        Row(const Text& text) : text(text) {}
        int place = -1;
        Text text;
    };
    TableView* table(); // or null
    int rowCount();
    bool hasRow(const Row& row);
    Text columns();                 // those that are shown, as "Address, Network"
    Text column(const Text& title); // its cells from the top, as "ether1, ether2"
    Text cell(const Row& row, const Text& column);
    Text flags(const Row& row); // as "disabled, dynamic"
    void select(const Row& row, int heldKey = 0);
    void openRow(const Row& row, const Text& column = {}); // a double click
    void dragRow(const Row& row, const Row& before);
    Text rowMenu(const Row& row); // the entries of its menu; grey ones in brackets
    void chooseFromRowMenu(const Row& row, const Text& entry);
    Text kinds();                          // what "Add" offers; empty where it has no menu
    void add(const Text& kind = {});       // presses it
    void chooseCategory(const Text& name); // above the table

    // Fields, by their labels without the colon; a check box by its text. "Port#2" is the second of that
    // name. A list or a tuple has several editors, counted from 0.
    bool hasField(const Text& name) { return findLabel(name); }
    Text shownOf(const Text& names);   // of "Port, Burst", those that the window has
    bool isEditable(const Text& name); // false: grey, or only to be read
    // What its editors show, as "53, 80"; a ticked "Not" as "!" in front, of other boxes the ticked ones'
    // texts. A check box on its own is "yes" or "no".
    Text textOf(const Text& name);
    Text textsOf(const Text& names);                // of "Port, Burst"
    Text choices(const Text& name, int editor = 0); // of its drop-down list, as "ether1, ether2"
    // These two give a value to a field that has none, and add the next entry to a list.
    void enter(const Text& name, const Text& text, int editor = 0);
    void choose(const Text& name, const Text& value, int editor = 0); // also among radio buttons and boxes
    void negate(const Text& name, int editor = 0);
    void unset(const Text& name);                      // "Set to default", or removes a list's first entry
    void toggleSection(const Text& title);             // a group of fields that opens and closes
    std::vector<IWindow*> widgetsOf(const Text& name); // edits, combo boxes, texts, boxes and small buttons

    // The router. Before the login: objects of the test's own in place of the samples.
    Section& serveList(const Path& path, std::initializer_list<sample::Fields> objects = {},
                       const std::vector<Section::Command>& commands = {});
    Section& serveItem(const Path& path, const sample::Fields& fields);
    vector<nv::message> asked(const Path& path, unsigned command) { return router.getAsked(path, command); }
    nv::message lastAsked(const Path& path, unsigned command);
    nv::message stored(const Path& path, unsigned id); // an object of a list
    nv::message stored(const Path& path);              // the settings there
    // What was asked since the login or the last call, each once, but for policies and subscriptions. As
    // "20,1 list 5; 24,1 get; 17 command 3", with the details that a list was asked for.
    Text takeRequests();

    // For what goes beyond
    IWindow* provideEditor(const Text& name, int editor); // an edit or a combo box, or null
    static Text join(const Texts& texts);
    static Texts split(const Text& joined);
    void clickAt(const Point& screen, unsigned button = MK_LBUTTON);
    void avoidDoubleClick(const Point& screen);             // waits, when the last click was there
    Point placeOf(const Row& row, const Text& column = {}); // on the screen; scrolls to it
    Text driveMenu(const std::function<void()>& openMenu, const Text& entry = {}); // answers its entries

private:
    int findRow(const Row& row); // or -1
    int findColumn(const Text& title);
    IWindow* findLabel(const Text& name);
    void pick(IWindow* comboBox, const Text& value);

    Point lastClick;
};
