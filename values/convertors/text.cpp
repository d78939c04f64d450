/*
 * Handles plain texts, secrets and version names, all stored as strings. TextConvertor checks only
 * the length and sorts in natural order. SecretConvertor changes nothing but the answer about
 * secrecy, and VersionConvertor replaces the order with that of versionCode, which packs a version
 * into one comparable number.
 */
#include "values/convertors/text.h"

#include "base/naturalorder.h"
#include "values/kit/reader.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/writer.h"

namespace {

constexpr unsigned noMaximum = 0xFFFFFFFF;

class TextConvertor : public ValueConvertor<string> {
public:
    TextConvertor(unsigned minLength, unsigned maxLength) : minLength(minLength), maxLength(maxLength) {}

    // size() counts bytes, so a character that takes several bytes in UTF-8 uses up more of the
    // limit.
    bool isValid(const string& text) override { return minLength <= text.size() && text.size() <= maxLength; }
    string describe() override {
        ShortText text;
        if (maxLength == noMaximum) return minLength ? "non empty text" : "text";
        text << "text with ";
        if (minLength) text << "at least " << minLength << " and ";
        return text << "maximum " << maxLength << " symbols";
    }

    int getCategory(const void* value) override {
        const auto& text = valueAt<string>(value);
        if (text.empty()) return 0;
        // Without this cast a byte above 127 could give a negative category where char is signed.
        const auto first = static_cast<unsigned char>(text[0]);
        // Small ASCII letters share the category of their capitals. 0 is kept for empty text.
        return first >= 'a' && first <= 'z' ? first - 'a' + 'A' : first;
    }
    string getCategoryName(const void* value) override {
        const int category = getCategory(value);
        return category ? string(1, static_cast<char>(category)) : string();
    }
    SortPrefix getSortPrefix(const void* value) override { return naturalPrefix(valueAt<string>(value)); }

protected:
    string print(const string& value) override { return value; }
    bool read(const string& text, string& value) override {
        value = text;
        return true;
    }
    bool before(const string& a, const string& b) override { return ::less(a, b); }

private:
    const unsigned minLength, maxLength;
};

class SecretConvertor : public TextConvertor {
public:
    SecretConvertor(unsigned minLength, unsigned maxLength, Secrecy secrecy)
        : TextConvertor(minLength, maxLength), secrecy(secrecy) {}

    Secrecy getSecrecy() override { return secrecy; }

private:
    const Secrecy secrecy;
};

class VersionConvertor : public TextConvertor {
public:
    VersionConvertor() : TextConvertor(0, noMaximum) {}

    SortPrefix getSortPrefix(const void* value) override {
        // The prefix and before() must rest on the same code, or the two would disagree about the
        // order.
        return numberPrefix(versionCode(valueAt<string>(value)));
    }

protected:
    // Texts that aren't versions have the code 0, so they are equal to each other and come before
    // real versions.
    bool before(const string& a, const string& b) override { return versionCode(a) < versionCode(b); }
};

struct Stage {
    std::string_view word;
    char letter;
    unsigned mark; // bits that are set in the last number of the version code
};
// The letters ascend with the stages, which sorts alpha, beta, rc and final in this order within a
// version.
constexpr Stage stages[] = {
    {"alpha", 'a', 0}, {"beta", 'b', 0}, {"rc", 'c', 0}, {"final", 'f', 0}, {"test", 'f', 0x80}};

} // namespace

IConvertor* textConvertor(unsigned minLength, unsigned maxLength) {
    return new TextConvertor(minLength, maxLength);
}
IConvertor* secretConvertor(unsigned minLength, unsigned maxLength, Secrecy secrecy) {
    return new SecretConvertor(minLength, maxLength, secrecy);
}
IConvertor* versionConvertor() { return new VersionConvertor; }

// Packs major, minor, stage letter and last number into one byte each, from high to low. "6.0rc2"
// gives 0x06006302 and "6.0.2" gives 0x06006602, so the release sorts after its candidate. Text
// that doesn't fit the form gives 0.
unsigned versionCode(const string& version) {
    TextReader reader(version);
    unsigned major, minor, number = 0;
    if (!reader.read(major) || !reader.take('.') || !reader.read(minor)) return 0;
    if (reader.take('.') && !reader.read(number)) return 0;

    // A version without a stage counts as final, so "6.0" and "6.0final" have the same code.
    char letter = 'f';
    if (!reader.atEnd()) {
        const Stage* stage = stages;
        while (stage != std::end(stages) && !reader.rest().starts_with(stage->word)) ++stage;
        if (stage == std::end(stages)) return 0;
        reader.skip(stage->word.size());
        letter = stage->letter;
        number |= stage->mark;
    }
    // A stage's number (the 2 of "6.0rc2") and a third number (the 2 of "6.0.2") share one byte of the code,
    // so a version can't have both.
    if (!reader.atEnd() && (number != 0 || !reader.read(number) || !reader.atEnd())) return 0;
    // The parts are joined without a range check, so minor and number must stay below 256 to keep
    // out of the next byte.
    return major << 24 | minor << 16 | static_cast<unsigned>(letter) << 8 | number;
}
