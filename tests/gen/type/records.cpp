/*
 * Builds types from lists of declared slots with typeOf or realized, fills records of them from
 * sample fields through recordOf, and compares what the records send, show in their cells and tell
 * about themselves. A field reaches a slot if both the number and the value type of their ids
 * agree. Later tests let types inherit from others, which must be realized by then, judge
 * conditions with and without a record, and expect wrong declarations to be refused. Names of
 * slots are looked up partly while declaring and partly on realizing, so the order of the chained
 * calls matters.
 */
#include "tests/gen/records.h"
#include "gen/type/record.h"
#include "wtk/widget/iflag.h"

namespace {

// The numbers are those of the slot ids below: name fills a slot with 1_string, kind, mtu and rate
// fill 2_u32, 3_u32 and 4_u32, running fills 5_bool. Titles play no part, so mtu(7) can also fill
// a slot called Parent.
constexpr sample::Text name{1};
constexpr sample::Number kind{2}, mtu{3}, rate{4};
constexpr sample::Flag running{5};

constexpr unsigned head = sizeof(RecordObject);

TEST(Records, PlaceEachMemberAtItsOwnAlignment) {
    CType& type = typeOf({sbool("a").id(1_bool), snumber("b").id(1_u32), sbool("c").id(2_bool),
                          snumberRange("d").id(2_u32, 3_u32), sstring("e").id(1_string),
                          sbool("f").id(3_bool), sbigNumber("g").id(1_u64), sbool("h").id(4_bool)});
    // The first bool takes byte 0 and the number moves up to 4. The range is two numbers, 12 to
    // 20. The text needs a multiple of 8, so it starts at 24 and ends at 40. The 64-bit number
    // skips from 41 to 48.
    std::vector<unsigned> offsets;
    for (Slot* slot : type.slots) offsets.push_back(slot->offset - head);
    EXPECT_EQ(offsets, (std::vector<unsigned>{0, 4, 8, 12, 24, 40, 48, 56}));
    // The size ends right after the last bool, 56 + 1, while the stride goes on to the next
    // multiple of 8, so that records laid one after another stay aligned.
    EXPECT_EQ(type.getLayout().size(), head + 57);
    EXPECT_EQ(type.getLayout().stride(), head + 64);
}

TEST(Records, TakePackedNumbersAndNothingElse) {
    CType& type = typeOf({snumber("a").id(1_u32), snumber("b").id(2_u32)});
    const Reference<IObject> record = type.create();
    const unsigned char bytes[] = {1, 0, 0, 0, 2, 1, 0, 0, 9, 9};
    EXPECT_EQ(type.setValues(record, nullptr, 0), 0u);
    EXPECT_EQ(type.setValues(record, bytes, 5), 5u);
    // Five bytes cover a and the lowest byte of b. The other bytes of b are still zero from the
    // creation, hence 2. All four bytes, 2 1 0 0, give 2 + 256 = 258.
    EXPECT_EQ(slotText(record, "b"), "2");
    EXPECT_EQ(type.setValues(record, bytes, sizeof bytes), 8u);
    EXPECT_EQ(slotText(record, "a") + " " + slotText(record, "b"), "1 258");

    CType& withText = typeOf({sstring("a").id(1_string)});
    EXPECT_REFUSED(withText.setValues(withText.create(), bytes, 8), "ASSERT in gen/type");
}

TEST(Records, GoBackToTheirDefaultsAndKeepTheirId) {
    CType& type = typeOf({sstring("Name").id(1_string) | def("unnamed"), snumber("Kind").id(2_u32),
                          snumber("MTU").id(3_u32) | def(1500)});
    const Reference<IObject> record = recordOf(type, {name("ether1"), kind(7), mtu(9000)});
    record->setToDefaults();
    EXPECT_TRUE(sendsExactly(record, {name("unnamed"), kind(0), mtu(1500)}));
    EXPECT_EQ(record->getID(), 1u);
    EXPECT_FALSE(Reference<IObject>(type.create())->hasID());
}

TEST(Records, SendWhatIsWritableAndNotOmitted) {
    CType& type = typeOf({
        sstring("Name").id(1_string),
        snumber("Kind").id(2_u32) | readOnly,
        sopt("MTU").id(5_bool).slot(snot().id(6_bool).slot(snumber().id(3_u32))) | when("ethernet"),
        scond("ethernet").on("Kind", createEqualPredicate(1)) | omitUnless,
    });
    // Kind is read-only and stays out, although the condition reads it. The message did not
    // mention flag 6, yet it goes out as false, because the nested slots are sent together once
    // ethernet holds.
    EXPECT_TRUE(sendsExactly(recordOf(type, {name("a"), kind(1), running, mtu(68)}),
                             {name("a"), running, sample::Flag{6}(false), mtu(68)}));
    EXPECT_TRUE(sendsExactly(recordOf(type, {name("a"), kind(2), running, mtu(68)}), {name("a")}));
}

TEST(Records, ForgetOnlyOptionalValuesThatTheRouterStopsSending) {
    // Leaves its member untouched when a record is built, so the slot relies on the memory of a
    // new record being zero.
    struct RelyingOnZeroes : SNumber {
        void ctor(void*) override {}
    };
    // Copy and MTU share an id, so one field must reach both. Peer takes the field of rate as
    // network bytes: 0x0100000a lies in little-endian memory as 0a 00 00 01, which reads 10.0.0.1.
    CType& type =
        typeOf({declareSlot<RelyingOnZeroes>("Copy").id(3_u32) | readOnly | optional,
                snumber("Kind").id(2_u32) | readOnly, snumber("MTU").id(3_u32) | readOnly | optional | def(7),
                sipAddress("Peer").id(4_be32) | readOnly | optional,
                sstring("Name").id(1_string) | readOnly | optional});
    const Reference<IObject> record = recordOf(type, {kind(1), mtu(1500), rate(0x0100000a), name("a")});
    auto cells = [&] {
        std::string all;
        for (const char* column : {"Kind", "MTU", "Copy", "Peer", "Name"})
            all += cellText(record, column) + "|";
        return all;
    };
    EXPECT_EQ(cells(), "1|1500|1500|10.0.0.1|a|");
    // A message without the optional values empties them, and MTU does not fall back to its
    // default 7. Kind is not optional and keeps its 1.
    record->unpack({});
    EXPECT_EQ(cells(), "1|||||");
}

TEST(Records, TakeFromAMessageOnlyFieldsOfTheirOwnTypes) {
    CType& type = typeOf({sstring("Name").id(1_string), snumber("MTU").id(3_u32) | def(1500)});
    // Each field has the number of a slot but another type: a number and a list of texts for Name,
    // a text and a 64-bit number for MTU.
    const Reference<IObject> record = recordOf(
        type, {sample::Number{1}(5), sample::Texts{1}({"a"}), sample::Text{3}("b"), sample::BigNumber{3}(6)});
    EXPECT_TRUE(sendsExactly(record, {name(""), mtu(1500)}));
}

TEST(Records, FindAValueByItsAttributeOrByItsField) {
    CType& type = typeOf({snumber("Rate").id(4_u32) | readOnly, sstring("Note").id(1_string) | tag(4)});
    const Reference<IObject> record = recordOf(type, {rate(9), name("note")});
    IPacker* packer = record->getPacker();
    // The key holds the type together with the number, so 4_u32 and 4_string differ. The write
    // below succeeds although Rate is readOnly, which concerns sending.
    const unsigned rateKey = id2unsigned(4_u32), five = 5;
    EXPECT_EQ(getAttribute<string>(record, commentAttribute, ""), "note");
    EXPECT_TRUE(packer->set(rateKey, record, &five));
    EXPECT_EQ(slotText(record, "Rate"), "5");
    EXPECT_TRUE(packer->has(rateKey) && packer->isPacked(commentAttribute));
    EXPECT_FALSE(packer->isPacked(rateKey) || packer->has(enabledAttribute) ||
                 packer->has(id2unsigned(4_string)));
    EXPECT_FALSE(packer->set(enabledAttribute, record, &five));
    EXPECT_REFUSED(packer->add(nullptr, 0), "ERROR: trying to add something to GenericPacker!");
}

TEST(Records, AreNamedAfterTheirTitleAndTheirNameSlot) {
    // In each chain, named and alias follow the slot they mention, because they look it up at once
    // and refuse a type that lacks it.
    auto declare = []() -> CMap& { return cmap().path(250); };
    CType& type = realized(declare() |
                           with({
                               sstring("Name").id(1_string) | when("named"),
                               snumber("Kind").id(2_u32),
                               scomment(),
                               scond("named").on("Kind", createEqualPredicate(0)) | omitUnless,
                           }) |
                           named("Interface", "Name"));
    const Reference<IObject> record = recordOf(type, {name("ether1"), sample::comment("uplink")});
    auto texts = [&] { return record->getName() + "|" + record->toString() + "|" + record->getAlias(); };
    EXPECT_EQ(texts(), "Interface <ether1>|ether1|uplink");
    // Without an id the record counts as new: its name loses the slot text and its alias is empty,
    // while toString still gives the stored name.
    record->setID(noID);
    EXPECT_EQ(texts(), "New Interface|ether1|");
    record->unpack(kind(1));
    EXPECT_EQ(record->getName(), "");

    EXPECT_EQ(recordOf(realized(declare() | title("Address")), {})->getName(), "Address");
    EXPECT_EQ(recordOf(realized(citem("Clock").path(250)), {})->getName(), "Clock");
    // Here named receives the slot itself instead of the title of one. alias wins over the comment
    // slot, so the result ends in a and not in b.
    CType& aliased = realized(declare() | named("Rule", snumber("Kind").id(2_u32)) |
                              with({scomment(), sstring("Name").id(1_string)}) | alias("Name"));
    const Reference<IObject> rule = recordOf(aliased, {kind(3), name("a"), sample::comment("b")});
    EXPECT_EQ(rule->getName() + rule->getAlias(), "Rule <3>a");
}

TEST(Records, TakeIconColourAndParentFromTheirValues) {
    CType& type =
        realized(cmap().path(250) | iconOn("Kind") | icon(2100, 1) | icon(2101, 2) | treeOn("Parent") |
                 color("slow", 1, 2, 3) | color("stopped", 4, 5, 6) | italicWhen("stopped") |
                 with({
                     snumber("Kind").id(2_u32),
                     snumber("Parent").id(3_u32),
                     sbool("running").id(5_bool),
                     sinvalid(),
                     scond("slow").on("Kind", createEqualPredicate(1)).orOn("slower"),
                     scond("slower").on("Kind", createEqualPredicate(9)),
                     scond("stopped").on("running", createFalsePredicate()),
                 }));
    // The first record meets both slow and stopped, as running is false unless sent, and gets the
    // colour declared first. The unknown one meets neither; its red comes from being invalid.
    const Reference<IObject> first = recordOf(type, {kind(1), mtu(7)}), second = recordOf(type, {kind(2)}),
                             unknown = recordOf(type, {kind(77), running, sample::invalid});
    EXPECT_TRUE(first->getIcon() && second->getIcon() && first->getIcon() != second->getIcon());
    EXPECT_FALSE(unknown->getIcon());
    EXPECT_EQ(first->getColor(), Color(1, 2, 3));
    EXPECT_EQ(recordOf(type, {kind(9), running})->getColor(), Color(1, 2, 3));
    EXPECT_EQ(second->getColor(), Color(4, 5, 6));
    EXPECT_EQ(unknown->getColor(), Color(255, 0, 0));
    // Two results in one number: the stopped record gives 2 for italic and the running one gives
    // 0, so 2 * 10 + 0.
    EXPECT_EQ(first->getAttrs() * 10 + unknown->getAttrs(), 20u);
    EXPECT_EQ(first->getParentID(), 7u);
    EXPECT_EQ(recordOf(typeOf({}), {})->getParentID(), noID);
}

// Inheriting

CType& interfaces() {
    // Realized before it is returned, because inheriting from a type that is not realized is
    // refused. Hiding MTU removes its column, but its value is still sent.
    return realized(cmap().path(250) | icon(2100) | italicWhen("stopped") | paneColumns(1) |
                    with({
                        sstring("Name").id(1_string) | def("base"),
                        snumber("MTU").id(3_u32) | hidden | def(1500),
                        snumber("Rate").id(4_u32),
                        sflag("running", 'R').id(5_bool),
                        scond("stopped").on("running", createFalsePredicate()),
                    }) |
                    named("Interface", "Name"));
}

std::string columnNames(CType& type) {
    std::string names;
    for (const DeclaredColumn& column : columnsOf(type))
        if (column.renderer) names += column.name + " ";
    return names;
}

TEST(Inheriting, KeepsTheBasesMembersAndItsLooks) {
    CType& base = interfaces();
    CType& derived = realized(ctype().inherit(&base) | with({snumber("Kind").id(2_u32) | when("stopped"),
                                                             sflag("slave", 'S').id(6_bool)}));
    const Reference<IObject> record = recordOf(derived, {name("a"), kind(2), running, sample::Flag{6}});
    // Kind goes out although stopped fails for a running record, because that condition has no
    // omitUnless. The two flags are not sent.
    EXPECT_TRUE(sendsExactly(record, {name("a"), mtu(1500), rate(0), kind(2)}));
    EXPECT_TRUE(sendsExactly(recordOf(base, {kind(2)}), {name("base"), mtu(1500), rate(0)}));
    EXPECT_EQ(record->getName(), "Interface <a>");
    EXPECT_TRUE(record->getIcon());
    EXPECT_EQ(derived.paneColumns, 1);
    EXPECT_EQ(recordOf(derived, {})->getAttrs(), 2u);

    vector<IFlag*> flags;
    record->getFlags(flags);
    ASSERT_EQ(flags.size(), 2u);
    EXPECT_EQ(flags[0]->getText() + " " + flags[1]->getText(), "running slave");

    // A condition without predicates holds for any record. This record is running, so the
    // inherited stopped would not make it italic: the 2 shows that the type's own italicWhen has
    // replaced the one from the base.
    CType& own = realized(ctype().inherit(&base) | italicWhen("always") | with({scond("always")}));
    EXPECT_EQ(recordOf(own, {running})->getAttrs(), 2u);
}

TEST(Inheriting, ResetsAndComputesTheBasesMembersAtEachLoad) {
    struct Counting : SNumber {
        void realize(SlotMaster* master) override {
            SNumber::realize(master);
            master->getType()->addGenerated(this);
        }
        void generate(void* record) override { ++valueIn<unsigned>(record); }
    };
    CType& base =
        typeOf({snumber("Rate").id(4_u32) | readOnly | optional, declareSlot<Counting>("Loads").id(9_u32)});
    // recordOf loads the record once and unpack a second time, so Loads ends at 2; a generator
    // registered twice by inheriting would reach 4. The second message has no rate, so the
    // optional Rate goes back to 0.
    const Reference<IObject> record = recordOf(realized(ctype().inherit(&base)), {rate(5)});
    record->unpack(kind(1));
    EXPECT_EQ(slotText(record, "Rate") + " " + slotText(record, "Loads"), "0 2");
}

TEST(Inheriting, LetsASlotTakeThePlaceAndTheMemberOfAnother) {
    CType& base = interfaces();
    // An overriding slot moves to the place of the one it replaces, wherever it stands in this
    // list, and the new Kind goes last. Name and Rate give no id and are still sent under the ids
    // of the base.
    CType& derived = realized(ctype().inherit(&base) | with({
                                                           snumber("Kind").id(2_u32),
                                                           snumber("MTU").id(3_u32) | overrides | def(1476),
                                                           sstring("Name") | overrides | def("tunnel"),
                                                           snumber("Rate") | overrides | hidden | def(5),
                                                       }));
    EXPECT_EQ(columnNames(base), "Name Rate ");
    EXPECT_EQ(columnNames(derived), "Name MTU Kind ");
    // The base ends with the single byte of running. Three bytes of padding and four for Kind make
    // 7, so the overriding slots have taken no storage of their own.
    EXPECT_EQ(derived.getLayout().size(), base.getLayout().size() + 7) << "a gap and one number more";
    EXPECT_TRUE(sendsExactly(recordOf(derived, {}), {name("tunnel"), mtu(1476), rate(5), kind(0)}));

    // Each member is built and freed once, however often it is taken over.
    CType& third =
        realized(ctype().inherit(&derived) | with({sstring("Name") | overrides | hidden | def("b")}));
    CType& fourth =
        realized(ctype().inherit(&third) | with({sstring("Name") | overrides | hidden | def("c")}));
    EXPECT_EQ(slotText(recordOf(fourth, {}), "Name"), "c");
}

// Conditions

TEST(Conditions, LookAtTheirAlternatives) {
    CType& type = typeOf({
        snumber("Kind").id(2_u32),
        sbool("running").id(5_bool),
        scond("empty") | omitUnless,
        scond("both").on("Kind", createEqualPredicate(1)).on("running", createTruePredicate()),
        scond("one").on("Kind", createEqualPredicate(1)).orOn("two") | omitUnless,
        scond("two").on("Kind", createEqualPredicate(2)).orOn("runs") | omitUnless,
        scond("runs").on("running", createTruePredicate()) | readOnlyUnless,
        scond("live first").on("Kind", createEqualPredicate(3)).orOn("runs"),
    });
    auto judge = [&](const char* condition, const sample::Fields& fields) {
        const SlotCondition* c = type.condition(condition);
        const Reference<IObject> record = recordOf(type, fields);
        return std::string(c->holds(record) ? "holds " : "") + (c->holdsAny(record) ? "any " : "") +
               (c->omits(record) ? "omits " : "") + (c->locks(record) ? "locks " : "") +
               (c->isLive() ? "live " : "") + (c->hasOmit() ? "mayOmit" : "");
    };
    EXPECT_EQ(judge("empty", {}), "holds any mayOmit");
    EXPECT_EQ(judge("both", {kind(1), running}), "holds any live ");
    EXPECT_EQ(judge("both", {kind(1)}), "live ");
    // holds judges the condition alone, holdsAny its alternatives too. omits asks each condition
    // with omitUnless for itself: one holds for Kind 1, but its alternative two wants 2 and fails,
    // so the slot is omitted all the same.
    EXPECT_EQ(judge("one", {kind(1), running}), "holds any omits mayOmit");
    EXPECT_EQ(judge("one", {running}), "any omits mayOmit");
    // Nothing is omitted since two holds, but its alternative runs fails, and that one locks.
    EXPECT_EQ(judge("two", {kind(2)}), "holds any locks mayOmit");
    // Locked through runs, and still live because the condition itself neither omits nor locks.
    EXPECT_EQ(judge("live first", {}), "locks live ");
}

TEST(Conditions, AskOnlyAboutTheRouterWhenThereIsNoRecord) {
    Predicate* never = createBoardPredicate("no such board");
    CType& type = typeOf({
        snumber("Kind").id(2_u32) | when("slot first"),
        snumber("MTU").id(3_u32) | when("board first"),
        scond("slot first").on("Kind", createEqualPredicate(1)).on(never) | omitUnless,
        scond("board first").on(never).on("Kind", createEqualPredicate(1)) | omitUnless,
    });
    // Columns are chosen without a record, when a predicate on a slot has no answer. The condition
    // that starts with one keeps the column of Kind; the one that starts with the unmatched board
    // drops that of MTU. So the order of the on calls decides.
    EXPECT_EQ(columnNames(type), "Kind ");
}

TEST(Conditions, ReadASlotInsideTheRecordOfItsOwner) {
    // Stands for a slot with a whole record inside: lookupSlot finds a slot in the inner type, and
    // remap gives the record to read it from. Both must speak of the same type.
    struct Owner : Slot {
        void* remap(void*) override { return inner; }
        Slot* lookupSlot(const char* slotName) override { return inner->getCType()->slot(slotName); }
        Reference<IObject> inner = recordOf(typeOf({snumber("Kind").id(2_u32)}), {kind(4)});
    };
    CType& type = typeOf({snumber("Kind").id(2_u32), declareSlot<Owner>("Status"),
                          scond("four").on("Status", "Kind", createEqualPredicate(4))});
    EXPECT_TRUE(type.condition("four")->holds(recordOf(type, {kind(1)})));
}

// Columns

TEST(Columns, AreHandedOverAsDeclared) {
    // Without a width a column gets 100 and starts hidden. A slot that is hidden, has noColumn or
    // lacks a title gets none, and noColumn on a grid also drops the columns of its slots.
    CType& type = typeOf({
        snumber("Shown").id(1_u32) | width(60) | unit("ms"),
        snumber("Later").id(2_u32),
        snumber("Wide").id(3_u32) | width(70) | columnHidden | unit("%") | unitInCells,
        snumber("None").id(4_u32) | noColumn,
        snumber("Hidden").id(5_u32) | width(60) | hidden,
        snumber().id(6_u32) | width(60),
        sslotGrid("Grid") | with({snumber("In Grid").id(7_u32) | width(30)}),
        sslotGrid("No Grid") | noColumn | with({snumber("Not In Grid").id(8_u32) | width(30)}),
    });
    std::string all;
    for (const DeclaredColumn& column : columnsOf(type))
        all += column.name + ":" + std::to_string(column.width) + column.unit +
               (column.visible ? "" : " hidden") + (column.filter ? "" : " unfiltered") + "|";
    EXPECT_EQ(all, "Shown:60ms|Later:100 hidden|Wide:70 hidden|In Grid:30|");
    EXPECT_EQ(cellText(recordOf(type, {mtu(12)}), "Wide"), "12%");
}

TEST(Columns, AreEmptyAndSortFirstWhereTheSlotDoesNotApply) {
    CType& type = typeOf({
        sbool("running").id(5_bool),
        snumber("MTU").id(3_u32) | when("live") | optional | def(1500),
        snumber("Rate").id(4_u32) | when("locked"),
        scond("live").on("running", createTruePredicate()),
        scond("locked").on("running", createTruePredicate()) | readOnlyUnless,
    });
    // The stored numbers would sort the other way, 9000 in stopped against 68 in set, so the order
    // below proves that an empty cell is compared as empty.
    const Reference<IObject> stopped = recordOf(type, {mtu(9000), rate(1)}),
                             unset = recordOf(type, {running}), set = recordOf(type, {running, mtu(68)});
    EXPECT_EQ(cellText(stopped, "MTU") + "|" + cellText(unset, "MTU") + "|" + cellText(set, "MTU"), "||68");
    EXPECT_EQ(cellText(stopped, "Rate"), "1");
    const Reference<IColumn> column = columnOf(type, "MTU").renderer;
    EXPECT_TRUE(column->less(stopped, set) && column->less(unset, set));
    EXPECT_FALSE(column->less(set, stopped) || column->less(unset, stopped) || column->less(stopped, unset));
}

// Mistakes

TEST(Declarations, ThatAreWrongStopTheProcessAndNameTheSlot) {
    // Makes a new slot for each case, because a slot that belongs to one type is refused by
    // another.
    auto mtuSlot = []() -> Slot& { return snumber("MTU").id(3_u32); };
    Predicate* any = createTruePredicate();
    EXPECT_REFUSED(typeOf({snumber("MTU")}), "slot <MTU> has no id\nASSERT in gen/type");
    EXPECT_REFUSED(typeOf({mtuSlot() | when("up")}), "ERRROR: could not find cond <up> for <MTU>");
    EXPECT_REFUSED(typeOf({scond("up").on("on", any)}), "no slot <on> found for cond <up>");
    // The first name is the owner, the second a slot inside it. Here the owner is missing; in the
    // next case it exists but has no such slot.
    EXPECT_REFUSED(typeOf({scond("up").on("Status", "on", any)}), "no owner slot <on> found for cond <up>");
    EXPECT_REFUSED(typeOf({mtuSlot(), scond("up").on("MTU", "on", any)}), "no slot <on> found for cond <up>");
    EXPECT_REFUSED(typeOf({scond("up").orOn("down")}), "no cond <down> found for cond <up>");
    EXPECT_REFUSED(ctype() | named("Port", "Name"), "non existing name slot for Port: Name");
    EXPECT_REFUSED(ctype() | with({stab("Name")}) | alias("Name"), "non existing alias slot: Name");
    EXPECT_REFUSED(typeOf({mtuSlot() | overrides}), "slot <MTU> overrides nothing");
    // An overriding slot takes over the member of the other, and a text cannot live in the storage
    // of a number.
    EXPECT_REFUSED(typeOf({mtuSlot(), sstring("MTU") | overrides}),
                   "slot <MTU> overrides one of another kind");
    EXPECT_REFUSED(typeOf({mtuSlot()}).add(*typeOf({mtuSlot()}).slots[0]), "slot <MTU> is added twice");
    // iconOn, treeOn and color are checked on realizing, so unlike named they may come before the
    // slots they mention.
    EXPECT_REFUSED(realized(ctype() | iconOn("Kind")), "slot <Kind> does not exist");
    EXPECT_REFUSED(realized(ctype() | treeOn("up") | with({sbool("up")})), "slot <up> holds no number");
    EXPECT_REFUSED(realized(ctype() | color("up", 0, 0, 0)), "cond <up> does not exist");
    EXPECT_REFUSED(ctype().inherit(&cmap("Early")), "type <Early> is inherited before it is realized");
    EXPECT_REFUSED(cmap().inherit("nobody", 1), "no generic map <nobody>");
    EXPECT_REFUSED(realized(cmap().generic("lost", "type") | with({mtuSlot()})), "<MTU> (0|false)\nASSERT");
    EXPECT_REFUSED(typeOf({mtuSlot() | tag(commentAttribute)}), "slot <MTU> has the tag of an attribute");
    EXPECT_REFUSED(typeOf({mtuSlot() | tag(enabledAttribute)}), "slot <MTU> has the tag of an attribute");
    EXPECT_REFUSED(sunion() | with({stab("General")}), "slot <General> is of a kind that its container");
    EXPECT_REFUSED(sunion() | with({scond("up")}), "cond <up> stands in a container that takes none");
}

TEST(Declarations, GatherListsAndLeaveOutWhatIsAbsent) {
    Slot& absent = snumber("Absent");
    // Lists inside lists dissolve into the type in reading order, and the condition up comes along
    // with b, which depends on it.
    SlotList& inner = slotList() | with({snumber("b") | when("up"), scond("up")});
    CType& type = ctype() | with({snumber("a"), slotList() | with({inner, snumber("c")})});
    realized(type.add(false, absent).add(true, snumber("d"))); // without a path, slots need no id
    EXPECT_EQ(columnNames(type), "a b c d ");
    // A slot added with false is left as it was, so it can be offered again to the query below
    // without counting as added twice.
    EXPECT_EQ(absent.index, Slot::noIndex);
    EXPECT_FALSE(type.getPacker());

    // named comes after withReply because it gives its title to the reply and finds b there.
    CQuery& query = cquery().add(false, absent) | with({snumber("a")}) | withReply({snumber("b")}) |
                    named("Reply", "b") | withStatus({snumber("c")});
    EXPECT_EQ(columnNames(query) + "|" + columnNames(*query.results) + "|" + columnNames(*query.statusType),
              "a |b |c ");
    EXPECT_STREQ(query.results->title, "Reply");
}

} // namespace
