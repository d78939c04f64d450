#include "tests/wtk/widgettest.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/widget/checkbox.h"

namespace {

class Numbers : public IEnum {
public:
    void values(vector<unsigned>& out) override { out = {1, 2, 3}; }
    bool name(unsigned value, string* out) override {
        if (out && value <= 3) *out = string(1, char('0' + value));
        return value >= 1 && value <= 3;
    }
};

// A form in a frame, worked with the keys alone
class FormKeys : public WidgetTest {
protected:
    const Reference<IWindow> frame = new FrameWindow;
    ITextEdit* const edit = add(createTextEdit(false, false), 10);
    CheckBox* const box = add(createCheckBox("Disabled"), 40);
    IComboBox* const combo = add(createComboBox(new Numbers, false), 70);
    IComboBox* const editable = add(createComboBox(new Numbers, true), 100);

    template<class Widget> Widget* add(Widget* widget, int y) {
        frame->add(widget);
        widget->setBounds(nullptr, {10, y, 110, y + 19}, 0);
        return widget;
    }
    unsigned getValue() {
        unsigned value = 0;
        combo->getValue(&value);
        return value;
    }
    ~FormKeys() override { frame->destroy(); }
};

TEST_F(FormKeys, TabGoesThroughAllFields) {
    edit->requestFocus();
    for (IWindow* next : {static_cast<IWindow*>(box), static_cast<IWindow*>(combo),
                          static_cast<IWindow*>(editable->getTextEdit()), static_cast<IWindow*>(edit)}) {
        testdesk::stroke(VK_TAB);
        EXPECT_EQ(IWindow::getFocusWindow(), next);
    }
    testdesk::stroke(VK_TAB, true);
    EXPECT_TRUE(editable->getTextEdit()->hasFocus());
}

TEST_F(FormKeys, TabPassesThroughManyLinesAndIsTypedOnlyAmongThem) {
    ITextEdit* const lines = add(createTextEdit(true, false), 130);
    lines->setText("text");
    edit->requestFocus();
    testdesk::stroke(VK_TAB, true);
    ASSERT_TRUE(lines->hasFocus());
    testdesk::stroke(VK_TAB);
    EXPECT_TRUE(edit->hasFocus());
    testdesk::stroke(VK_TAB, true);
    testdesk::stroke(VK_END);
    testdesk::stroke(VK_TAB);
    testdesk::stroke(VK_TAB, true);
    EXPECT_TRUE(editable->getTextEdit()->hasFocus());
    EXPECT_EQ(lines->getText(), "text\t");
}

TEST_F(FormKeys, AnArrowEitherMovesTheFocusOrActs) {
    edit->setText("ab");
    edit->requestFocus();
    testdesk::stroke(VK_LEFT);
    EXPECT_TRUE(edit->hasFocus());
    testdesk::stroke(VK_DOWN);
    EXPECT_TRUE(box->hasFocus());
    testdesk::stroke(VK_RIGHT);
    EXPECT_TRUE(combo->hasFocus());
    EXPECT_EQ(getValue(), 1u);
    testdesk::stroke(VK_RIGHT);
    EXPECT_EQ(getValue(), 2u);
    EXPECT_TRUE(combo->hasFocus());
}

TEST_F(FormKeys, EscapeClosesTheListBeforeTheFrame) {
    for (IWindow* field : {static_cast<IWindow*>(combo), static_cast<IWindow*>(editable->getTextEdit())}) {
        field->requestFocus();
        testdesk::stroke(VK_DOWN);
        EXPECT_TRUE(combo->isDroppedDown() || editable->isDroppedDown());
        testdesk::stroke(VK_ESCAPE);
        EXPECT_FALSE(combo->isDroppedDown() || editable->isDroppedDown());
        EXPECT_TRUE(frame->isRealized());
    }
    testdesk::stroke(VK_ESCAPE);
    EXPECT_FALSE(frame->isRealized());
}

} // namespace
