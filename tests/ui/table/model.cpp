// A table goes through a long random life beside a model that works everything out anew each time.

#include <random>
#include <set>

#include "tests/ui/table/viewtest.h"

namespace tabletest {
namespace {

// What is compared for each row: its key, its depth in the tree, the height of the category band
// above it and its own height. The output operator makes a failed comparison readable.
struct Line {
    unsigned key;
    int depth = 0, band = 0, height = 0;

    bool operator==(const Line&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Line& line) {
        return out << line.key << ":" << line.depth << "/" << line.band << "/" << line.height;
    }
};

// Works on the same items as the table and stores only settings, selection and focus, so there is
// no derived state here that could go stale. Whoever changes a setting of the table has to change
// it here as well.
struct Model {
    Items& items;
    std::vector<std::pair<bool, bool>> sortKeys = {{true, true}}; // by size or else by name, and ascending
    bool strict = false, tree = false, categories = false, detail = false, inlineComments = false;
    unsigned sizeLimit = 100;
    std::set<unsigned> selected = {};
    unsigned focus = noID;

    // The lookup comes first because the index operator throws for a missing key; noID is
    // therefore simply not shown.
    bool isShown(unsigned key) const { return items.find(key) && items[key].size < sizeLimit; }

    bool less(unsigned a, unsigned b) const {
        for (auto [bySize, ascending] : sortKeys) {
            // The sizes are unsigned, and the cast turns a wrapped difference back into a negative
            // one: 3 - 5 becomes -2.
            const int order =
                bySize ? int(items[a].size - items[b].size) : items[a].name.compare(items[b].name);
            if (order) return (order < 0) == ascending;
        }
        // Equal rows are ordered by key in either direction, so no two rows tie and the result
        // does not depend on the sort algorithm.
        return a < b;
    }

    Keys getPath(unsigned key) const { // from the top of the tree
        Keys path = {key};
        // Asks only whether the parent exists, not whether it is shown: a parent hidden by the
        // filter still counts for depth and for the order.
        while (tree && !strict && items.find(items[path[0]].parent)) {
            const auto again = std::ranges::find(path, items[path[0]].parent);
            // Say 5 has parent 3, 3 has 7 and 7 has 5. From 5 the path grows to 7, 3, 5 and meets
            // 5 again; the lowest key is 3, so what is above it goes and 3, 5 remains. Starting
            // anywhere in the circle makes 3 the top.
            if (again != path.end()) { // a circle, which is cut above its lowest key
                path.erase(path.begin(), std::min_element(path.begin(), again + 1));
                break;
            }
            path.insert(path.begin(), items[path[0]].parent);
        }
        return path;
    }

    // Categories follow the first sort key only. The name must not be empty, and scramble makes
    // none that is.
    int getCategory(unsigned key) const {
        return sortKeys[0].first ? items[key].size / 10 : items[key].name[0];
    }

    std::vector<Line> getLines(int pairsPerLine) const {
        std::vector<Keys> paths;
        for (unsigned key : items.order)
            if (isShown(key)) paths.push_back(getPath(key));
        if (!strict)
            std::ranges::sort(paths, [&](const Keys& a, const Keys& b) {
                return std::ranges::lexicographical_compare(
                    a, b, [&](unsigned x, unsigned y) { return less(x, y); });
            });

        std::vector<Line> lines;
        for (const Keys& path : paths) {
            const Item& item = items[path.back()];
            const bool isCommented = !item.comment.empty();
            // The name always makes a pair, a size only if it is not 0, and a comment only when it
            // is shown inline.
            const int pairs = 1 + (item.size > 0) + (isCommented && inlineComments);
            Line line{path.back(), int(path.size()) - 1};
            // Lines of 15: one for each note, one for a comment of its own, and the pairs. In
            // detail mode these are rounded up, so 3 pairs at 2 a line take (3 + 1) / 2 = 2 lines.
            line.height = 15 * (item.notes.size() + (isCommented && !inlineComments) +
                                (detail ? (pairs + pairsPerLine - 1) / pairsPerLine : 1));
            // The first row is compared with the last one, so a sorted list that is all one
            // category gets no band at the top.
            const unsigned previous = lines.empty() ? paths.back().back() : lines.back().key;
            if (categories && getCategory(previous) != getCategory(line.key))
                line.band = lines.empty() ? 17 : 20;
            lines.push_back(line);
        }
        return lines;
    }
};

class TableLife : public TableTest, public testing::WithParamInterface<unsigned> {
protected:
    static constexpr unsigned keyCount = 60;

    TableLife() {
        // The filter gets the address of the model's limit, so both use the same number; after a
        // change the table only needs a reload.
        table->setRowFilter(
            [](IObject* item, void* limit, void*) {
                return static_cast<Item*>(item)->size < *static_cast<unsigned*>(limit);
            },
            &model.sizeLimit, nullptr);
    }

    unsigned below(unsigned limit) { return random() % limit; }
    // Gives noID when there are no items, which put takes as the end.
    unsigned anyKey() { return items->order.empty() ? noID : items->order[below(items->order.size())]; }

    // The ranges are small on purpose: equal names and sizes are frequent, and a parent may be
    // missing, the item itself or part of a circle.
    void scramble(Item& item) {
        item.name = string(1 + below(2), char('a' + below(4)));
        item.size = below(40);
        item.comment = below(4) ? "" : "comment";
        item.notes.resize(below(8) ? 0 : 2, "note");
        item.parent = below(2) ? noID : below(keyCount);
    }

    void changeSource() {
        const unsigned key = below(keyCount), other = anyKey();
        if (!items->find(key)) {
            scramble(items->put(key, "", 0, below(2) ? other : noID));
            items->tell(IEnumEvent::Added, key);
        } else if (below(4) == 0) {
            items->remove(key);
        } else if (below(4) == 0) {
            items->move(key, other);
        } else {
            // All change before the first is told, and the table may settle in between.
            const Keys changed = {key, other, anyKey()};
            for (unsigned each : changed) scramble((*items)[each]);
            for (unsigned each : changed) {
                items->tell(IEnumEvent::Changed, each);
                if (below(2)) table->catchUp();
            }
        }
    }

    void changeView() {
        switch (below(9)) {
        case 0:
            return table->setStrictOrdering(model.strict = below(3) == 0);
        case 1:
            return table->setHierarchical(model.tree = below(3) == 0);
        case 2:
            return table->setShowCategories(model.categories = below(2));
        case 3:
            return table->setDetailMode(model.detail = below(2));
        case 4:
            return table->setInlineComments(model.inlineComments = below(2));
        case 5:
            return resize(100 + below(550), 60 + below(200));
        case 6:
            model.sizeLimit = 20 + below(40);
            return table->reload();
        case 7:
            table->scrollToKey(anyKey());
            return;
        }
        // The sort order is left alone while the source's order is in force.
        if (model.strict) return;
        const bool bySize = below(2);
        model.sortKeys = {{bySize, below(2)}, {!bySize, below(2)}};
        model.sortKeys.resize(1 + below(2));
        vector<unsigned> codes;
        // Column 0 is the name and 1 the size; descending is counted down from 255, so size
        // descending is 254.
        for (auto [size, ascending] : model.sortKeys) codes.push_back(ascending ? size : 255 - size);
        table->setSortOrder(codes);
    }

    void toggleARow() {
        const unsigned key = anyKey();
        if (!model.isShown(key)) return;
        // Only a row in view can be clicked. If its top lies under the header, the click goes just
        // below the header instead.
        table->scrollToKey(key);
        const Rect row = table->viewport.getRowRect(table->rows.indexOf(key));
        const Point point(5, std::max<int>(row.top, headerHeight) + 1);
        table->onLButtonDown(MK_LBUTTON | MK_CONTROL, point);
        table->onLButtonUp(0, point);
        // Ctrl and a click toggle: erase returns 0 if the key was not selected, and then it is
        // added. The focus moves there in both cases.
        if (!model.selected.erase(key)) model.selected.insert(key);
        model.focus = key;
    }

    void compare() {
        // Changes wait until the table settles, so it has to catch up before its rows can be
        // compared.
        table->catchUp();
        const RowOrder& rows = table->rows;
        std::vector<Line> lines;
        int total = 0;
        for (int index = 0; index < rows.size(); ++index) {
            const Row& row = rows[index];
            // Each top has to be the sum of the bands and heights of the rows before it.
            ASSERT_EQ(row.top, total);
            ASSERT_EQ(rows.indexOf(row.key), index);
            ASSERT_EQ(row.item.get(), items->find(row.key));
            lines.push_back({row.key, row.depth, row.band, row.height});
            total += row.band + row.height;
        }
        // A name and its value make one pair; as many as fit go side by side, and at least one
        // even in a narrow view.
        const int pairWidth = table->columns[nameColumn].width + table->columns[valueColumn].width;
        const int room = table->viewport.getContentRect().width() - table->columns.getLeft(nameColumn);
        ASSERT_EQ(lines, model.getLines(std::max(1, room / pairWidth)));
        // The set is sorted by key, which is the order that selected() has to give as well.
        ASSERT_EQ(selected(), Keys(model.selected.begin(), model.selected.end()));
        ASSERT_EQ(rows.getCount(), lines.size());
        if (model.focus != noID) {
            ASSERT_EQ(rows.keyAt(table->selection.getFocusRow()), model.focus);
        }
        const int page = table->viewport.getPageHeight();
        ASSERT_EQ(table->viewport.vertical->isVisible(), total > page);
        ASSERT_LE(table->viewport.getScrollTop(), std::max(0, total - page));
    }

    std::mt19937 random{GetParam()};
    Model model{*items};
};

TEST_P(TableLife, RowsHeightsAndSelectionAreThoseOfAPlainModel) {
    for (int step = 0; step < 3000; ++step) {
        const unsigned what = below(10);
        // Seven steps in ten change the source, two the view and one the selection.
        what < 7 ? changeSource() : what < 9 ? changeView() : toggleARow();
        // A row that goes out of sight loses selection and focus for good and does not get them
        // back when it is shown again.
        std::erase_if(model.selected, [&](unsigned key) { return !model.isShown(key); });
        if (!model.isShown(model.focus)) model.focus = noID;
        // Comparing only about every third step lets several changes pile up before the table has
        // to work them out.
        if (below(3) == 0) {
            // An ASSERT inside compare() leaves only that function; this ends the test as well and
            // names the step.
            ASSERT_NO_FATAL_FAILURE(compare()) << "step " << step;
        }
        if (below(60) == 0) testdesk::settle(); // paints
    }
}

// Fixed seeds repeat the same sequence of steps, so a failure can be run again.
INSTANTIATE_TEST_SUITE_P(, TableLife, testing::Values(1u, 2u));

} // namespace
} // namespace tabletest
