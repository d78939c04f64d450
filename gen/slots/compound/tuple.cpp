/*
 * Joins several slots into one text, a pair of editors or a list of pairs, while the values stay
 * in the members of the parts. STuple hands its children to the slot master and keeps no value
 * itself; its convertor is a chain of the children's convertors that are all given the same
 * record. What a view shows depends on the record, because children that don't belong to it are
 * left out and locked ones can't be edited. SMultiTuple uses an STuple as the element of its list,
 * and an accessor that puts the pairs together from both lists.
 */
#include "gen/slots/compound/tuple.h"

#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/type/layout.h"
#include "gen/type/views.h"
#include "ui/view/views.h"
#include "values/convertors/accessors.h"
#include "values/convertors/wrappers.h"

namespace {

// Slots that aren't an ASlot have no such flag and count as required.
bool isOptional(Slot* slot) {
    auto* const value = dynamic_cast<ASlot*>(slot);
    return value && value->optional;
}

// Moves all children at once, for a slot that treats the tuple as one field: a union, or an option (sopt)
// without an id.
class TupleBinder : public HolderBinder {
public:
    explicit TupleBinder(const vector<Slot*>& children) : children(children) {}

    // Children without a binder are passed over. Each binder is called without asking has() first,
    // so a child deals with its own missing field.
    void unpack(const nv::message& message, void* record) override {
        for (Slot* child : children)
            if (child->binder) child->binder->unpack(message, child->memberIn(record));
    }
    // The tuple is there if at least one child is and no required child is missing. With a
    // required A and an optional B, A alone is enough but B alone isn't; if all children are
    // optional, any one of them will do.
    bool has(const nv::message& message) override {
        bool hasAny = false;
        for (Slot* child : children) {
            if (!child->binder) continue;
            if (child->binder->has(message))
                hasAny = true;
            else if (!isOptional(child))
                return false;
        }
        return hasAny;
    }

private:
    void packParts(nv::message& message, void* record, const PackPart& packPart) override {
        for (Slot* child : children)
            if (child->binder) packPart(*child->binder, message, child->memberIn(record));
    }

    // A reference, because the binder is made in the tuple's constructor, before add() has put any
    // child into the list.
    const vector<Slot*>& children; // the tuple's
};

// A convertor for the child that is given the whole record; null if the child has no convertor. An absent
// value shows no unit either.
IConvertor* convertorOfChild(Slot* child, bool withUnit, bool masksSecrets) {
    IConvertor* convertor = convertorOfPart(child);
    if (!convertor) return nullptr;
    // The order of the wrappers matters: the mask goes inside the unit, so that the unit stays
    // readable, and the step to the child's member goes outermost, because the inner ones work on
    // the child's value.
    if (masksSecrets) convertor = maskedConvertor(convertor);
    if (withUnit && child->unit) convertor = postfixConvertor(convertor, child->unit);
    if (isOptional(child)) convertor = blankConvertor(convertor);
    return partConvertor(child->getMbr(), convertor);
}

} // namespace

STuple::STuple() { field(new TupleBinder(children)); }

STuple& STuple::add(Slot& child) {
    children.push_back(&child);
    return *this;
}

// The children are realized as slots of the record. Nothing is allocated for the tuple.
void STuple::realize(SlotMaster* master) {
    for (Slot* child : children) master->addChild(this, child);
}

// An option (sopt) without an id decides itself when the children travel.
bool STuple::packChildren() { return !parent || parent->packChildren(); }

// Has to match createConvertor(): a single child's convertor expects that child's value, while the
// joined one expects the whole record, for which the member is empty. The count is that of all
// children, even if some are missing from a record.
member STuple::getMbr() { return children.size() == 1 ? children[0]->getMbr() : member(); }

IConvertor* STuple::createConvertor() {
    return children.size() == 1 ? children[0]->createConvertor() : join(children);
}

// Works from the last part to the first, so that each step puts one part in front of the text so
// far: of a, b and c, first c, then b/c, then a/(b/c). Parts without a convertor are skipped, and
// the prefix is added once, around the finished chain.
IConvertor* STuple::join(const vector<Slot*>& parts) const {
    const bool isOnlyShown = readOnly || hasTwoEditors(); // otherwise the text is typed, with its secrets
    IConvertor* rest = nullptr;
    for (unsigned i = parts.size(); i-- > 0;) {
        // Only the last two parts show their units: of three parts, those at 1 and 2 do, since 0 +
        // 2 is less than 3.
        const bool amongLastTwo = i + 2 >= parts.size();
        IConvertor* const part = convertorOfChild(parts[i], amongLastTwo, isOnlyShown);
        if (part) rest = rest ? doubleFieldConvertor({}, part, {}, rest, separator) : part;
    }
    return rest && prefix ? prefixConvertor(rest, prefix) : rest;
}

// The column of a tuple with one child shows all that the child's own column does, so its convertor is the
// child's.
bool STuple::canBeTyped() {
    if (hasTwoEditors()) return true;
    const Reference<IConvertor> only = children.size() == 1 ? convertorOfPart(children[0]) : nullptr;
    return only ? only->takesText() : ATextSlot::canBeTyped();
}

// Each child is locked on its own, so one editor can be read-only beside one that isn't. A child
// that doesn't belong to the record gets no editor; the other then stands alone, without the
// tuple's label, and if both are missing the result is null.
IView* STuple::joinEditors(const void* record, bool readOnlyWindow, const EditorMaker& create) const {
    IView* editors[2] = {};
    for (int i : {1, 0})
        if (Slot* const child = children[i]; !child->isOmitted(record))
            editors[i] = create(child, isLocked(child, record, readOnlyWindow));
    const auto [first, second] = editors;
    if (!first || !second) return first ? first : second;
    return flow ? tupleView(label(), first, second, separator, flowOrientation)
                : tupleView(label(), first, second, separator);
}

IView* STuple::createView(void* record, bool readOnlyWindow) {
    if (hidden) return nullptr;
    if (hasTwoEditors())
        return joinEditors(record, readOnlyWindow,
                           [=](Slot* child, bool readOnly) { return child->createView(record, readOnly); });
    // If a child is missing from the record, the usual convertor would show it all the same, so
    // one is joined from the remaining parts.
    const vector<Slot*> parts = partsIn(record, children);
    const Reference<IConvertor> text = parts.size() == children.size() ? getConvertor() : join(parts);
    const auto isFixed = [=](Slot* part) { return isLocked(part, record, false); };
    // The parts share one text, so a single locked part makes all of it read-only.
    return createTextView(text, record, readOnlyWindow || std::ranges::any_of(parts, isFixed));
}

// With two editors, the children are created through the pane as well, so that they can add their
// own views to the list before the tuple adds the joint one.
IView* STuple::createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) {
    if (hidden || !hasTwoEditors()) return Slot::createView(pane, record, readOnlyWindow, views);
    IView* const view = joinEditors(record, readOnlyWindow, [&](Slot* child, bool readOnly) {
        return child->createView(pane, record, readOnly, views);
    });
    views.add(this, view);
    return view;
}

// Here `split` alone decides, so a read-only tuple or one with three children also gets a column
// for each child. Hiding the tuple has to be checked first, since the children are asked directly.
void STuple::addColumn(ITablePane* pane) {
    if (!split) return Slot::addColumn(pane);
    if (hidden || width == noColumn) return;
    for (Slot* child : children) child->addColumn(pane);
}

int STuple::getFieldWidth() {
    // One character for each separator: children of width 3, 3 and 5 give 2 + 11 = 13. The test
    // for an empty list keeps the unsigned size from wrapping around.
    int sum = children.empty() ? 0 : children.size() - 1;
    for (Slot* child : children)
        if (auto* const value = dynamic_cast<ASlot*>(child)) sum += value->getFieldWidth();
    return sum;
}

SMultiTuple::SMultiTuple() {
    pair.split = pair.flow = true;
    elementSlot = &pair;
}

SMultiTuple::~SMultiTuple() = default;

SMultiTuple& SMultiTuple::add(AMulti& part) {
    parts.push_back(&part);
    return *this;
}

void SMultiTuple::realize(SlotMaster* master) {
    // createAccessor() and the pair's two editors rely on there being exactly two.
    if (parts.size() != 2) refuseDeclaration({"list <", name, "> must have two parts"});
    // Gives the two elements their places within one pair. The layout itself is needed only during
    // this loop; the lists are then added as children and keep their own members in the record.
    RecordLayout layout;
    for (AMulti* part : parts) {
        pair.add(part->element());
        part->placeElement(layout);
    }
    for (AMulti* part : parts) master->addChild(this, part);
}

// A pair can't be edited by halves, so the list is shown only if both parts belong to the record.
IView* SMultiTuple::createView(void* record, bool readOnlyWindow) {
    const bool hasAll = partsIn(record, parts).size() == parts.size();
    return hasAll ? AMulti::createView(record, readOnlyWindow) : nullptr;
}

// Made on first use: the parts get their offsets only after this slot has been realized.
IAccessor* SMultiTuple::createAccessor() {
    // Only the second element's place is passed on: the first was laid out first and starts the
    // pair.
    return tupleAccessor(pair.children[1]->getMbr(), parts[0]->accessor(), parts[0]->getMbr(),
                         parts[1]->accessor(), parts[1]->getMbr());
}

STuple& stuple(const char* name) { return declareSlot<STuple>(name); }
SMultiTuple& smultiTuple(const char* name) { return declareSlot<SMultiTuple>(name); }
