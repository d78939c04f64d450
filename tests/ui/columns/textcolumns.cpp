/*
 * Checks the columns that show a value as text, and those that wrap another column to join, suffix
 * or guard it. Remarkable gives the text columns of the fixture a hint, a bold font and a
 * category, so that a test sees which of them a secret or wrapping column passes on. Drawing is
 * judged by the pixels and by the width that paint() returns, the rest by texts, order and
 * categories.
 */
#include "base/client.h"
#include "tests/client.h"
#include "tests/ui/columns/columntest.h"
#include "values/convertors/numbers.h"
#include "values/convertors/text.h"
#include "values/kit/wrapper.h"

namespace {

constexpr std::uint32_t marked = 0xBFBFBF; // white at three quarters

// Texts with a hint for "a", in bold when they are "bold", grouped by their length.
class Remarkable : public Wrapper {
public:
    Remarkable() : Wrapper(textConvertor(0, 100)) {}
    string getTooltip(const string& text) override { return text == "a" ? "the first" : ""; }
    unsigned getAttrs(const void* value) override { return toString(value) == "bold"; }
    int getCategory(const void* value) override { return int(toString(value).size()); }
    string getCategoryName(const void* value) override { return toString(value); }
};

class TextColumns : public ColumnTest {
protected:
    const Reference<IColumn> name = createValueColumn(text, new Remarkable, true);
    const Reference<IColumn> rightName = createValueColumn(text, new Remarkable, false);
    // A number of 0, which a record has by default, counts as not set here.
    const Reference<IColumn> count =
        createOptionalValueColumn(number, numberConvertor(10, 0, 99, 0, 0), false);
    const Reference<IColumn> secret = createSecretColumn(text, new Remarkable);
};

TEST_F(TextColumns, OnlyATextThatIsNarrowerThanItsCellMovesToTheRight) {
    const int width = widthOf("ether1");
    // A text on the left reports its own width; one moved to the right reports the cell's, as the
    // check with 100 further down shows.
    EXPECT_EQ(paint(name, {"ether1"}, 100), width);
    const Rect left = drawnArea();
    const auto shiftIn = [&](int cellWidth, bool leftAligned) {
        paint(rightName, {"ether1"}, cellWidth, {}, leftAligned);
        return drawnArea().left - left.left;
    };
    EXPECT_EQ(shiftIn(100, false), 100 - width);
    EXPECT_EQ(shiftIn(width + 1, false), 1);
    EXPECT_EQ(shiftIn(width, false), 0);
    EXPECT_EQ(shiftIn(100, true), 0);
    EXPECT_EQ(paint(rightName, {"ether1"}, 100), 100);

    // Far wider than the cell, so it must be cut at the cell's edge, 60.
    paint(rightName, {string(60000, 'W')}, 50);
    EXPECT_LE(drawnArea().right, cell(50).right);
}

TEST_F(TextColumns, ATextThatIsALittleTooWideIsSetNarrowerAndStaysWhole) {
    // Nine tenths of the needed width is close enough to squeeze the letters instead of cutting
    // the text. The squeezed width then serves as the cell's, and the picture must stay the same.
    const int room = widthOf("1677.6 kbps") * 9 / 10;
    const int narrow = paint(name, {"1677.6 kbps"}, room);
    const Rect whole = drawnArea();
    EXPECT_LT(narrow, room);
    EXPECT_EQ(paint(name, {"1677.6 kbps"}, narrow), narrow);
    EXPECT_EQ(drawnArea(), whole);

    paint(name, {"1677.6 kbps"}, room, "ps"); // which an ellipsis would hide
    EXPECT_EQ(areaOf(marked).right, 10 + narrow);
}

TEST_F(TextColumns, TheFirstMatchIsMarkedWhateverItsCase) {
    const int before = widthOf("to "), match = widthOf("wan");
    // Were the second match marked too, the area would reach from one to the other and be wider
    // than `match`.
    paint(name, {"to WAN wan"}, 200, "wan");
    EXPECT_EQ(areaOf(marked).left, 10 + before);
    EXPECT_EQ(areaOf(marked).width(), match);
    EXPECT_EQ(areaOf(marked).top, 11);

    const int shift = 200 - widthOf("to WAN wan");
    paint(rightName, {"to WAN wan"}, 200, "wan");
    EXPECT_EQ(areaOf(marked).left, 10 + shift + before);

    // A real mark would be nearly as high as the cell. The bound of 10 lets stray pixels of the
    // same grey pass, such as smoothed letters may have.
    for (const char* find : {"end", "lan"}) { // cut off, and absent
        paint(name, {"a long text with an end"}, 40, find);
        EXPECT_LE(drawnArea().right, cell(40).right);
        EXPECT_LT(areaOf(marked).height(), 10) << find;
    }
}

TEST_F(TextColumns, TheTooltipHasWhatIsCutAndTheConvertorsHint) {
    EXPECT_EQ(tooltip(name, {"ether1"}, widthOf("ether1")), "(none)");
    EXPECT_EQ(tooltip(name, {"ether1"}, widthOf("ether1") - 1), "ether1");
    EXPECT_EQ(tooltip(name, {"a"}, 50), "the first");
    EXPECT_EQ(tooltip(name, {"a"}, 2), "a\nthe first");
    EXPECT_EQ(tooltip(name, {"bold"}, widthOf("bold")), "bold"); // measured in its own font
}

TEST_F(TextColumns, AValueThatIsNotSetHasNoCellButStillAnOrder) {
    Record unset, set{.number = 7};
    EXPECT_EQ(paint(count, unset, 50), 0);
    EXPECT_EQ(drawnArea(), Rect());
    EXPECT_FALSE(count->hasValue(&unset) || count->alwaysHasValue());
    EXPECT_TRUE(count->hasValue(&set));
    EXPECT_EQ(textOf(count, set), "7");
    EXPECT_TRUE(less(count, unset, set));
}

TEST_F(TextColumns, AHiddenSecretTellsNothing) {
    Record a{"a"}, b{"bb"};
    setHidingPasswords(true);
    EXPECT_EQ(textOf(secret, a), "*****");
    // Without hiding, "a" would bring its hint, "the first", as well.
    EXPECT_EQ(tooltip(secret, a, 2), "*****");
    // Neither row is less than the other, since an order by the hidden text would give it away.
    EXPECT_FALSE(less(secret, a, b) || less(secret, b, a));
    EXPECT_EQ(secret->getCategory(&b), -1);
    EXPECT_EQ(secret->getCategoryName(&b), "*****");
    EXPECT_EQ(secret->getEventSource(&a), getHidePasswordsNotifier());
    // The width is that of the default font: bold asterisks would betray the text.
    EXPECT_EQ(paint(secret, {"bold"}, 100), widthOf("*****"));

    setHidingPasswords(false);
    EXPECT_EQ(textOf(secret, a), "a");
    EXPECT_TRUE(less(secret, a, b));
    EXPECT_EQ(secret->getCategory(&b), 2);
    // Hiding is left on at the end. A failed EXPECT does not leave the test, so this line is
    // reached even then.
    setHidingPasswords(true);
}

TEST_F(TextColumns, ASecretStaysOneInsideOtherColumns) {
    EXPECT_FALSE(name->isSecret());
    // The secret comes second, first and behind a guard, so its place does not matter.
    for (const Reference<IColumn> outer :
         {createJoinedColumn(name, secret, ":"), createSuffixColumn(secret, "!"),
          createGuardedColumn(flag, secret)})
        EXPECT_TRUE(outer->isSecret());
}

TEST_F(TextColumns, EmptyTextsBringNeitherSeparatorNorSuffix) {
    const Reference<IColumn> joined = createJoinedColumn(name, count, ":");
    EXPECT_EQ(textOf(joined, {"host", 80}), "host:80");
    // An unset count drops the colon after "host", and an empty name drops the one before "80".
    EXPECT_EQ(textOf(joined, {"host"}), "host");
    EXPECT_EQ(textOf(joined, {"", 80}), "80");
    EXPECT_EQ(textOf(joined, {}), "");

    const Reference<IColumn> suffixed = createSuffixColumn(name, " dB");
    Record five{"5"}, none;
    EXPECT_EQ(textOf(suffixed, five), "5 dB");
    EXPECT_EQ(suffixed->getCategoryName(&five), "5 dB");
    EXPECT_EQ(textOf(suffixed, none) + suffixed->getCategoryName(&none), "");
}

TEST_F(TextColumns, JoinedColumnsOrderByTheFirstAndThenByTheSecond) {
    const Reference<IColumn> joined = createJoinedColumn(name, count, ":");
    EXPECT_TRUE(less(joined, {"a", 9}, {"b", 1}));
    EXPECT_FALSE(less(joined, {"b", 1}, {"a", 9}));
    // The numbers decide, not their texts, by which "10" would come before "9".
    EXPECT_TRUE(less(joined, {"a", 9}, {"a", 10}));
    EXPECT_FALSE(less(joined, {"a", 9}, {"a", 9}));
}

TEST_F(TextColumns, AGuardEmptiesItsOtherRowsAndPutsThemFirst) {
    const auto isFlagged = [](void* row) { return static_cast<Record*>(row)->flag; };
    for (const Reference<IColumn> guard :
         {createGuardedColumn(flag, name), createMatchColumn(number, 3, name),
          createPredicateColumn(isFlagged, name)}) {
        // The first two rows meet all three conditions and the other two meet none, so the same
        // rows serve for each guard. `otherOff` has a later text than `on`, yet must come before
        // it.
        Record on{"bold", 3, true}, laterOn{"z", 3, true}, off{"bold", 4}, otherOff{"zz", 0};
        EXPECT_EQ(textOf(guard, on), "bold");
        EXPECT_GT(paint(guard, on, 50), 0);
        EXPECT_EQ(guard->getFont(&on), getDefaultBoldFont());
        EXPECT_EQ(guard->getCategory(&on), 4);
        EXPECT_TRUE(guard->hasValue(&on));

        EXPECT_EQ(textOf(guard, off) + guard->getCategoryName(&off), "");
        EXPECT_EQ(paint(guard, off, 50), 0);
        EXPECT_EQ(tooltip(guard, off, 2), "(none)");
        EXPECT_EQ(guard->getFont(&off), getDefaultGUIFont());
        EXPECT_EQ(guard->getCategory(&off), -1);
        EXPECT_FALSE(guard->hasValue(&off));

        EXPECT_TRUE(less(guard, otherOff, on) && less(guard, on, laterOn));
        // Emptied rows are equal among themselves, whatever text they hold.
        EXPECT_FALSE(less(guard, on, otherOff) || less(guard, off, otherOff) || less(guard, otherOff, off));
    }
}

} // namespace
