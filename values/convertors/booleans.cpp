/*
 * Shows a one-byte flag as one of two fixed texts and reads a flag from its usual words.
 */
#include "values/convertors/booleans.h"

#include "values/kit/valueconvertor.h"

namespace {

// Any byte but 0 is true.
class BoolConvertor : public ShownConvertor<unsigned char> {
public:
    // Only the pointers are kept, so the texts must outlive the convertor, as literals do.
    BoolConvertor(const char* yes, const char* no) : yes(yes), no(no) {}

    bool isSet(const void*) override { return true; }
    string describe() override { return "boolean"; }

protected:
    string print(const unsigned char& value) override { return value ? yes : no; }
    // Sorts by the flag and not by its text; the bytes 1 and 2 count as equal.
    bool before(const unsigned char& a, const unsigned char& b) override { return !a && b; }

private:
    const char *const yes, *const no;
};

} // namespace

IConvertor* boolConvertor() { return new BoolConvertor("yes", "no"); }
IConvertor* invertedBoolConvertor() { return new BoolConvertor("no", "yes"); }
IConvertor* notConvertor() { return new BoolConvertor("!", ""); }

bool parseBool(const string& text, bool* value) {
    const bool yes = text == "yes" || text == "true";
    // The match is exact, so "Yes" fails, and a failure leaves *value alone.
    if (!yes && text != "no" && text != "false") return false;
    *value = yes;
    return true;
}
