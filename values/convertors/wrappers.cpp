#include "values/convertors/wrappers.h"

#include "base/client.h"
#include "values/convertors/enums.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/wrapper.h"

namespace {

class PartConvertor : public Wrapper {
public:
    PartConvertor(const member& part, IConvertor* inner) : Wrapper(inner), part(part) {}

    string toString(const void* value) override { return inner->toString(partOf(value, part)); }
    bool parse(void* value, const string& text) override { return inner->parse(partOf(value, part), text); }
    bool isSet(const void* value) override { return inner->isSet(partOf(value, part)); }
    void clear(void* value) override { inner->clear(partOf(value, part)); }
    void setNoValue(void* value) override { inner->setNoValue(partOf(value, part)); }
    bool less(const void* a, const void* b) override { return inner->less(partOf(a, part), partOf(b, part)); }
    bool hasTypedForm(const void* value) override { return inner->hasTypedForm(partOf(value, part)); }

private:
    const member part;
};

class MemberConvertor : public PartConvertor {
public:
    using PartConvertor::PartConvertor;

    string toString(const void* value) override {
        return isSet(value) ? PartConvertor::toString(value) : string();
    }
    bool parse(void* value, const string& text) override {
        setValueAt(value, true);
        return PartConvertor::parse(value, text);
    }
    bool isSet(const void* value) override { return valueAt<unsigned char>(value) != 0; }
    bool hasOptValue(const void* value) override { return !isSet(value); }
    void clear(void* value) override {
        setValueAt(value, true);
        PartConvertor::clear(value);
    }
    void setNoValue(void* value) override { setValueAt(value, false); }
    bool less(const void* a, const void* b) override {
        if (!isSet(a) || !isSet(b)) return isSet(b) && !isSet(a);
        return PartConvertor::less(a, b);
    }
};

class MaskedConvertor : public Wrapper {
public:
    MaskedConvertor(IConvertor* inner, Secrecy secrecy) : Wrapper(inner), secrecy(secrecy) {}

    string toString(const void* value) override { return isMasked() ? mask : inner->toString(value); }
    bool isSet(const void* value) override { return isMasked() || inner->isSet(value); }
    string getTooltip(const string& text) override { return inner->getTooltip(text); }
    IEventSource* getEventSource() override {
        const Reference<IEventSource> kept = inner->getEventSource();
        return source = joinEventSources(kept, getHidePasswordsNotifier());
    }
    bool less(const void* a, const void* b) override { return !isMasked() && inner->less(a, b); }
    int getCategory(const void* value) override { return isMasked() ? -1 : inner->getCategory(value); }
    string getCategoryName(const void* value) override {
        return isMasked() ? mask : inner->getCategoryName(value);
    }
    unsigned getAttrs(const void* value) override { return isMasked() ? 0 : inner->getAttrs(value); }
    Secrecy getSecrecy() override { return Secrecy::None; }

private:
    static constexpr const char* mask = "*****";
    bool isMasked() const { return secrecy == Secrecy::Full || isHidingPasswords(); }

    const Secrecy secrecy;
    Reference<IEventSource> source;
};

class BlankConvertor : public Wrapper {
public:
    using Wrapper::Wrapper;

    string toString(const void* value) override { return isSet(value) ? inner->toString(value) : string(); }
    bool parse(void* value, const string& text) override {
        if (!text.empty()) return inner->parse(value, text);
        if (isSet(value)) setNoValue(value);
        return true;
    }
    void setNoValue(void* value) override { inner->setNoValue(value); }
    bool isValid(const string& text) override { return text.empty() || inner->isValid(text); }
    bool hasTypedForm(const void* value) override { return inner->hasTypedForm(value); }
    bool hasOptValue(const void* value) override { return !isSet(value); }
};

class DoubleFieldConvertor : public IConvertor {
public:
    DoubleFieldConvertor(const member& firstPart, IConvertor* first, const member& secondPart,
                         IConvertor* second, const string& separator)
        : firstPart(firstPart), secondPart(secondPart), first(first), second(second), separator(separator) {}

    string toString(const void* value) override {
        string text = first->toString(partOf(value, firstPart));
        const string rest = second->toString(partOf(value, secondPart));
        if (!text.empty() && !rest.empty()) text += separator;
        return text += rest;
    }
    bool parse(void* value, const string& text) override {
        const bool taken = first->parse(partOf(value, firstPart), firstPiece(text));
        return second->parse(partOf(value, secondPart), secondPiece(text)) && taken;
    }
    bool isValid(const string& text) override {
        return first->isValid(firstPiece(text)) && second->isValid(secondPiece(text));
    }
    bool isSet(const void* value) override {
        return first->isSet(partOf(value, firstPart)) || second->isSet(partOf(value, secondPart));
    }
    void clear(void* value) override {
        first->clear(partOf(value, firstPart));
        second->clear(partOf(value, secondPart));
    }
    void setNoValue(void* value) override {
        first->setNoValue(partOf(value, firstPart));
        second->setNoValue(partOf(value, secondPart));
    }
    string describe() override { return "double field"; }
    IEventSource* getEventSource() override {
        // Held, because the next call may reach the same object, which would then replace and free this
        // source.
        const Reference<IEventSource> kept = first->getEventSource();
        return source = joinEventSources(kept, second->getEventSource());
    }
    bool less(const void* a, const void* b) override {
        if (first->less(partOf(a, firstPart), partOf(b, firstPart))) return true;
        if (first->less(partOf(b, firstPart), partOf(a, firstPart))) return false;
        return second->less(partOf(a, secondPart), partOf(b, secondPart));
    }
    bool takesText() override { return first->takesText() && second->takesText(); }
    bool hasTypedForm(const void* value) override {
        return first->hasTypedForm(partOf(value, firstPart)) &&
               second->hasTypedForm(partOf(value, secondPart));
    }
    Secrecy getSecrecy() override { return std::max(first->getSecrecy(), second->getSecrecy()); }

private:
    // Without the separator, all of the text belongs to the first part.
    string firstPiece(const string& text) const { return text.substr(0, text.find(separator)); }
    string secondPiece(const string& text) const {
        const unsigned found = text.find(separator);
        return found == string::npos ? string() : text.substr(found + separator.size());
    }

    const member firstPart, secondPart;
    const Reference<IConvertor> first, second;
    const string separator;
    Reference<IEventSource> source;
};

class TristateConvertor : public ShownWrapper {
public:
    using ShownWrapper::ShownWrapper;

    string toString(const void* value) override {
        return isNegated(value) ? "!" + inner->toString(value) : inner->toString(value);
    }
    bool isSet(const void* value) override { return isNegated(value) || inner->isSet(value); }
    void clear(void*) override {}
    bool less(const void* a, const void* b) override {
        return isNegated(a) == isNegated(b) ? inner->less(a, b) : isNegated(b);
    }

private:
    static bool isNegated(const void* value) {
        return static_cast<const unsigned char*>(value)[sizeof(unsigned)] != 0;
    }
};

class PrefixConvertor : public ShownWrapper {
public:
    PrefixConvertor(IConvertor* inner, const string& label, bool onlyWhenSet)
        : ShownWrapper(inner), label(label), onlyWhenSet(onlyWhenSet) {}

    string toString(const void* value) override {
        return onlyWhenSet && !isSet(value) ? string() : label + inner->toString(value);
    }

private:
    const string label;
    const bool onlyWhenSet;
};

class PostfixConvertor : public ShownWrapper {
public:
    PostfixConvertor(IConvertor* inner, const string& unit) : ShownWrapper(inner), unit(unit) {}

    string toString(const void* value) override { return inner->toString(value) + unit; }

private:
    const string unit;
};

} // namespace

IConvertor* partConvertor(const member& part, IConvertor* inner) { return new PartConvertor(part, inner); }
IConvertor* memberConvertor(const member& part, IConvertor* inner) {
    return new MemberConvertor(part, inner);
}
IConvertor* maskedConvertor(IConvertor* inner, Secrecy atLeast) {
    const Secrecy secrecy = std::max(inner->getSecrecy(), atLeast);
    return secrecy == Secrecy::None ? inner : new MaskedConvertor(inner, secrecy);
}
IConvertor* blankConvertor(IConvertor* inner) { return new BlankConvertor(inner); }
IConvertor* doubleFieldConvertor(const member& firstPart, IConvertor* first, const member& secondPart,
                                 IConvertor* second, const string& separator) {
    return new DoubleFieldConvertor(firstPart, first, secondPart, second, separator);
}
IConvertor* tristateConvertor(IConvertor* inner) { return new TristateConvertor(inner); }
IConvertor* prefixConvertor(IConvertor* inner, const string& label) {
    return new PrefixConvertor(inner, label, false);
}
IConvertor* prefixConvertor(const member& part, IConvertor* inner, const string& label, bool onlyWhenSet) {
    return new PrefixConvertor(partConvertor(part, inner), label, onlyWhenSet);
}
IConvertor* postfixConvertor(IConvertor* inner, const string& unit) {
    return new PostfixConvertor(inner, unit);
}
