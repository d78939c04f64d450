#pragma once

#include "tests/demo/client.h"
#include "tests/print.h"
#include "tests/ui/tablepane/host.h"
#include "tests/wtk/winmgr/desktophost.h"
#include "wtk/persist/settingsrecord.h"

// A desktop with its window manager, logged in to a demo router that has a list of hosts.
class HostDeskTest : public DemoTest {
protected:
    using Samples = std::initializer_list<sample::Fields>;

    HostDeskTest();
    ~HostDeskTest() override;

    // The router's list and the client's map of it. Each call makes another at a path of its own; `list` and
    // `map` are the last.
    IObjectMap* serve(Samples samples, SectionPlan plan = {}, IObjectFactory* factory = nullptr);
    void talk(); // until all that was sent is answered, and what that caused too
    nv::message stored(unsigned id) { return list->get(id).fields; }
    unsigned countAsked(unsigned command) { return router.getAsked(list->path, command).size(); }

    void restart(); // the windows are saved, go, and come back from the bytes that the router would keep
    IWindow* findFrame(const string& title);
    static void click(IWindow* window);

    // All shown windows of a kind below one, in the order of the Tab key; disabled ones too.
    template<class Window> static vector<Window*> findAll(IWindow* below) {
        vector<Window*> found;
        for (IWindow* child = below->getChild(nullptr); child; child = below->getChild(child)) {
            if (!child->isShown()) continue;
            if (auto* wanted = dynamic_cast<Window*>(child))
                found.push_back(wanted);
            else
                for (Window* deeper : findAll<Window>(child)) found.push_back(deeper);
        }
        return found;
    }
    static string labelOf(IWindow* button); // its text, or else its tooltip
    static IWindow* findButton(IWindow* below, const string& label);

    Section* list = nullptr;
    IObjectMap* map = nullptr;
    Reference<DesktopHost> main;

private:
    void startDesktop();

    struct Hooks : IAppHooks {
        IWindow* start() override { return nullptr; }
    } hooks;
    vector<Reference<IObjectMap>> maps;
};
