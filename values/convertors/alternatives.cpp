/*
 * Lets one value take several forms, each handled by its own convertor on its own part of a
 * record. Reading asks the forms in order which of them accepts the text, while showing and
 * sorting first find the form in use. The base class takes the first form that is set; the derived
 * class looks up a selector number in the record instead. Since the base calls isSet and present
 * virtually, its ordering and its choice of form follow the selector as well.
 */
#include "values/convertors/alternatives.h"

#include <algorithm>

#include "base/check.h"
#include "values/convertors/enums.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/wrapper.h"

namespace {

// One form of the value, which looks at its own part of the record.
struct Form {
    member part;
    Reference<IConvertor> convertor;

    string toString(const void* record) const { return convertor->toString(partOf(record, part)); }
    void parse(void* record, const string& text) const { convertor->parse(partOf(record, part), text); }
    bool isSet(const void* record) const { return convertor->isSet(partOf(record, part)); }
    void clear(void* record) const { convertor->clear(partOf(record, part)); }
    void setNoValue(void* record) const { convertor->setNoValue(partOf(record, part)); }
    bool hasTypedForm(const void* record) const {
        // A form whose convertor takes no text has no typed form, whatever the record holds.
        return convertor->takesText() && convertor->hasTypedForm(partOf(record, part));
    }
    bool less(const void* a, const void* b) const {
        return convertor->less(partOf(a, part), partOf(b, part));
    }
};

class AltConvertor : public IConvertor {
public:
    AltConvertor(const vector<member>& parts, const vector<Reference<IConvertor>>& convertors) {
        // Parts and convertors are paired by index, so both lists need the same length.
        check(parts.size() == convertors.size());
        for (unsigned i = 0; i < parts.size(); ++i) forms.push_back({parts[i], convertors[i]});
    }

    string toString(const void* record) override {
        return forms.empty() ? string() : present(record)->toString(record);
    }
    bool parse(void* record, const string& text) override {
        // The form is chosen before anything is cleared, because the choice depends on what the
        // record shows now.
        const Form* taking = findTaking(record, text);
        for (auto& form : forms) // forms may share their place in the record
            if (&form < taking || form.part.offset != taking->part.offset) form.setNoValue(record);
        if (taking == forms.end()) return false;
        // The result needs no test, as isValid has already accepted the text.
        taking->parse(record, text);
        return true;
    }
    bool isValid(const string& text) override { return findTaking(text) != forms.end(); }
    bool isSet(const void* record) override {
        return std::any_of(forms.begin(), forms.end(), [=](auto& form) { return form.isSet(record); });
    }
    bool hasOptValue(const void* record) override { return !isSet(record); }
    void clear(void* record) override {
        for (auto& form : forms) form.clear(record);
    }
    void setNoValue(void* record) override {
        for (auto& form : forms) form.setNoValue(record);
    }
    string describe() override {
        string text;
        for (auto& form : forms) {
            if (&form != forms.begin()) text += " or ";
            text += form.convertor->describe();
        }
        return text;
    }
    IEventSource* getEventSource() override {
        Reference<IEventSource> joined;
        for (auto& form : forms) joined = joinEventSources(joined, form.convertor->getEventSource());
        // The member keeps the joined source alive for the caller, who gets a plain pointer. The
        // next call replaces it, so a caller that needs it longer must hold a reference.
        return source = joined;
    }
    // One form after the other, each in its own order. Values that aren't set come first.
    bool less(const void* a, const void* b) override {
        const int formOfA = getRank(a), formOfB = getRank(b);
        if (formOfA != formOfB) return formOfA < formOfB;
        // With an address form before a name form, each address sorts before each name, whatever
        // the texts. Two unset records are equal, and the test keeps -1 from being used as an
        // index.
        return formOfA != unset && forms[formOfA].less(a, b);
    }
    bool takesText() override {
        return find([](auto& form) { return form.convertor->takesText(); }) != forms.end();
    }
    bool hasTypedForm(const void* record) override {
        return forms.empty() || present(record)->hasTypedForm(record);
    }
    Secrecy getSecrecy() override {
        Secrecy strictest = Secrecy::None;
        // Depends on the values of Secrecy being declared from the mildest to the strictest.
        for (auto& form : forms) strictest = std::max(strictest, form.convertor->getSecrecy());
        return strictest;
    }

protected:
    // The form that the record's value has; the first one if the value is not set.
    virtual const Form* present(const void* record) const {
        const Form* form = find([=](auto& form) { return form.isSet(record); });
        // With no forms this returns the end, so callers must rule out an empty list before they
        // use the result.
        return form == forms.end() ? forms.begin() : form;
    }
    template<class Test> const Form* find(Test test) const {
        return std::find_if(forms.begin(), forms.end(), test);
    }
    const Form* findTaking(const string& text) const {
        return find([&](auto& form) { return form.convertor->isValid(text); });
    }
    // The text that a record already shows stays in its form, as in a copied object, even if an earlier form
    // could read it too: an interface may be called "100".
    const Form* findTaking(const void* record, const string& text) const {
        if (forms.empty()) return forms.end();
        const Form* form = present(record);
        const bool isShown = form->isSet(record) && form->toString(record) == text;
        // isValid is asked as well, because a convertor may show a text that it doesn't read back.
        return isShown && form->convertor->isValid(text) ? form : findTaking(text);
    }

    vector<Form> forms;

private:
    static constexpr int unset = -1;
    int getRank(const void* record) { return isSet(record) ? int(present(record) - forms.begin()) : unset; }

    Reference<IEventSource> source;
};

class SelectorAltConvertor : public AltConvertor {
public:
    SelectorAltConvertor(const member& selector, const vector<member>& parts,
                         const vector<Reference<IConvertor>>& convertors,
                         const vector<unsigned>& selectorValues)
        : AltConvertor(parts, convertors), selector(selector), selectorValues(selectorValues) {
        // At least one form is required, so `present` can fall back on the first one.
        check(!forms.empty() && selectorValues.size() == forms.size());
    }

    bool parse(void* record, const string& text) override {
        const Form* taking = findTaking(record, text);
        // A text that no form takes leaves the record as it was, unlike in the base class.
        if (taking == forms.end()) return false;
        taking->parse(record, text);
        // The selector is written along with the value and makes this form the present one. The
        // parts of the other forms aren't cleared, as the selector alone says which part counts.
        setValueAt(partOf(record, selector), selectorValues[taking - forms.begin()]);
        return true;
    }
    bool isSet(const void* record) override {
        const unsigned* value = findSelected(record);
        // An unknown selector means unset, although `present` still offers the first form for
        // showing and clearing.
        if (value == selectorValues.end()) return false;
        const Form& form = forms[value - selectorValues.begin()];
        return !form.convertor->hasOptValue(partOf(record, form.part));
    }
    // Clears only the part in use and leaves the selector, so the record stays in the same form.
    void clear(void* record) override { present(record)->clear(record); }
    void setNoValue(void* record) override { present(record)->setNoValue(record); }

private:
    const unsigned* findSelected(const void* record) const {
        // If two forms share a selector value, the earlier one is found.
        return std::find(selectorValues.begin(), selectorValues.end(),
                         valueAt<unsigned>(partOf(record, selector)));
    }
    // The form that the record's selector names, or the first form when the selector's value is unknown.
    const Form* present(const void* record) const override {
        const unsigned* value = findSelected(record);
        return value == selectorValues.end() ? forms.begin()
                                             : forms.begin() + (value - selectorValues.begin());
    }

    const member selector;
    const vector<unsigned> selectorValues;
};

} // namespace

IConvertor* altConvertor(const vector<member>& parts, const vector<Reference<IConvertor>>& convertors) {
    return new AltConvertor(parts, convertors);
}
IConvertor* altConvertor(const member& selector, const vector<member>& parts,
                         const vector<Reference<IConvertor>>& convertors,
                         const vector<unsigned>& selectorValues) {
    return new SelectorAltConvertor(selector, parts, convertors, selectorValues);
}
