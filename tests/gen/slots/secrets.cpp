// Secrets inside other slots.

#include "tests/client.h"
#include "tests/gen/slots/valuetest.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/exchange/clipboardtext.h"

namespace valuetest {
namespace {

constexpr Flag flag{1};
constexpr Text secret{1}, name{2};
constexpr Number choice{3};

class InnerSecrets : public ValueTest {
protected:
    ~InnerSecrets() override { setHidingPasswords(true); }

    // What can be read in the form. A masked text can't be copied.
    std::string readable() {
        std::string all;
        for (IWindow* window : shownBelow(castTo<IWindow>(pane))) {
            if (dynamic_cast<IComboBox*>(window)) continue; // it shows its edit
            string text = window->getText();
            if (auto* edit = dynamic_cast<ITextEdit*>(window)) {
                copyText(frame, "masked");
                edit->setSelection(0, text.size());
                edit->copy();
                pasteText(frame, text);
            }
            all += "|" + std::string(text);
        }
        return all;
    }
    bool isReadable(IObject* record, bool readOnlyForm) {
        open(record, readOnlyForm);
        return readable().find("hush") != std::string::npos;
    }
    static bool isInCells(IObject* record) {
        for (const DeclaredColumn& column : columnsOf(*record->getCType()))
            if (column.renderer && column.renderer->getText(record).find("hush") != string::npos) return true;
        return false;
    }
};

// clang-format off
TEST_F(InnerSecrets, AreMaskedWhilePasswordsAreHidden) {
    const auto inner = []() -> SString& { return ssecret().id(1_string); };
    const std::pair<const char*, Slot&> cases[] = {
        {"option", sopt("Key").slot(inner())},
        {"negation", snot("Key").id(1_bool).slot(inner())},
        {"negated option", sopt("Key").id(1_bool).slot(snot().id(2_bool).slot(inner()))},
        {"tuple", stuple("Key") | with({sstring().id(2_string), inner()})},
        {"two editors", stuple("Key") | sideBySide | with({sstring("Name").id(2_string), inner()})},
        {"prefix", stuple("Key") | with({sstring().id(2_string), sprefix("key ").slot(inner())})},
        {"union", sunion("Key") | with({snumber().id(5_u32), inner()})},
        {"union with a selector", sunion("Key").id(3_u32) | with({snumber().id(1_u32), inner()})},
        {"union with suggestions", sunion("Key") | with({snumber().id(5_u32) | values({"none"}), inner()})},
        {"list", smultiString("Key").id(1_strings) | of(ssecret())},
        {"list of tuples", smulti("Key").id(1_messages) | of(stuple() | with({sstring().id(2_string), inner()}))},
        {"list of two editors", smulti("Key").id(1_messages) | of(stuple() | sideBySide | with({sstring().id(2_string), inner()}))},
        {"list of unions", smulti("Key").id(1_messages) | of(sunion() | with({snumber().id(5_u32), inner()}))},
        {"pairs", smultiTuple("Key") | with({smultiString().id(2_strings) | of(sstring()), smultiString().id(1_strings) | of(ssecret())})},
    };
    for (const auto& [what, slot] : cases) {
        SCOPED_TRACE(what);
        const Fields own = {secret("hush"), name("me")};
        CType& type = typeOf({slot});
        const Reference<IObject> record = recordOf(type, {own, flag, choice(1), Texts{1}({"hush"}), Texts{2}({"me"}), NestedList{1}({own})});
        const Reference<IObject> other = recordOf(type, {secret("zzz"), name("me"), flag, choice(1), Texts{1}({"zzz"}), Texts{2}({"me"}), NestedList{1}({{secret("zzz"), name("me")}})});
        setHidingPasswords(true);
        EXPECT_FALSE(isInCells(record));
        for (const DeclaredColumn& column : columnsOf(type)) {
            EXPECT_FALSE(column.renderer->less(record, other) || column.renderer->less(other, record));
            EXPECT_TRUE(column.renderer->isSecret() || !column.filter || column.name == "Name");
            EXPECT_EQ(column.renderer->getCategory(record), column.renderer->getCategory(other));
        }
        EXPECT_FALSE(isReadable(record, false));
        EXPECT_FALSE(isReadable(record, true));
        setHidingPasswords(false);
        EXPECT_NE(readable().find("hush"), std::string::npos) << "an open form follows at once";
        EXPECT_TRUE(isInCells(record));
        EXPECT_TRUE(isReadable(record, false));
    }
}

TEST_F(InnerSecrets, APasswordIsNeverShown) {
    const auto inner = []() -> SPassword& { return spassword().id(1_string); };
    const std::pair<const char*, Slot&> cases[] = {
        {"option", sopt("Key").slot(inner())},
        {"negation", snot("Key").id(1_bool).slot(inner())},
        {"tuple", stuple("Key") | with({sstring().id(2_string), inner()})},
        {"two editors", stuple("Key") | sideBySide | with({sstring("Name").id(2_string), inner()})},
        {"union", sunion("Key") | with({snumber().id(5_u32), inner()})},
        {"list", smultiString("Key").id(1_strings) | of(spassword())},
        {"list of two editors", smulti("Key").id(1_messages) | of(stuple() | sideBySide | with({sstring().id(2_string), inner()}))},
    };
    setHidingPasswords(false);
    for (const auto& [what, slot] : cases) {
        SCOPED_TRACE(what);
        const Fields own = {secret("hush"), name("me")};
        const Reference<IObject> record = recordOf(typeOf({slot}), {own, flag, Texts{1}({"hush"}), NestedList{1}({own})});
        EXPECT_FALSE(isInCells(record));
        EXPECT_FALSE(isReadable(record, true));
        EXPECT_FALSE(isReadable(record, false));
    }
}
// clang-format on

} // namespace
} // namespace valuetest
