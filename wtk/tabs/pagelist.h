#pragma once

#include "wtk/tabs/tabpane.h"
#include "wtk/window/panes.h"

// The list of pages: the common base of TabbedPane and OneTabPane.
class PageList : public ITabPane {
public:
    void* cast(unsigned id) override { return id == castId ? this : ITabPane::cast(id); }
    void realize(IWindow* parent) override { createLightweight(parent); }

    IBase* getPage(const string& title) override {
        const int index = findPage(title);
        return index < 0 ? nullptr : pages[index].window;
    }
    int getSelected() override { return selected; }
    int getCount() override { return int(pages.size()); }

protected:
    struct Page {
        string title;
        Reference<IWindow> window;
        unsigned order;
        bool shown = true;
    };

    bool hasPage(int index) const { return index >= 0 && index < int(pages.size()); }

    int findPage(const string& title) const {
        for (unsigned i = 0; i < pages.size(); ++i)
            if (pages[i].title == title) return int(i);
        return -1;
    }

    int insertPage(const Page& page) {
        int index = getCount();
        while (index > 0 && pages[index - 1].order > page.order) --index;
        pages.insert(pages.begin() + index, 1, page);
        if (selected >= index) ++selected;
        return index;
    }

    void showPage(int index) { // hides the selected page and selects this page instead
        if (hasPage(selected)) pages[selected].window->setVisible(false);
        selected = index;
        if (hasPage(selected)) pages[selected].window->setVisible(true);
    }

    Point getLargestPage(int width, int height) const {
        Point size;
        for (const Page& page : pages) size = panes::larger(size, page.window->computeSize(width, height));
        return size;
    }

    vector<Page> pages;
    int selected = -1;
};
