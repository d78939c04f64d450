#include "gen/slots/layout/category.h"

#include "api/object/iobject.h"
#include "base/iconvertor.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/type/condition.h"
#include "ui/tablepane/itablepane.h"

namespace {

// The entries' values: `all` is the largest number, and the terms count down from it. Any other value is one
// of `choices`.
class CategoryFilter : public ICategoryListener, public IEnum {
public:
    explicit CategoryFilter(const SFilter& declared)
        : slot(declared.filterSlot), terms(declared.terms),
          choices(declared.choices ? declared.choices->getLasting() : nullptr) {}

    void* cast(unsigned id) override { return id == IEnum::castId ? static_cast<IEnum*>(this) : nullptr; }

    bool test(IObject* object, IEnum*, unsigned value) override {
        if (value == all) return true;
        if (const SFilter::Term* term = termOf(value)) return term->resolved->holdsAny(object);
        string chosen;
        return nameOfChoice(value, &chosen) && chosen == slot->toString(object);
    }
    void apply(IObject* object, IEnum*, unsigned value) override {
        string chosen;
        if (value == all || termOf(value) || !nameOfChoice(value, &chosen)) return;
        slot->getConvertor()->parse(slot->shownIn(object), chosen);
    }

    void values(vector<unsigned>& out) override {
        vector<unsigned> listed;
        if (choices) choices->values(listed);
        for (unsigned i = 0; i <= terms.size(); ++i) out.push_back(all - i);
        out.insert(out.end(), listed.begin(), listed.end());
    }
    bool name(unsigned value, string* out) override {
        const SFilter::Term* term = termOf(value);
        if (value != all && !term) return nameOfChoice(value, out);
        if (out) *out = term ? term->label : "all";
        return true;
    }
    bool offers(unsigned value) override {
        return value == all || termOf(value) || (choices && choices->offers(value));
    }
    IEventSource* getEventSource() override { return choices ? choices->getEventSource() : nullptr; }

private:
    static constexpr unsigned all = 0xFFFFFFFF;

    const SFilter::Term* termOf(unsigned value) const {
        const unsigned place = all - 1 - value;
        return place < terms.size() ? &terms[place] : nullptr;
    }
    bool nameOfChoice(unsigned value, string* out) const { return choices && choices->name(value, out); }

    Slot* const slot;
    const vector<SFilter::Term>& terms;
    const Reference<IEnum> choices;
};

} // namespace

SFilter& sfilter(const char* slotName, ValueList choices) {
    auto& filter = declare<SFilter>();
    filter.slotName = slotName;
    filter.choices = choices.holder;
    return filter;
}

SFilter& SFilter::on(const char* conditionName, const char* text) {
    terms.push_back({conditionName, nullptr, text});
    return *this;
}

void SFilter::realize(SlotMaster* master) {
    for (Term& term : terms) term.resolved = &conditionNamed(master, term.condition, "sfilter");
    filterSlot = &slotNamed(master, slotName, "sfilter");
}

void SFilter::addColumn(ITablePane* pane) {
    const Reference<CategoryFilter> categories = new CategoryFilter(*this);
    pane->setCategories(categories, categories);
}
