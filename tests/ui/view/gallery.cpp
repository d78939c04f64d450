// Every view in every state, side by side. To look at it, name a file in the environment:
//     VIEW_PICTURE=/tmp/views.png test-ui --gtest_filter='ViewGallery.*'

#include <cstdlib>
#include <list>

#include "platform/sockets.h"
#include "tests/ui/view/everyview.h"
#include "wtk/panes/gridpane.h"
#include "wtk/widget/label.h"
#include "wtk/window/navigation.h"

namespace viewtest {
namespace {

// The last entry is no state but the count of those before it; it gives the number of columns and
// ends the loop over them.
enum Look { Loaded, Awkward, Changed, Wrong, Disabled, looks };

// Each state gets a column and each sample is placed once in every column, with a record of its
// own.
class ViewGallery : public WindowTest {
protected:
    ViewGallery() {
        // Registered before the first view is loaded, with the address from which the Address
        // sample starts.
        addTestHost("somewhere", "10.0.0.1");
        GridPane* const grid = createGridPane(0, 0);
        grid->setColumns(looks);
        frame->add(grid);
        frame->setBounds(nullptr, {0, 0, 1400, 1250}, 0);
        for (int look = 0; look < looks; ++look) {
            FieldPane* const column = createFieldPane();
            grid->add(column);
            grid->layout();
            for (const Sample& sample : getSamples()) add(column, sample, Look(look));
        }
        frame->relayout();
        settle();
    }
    ~ViewGallery() override { frame->destroy(); }

    // The view keeps pointing into its record, so each call appends a new one and leaves the
    // table's own samples untouched.
    void add(FieldPane* column, const Sample& sample, Look look) {
        IView* const view =
            sample.create(records.emplace_back(look == Awkward ? sample.awkward : sample.usual), names);
        group->add(nullptr, view);
        // Taken before the view is placed, this count marks where its widgets begin; the keys must
        // not reach a sample further up in the column.
        const unsigned before = column->getChildrenCount();
        placeView(column, view)->load();
        if (look == Disabled) view->disable();
        // A sample without keys for this state stays as it was loaded: a read-only one looks the
        // same under Changed as under Loaded.
        const char* const keys = look == Changed ? sample.keys : look == Wrong ? sample.wrongKeys : nullptr;
        if (!keys) return;
        column->layout();
        focusFrom(column, before);
        type(keys);
    }
    // Gives the focus to the first shown child, from the given position on, that can take it
    // itself or through a child of its own.
    static void focusFrom(IWindow* column, unsigned first) {
        for (IWindow* child = column->getChild(nullptr); child; child = column->getChild(child)) {
            if (child->getZOrder() < first || !child->isShown()) continue;
            // Success is read from a change of the focus window, since a child may have nothing
            // inside that takes the focus; the search then goes on with the next one.
            const IWindow* const focused = IWindow::getFocusWindow();
            if (!tryFocus(child, true)) focusFirstChild(child);
            if (IWindow::getFocusWindow() != focused) return;
        }
    }

    const Reference<IWindow> frame = new FormFrame;
    const Reference<Names> names = interfaces();
    // A std::list doesn't move its elements when it grows, so the addresses held by earlier views
    // stay good.
    std::list<Record> records;
    const Reference<IViewGroup> group = groupView(nullptr, nullptr);
};

TEST_F(ViewGallery, LabelsAndEditorsLineUpAndNothingIsCut) {
    // The picture is extra: the checks below run with or without the variable.
    if (const char* file = std::getenv("VIEW_PICTURE")) window(frame->getHandle()).save(file);

    IWindow* const grid = frame->getChild(nullptr);
    for (IWindow* column = grid->getChild(nullptr); column; column = grid->getChild(column)) {
        // Zero means that no label has been met in this column yet; the first one sets the right
        // edge that the others must share.
        int labelsEnd = 0;
        findBelow(column, [&](IWindow* part) {
            const Rect place = part->getBounds(), around = part->getParent()->getBounds();
            const Point needed = part->computeSize(0, 0);
            SCOPED_TRACE(testing::Message()
                         << typeid(*part).name() << " at " << testing::PrintToString(place));
            EXPECT_TRUE(place.width() >= needed.x && place.height() >= needed.y);
            EXPECT_TRUE(place.left >= around.left && place.right <= around.right);
            EXPECT_TRUE(place.top >= around.top && place.bottom <= around.bottom);
            // Labels deeper down, such as those within a tuple, have had their size and place
            // checked above but needn't line up with the column.
            if (part->getParent() != column || !dynamic_cast<Label*>(part)) return;
            if (!labelsEnd) labelsEnd = place.right;
            EXPECT_EQ(place.right, labelsEnd);
        });
    }
}

} // namespace
} // namespace viewtest
