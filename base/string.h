#pragma once

#include <concepts>
#include <cstdlib>
#include <string_view>
#include <utility>

#include "base/heap.h"

// The client's byte string: two pointers, and a NUL behind the text once it owns a block. Positions must lie
// within the text (the searches accept any); a count that reaches past the end means "up to the end". A
// std::string_view parameter accepts a string, a C string, or {text, n} for n bytes.
class string {
public:
    static constexpr unsigned npos = 0xFFFFFFFF;

    string() = default;
    string(const string& other) : string(other.first, other.last) {}
    string(string&& other) noexcept { swap(other); }
    string(const char* text) : string(std::string_view(text)) {}
    explicit string(std::string_view text) : string(text.data(), text.data() + text.size()) {}
    string(const char* text, unsigned n) : string(text, text + n) {}
    string(const char* from, const char* to);
    string(unsigned n, char c);
    string(const string& other, unsigned pos, unsigned n) : string(other.part(pos, n)) {}
    ~string() { std::free(first); }

    const char* c_str() const { return first ? first : ""; }
    unsigned size() const { return static_cast<unsigned>(last - first); }
    bool empty() const { return first == last; }
    unsigned capacity() const { return first ? static_cast<unsigned>(blockCapacity(first) - 1) : 0; }
    char& operator[](unsigned i) { return first[i]; }
    const char& operator[](unsigned i) const { return first[i]; }
    char* begin() { return first; }
    char* end() { return last; }
    const char* begin() const { return first; }
    const char* end() const { return last; }
    operator std::string_view() const { return {first, size()}; }

    string& operator=(const string& other) { return assign(other); }
    string& operator=(string&& other) noexcept {
        swap(other);
        return *this;
    }
    // A template, so that `= {}` assigns an empty string and is not taken for a null pointer.
    template<std::same_as<char> Char> string& operator=(const Char* text) { return assign(text); }
    string& assign(std::string_view text);
    string& assign(const char* from, const char* to) { return assign(std::string_view(from, to - from)); }
    string& assign(const char* text, unsigned n) { return assign(std::string_view(text, n)); }
    string& assign(const string& other, unsigned pos, unsigned n) { return assign(other.part(pos, n)); }
    string& assign(unsigned n, char c);

    string& append(char c) {
        makeRoom(size() + 1);
        *last++ = c;
        *last = 0;
        return *this;
    }
    string& append(std::string_view text);
    string& append(const char* from, const char* to) { return append(std::string_view(from, to - from)); }
    string& append(const char* text, unsigned n) { return append(std::string_view(text, n)); }
    string& append(const string& other, unsigned pos, unsigned n) { return append(other.part(pos, n)); }
    string& append(unsigned n, char c) { return insert(last, n, c); }
    void push_back(char c) { append(c); }
    string& operator+=(char c) { return append(c); }
    string& operator+=(std::string_view text) { return append(text); }

    string& insert(char* pos, const char* from, const char* to);
    string& insert(char* pos, unsigned n, char c);
    string& insert(unsigned index, std::string_view text) {
        return insert(first + index, text.data(), text.data() + text.size());
    }
    string& insert(unsigned index, const char* text, unsigned n) {
        return insert(index, std::string_view(text, n));
    }
    string& insert(unsigned index, const string& other, unsigned pos, unsigned n) {
        return insert(index, other.part(pos, n));
    }
    string& insert(unsigned index, unsigned n, char c) { return insert(first + index, n, c); }

    string& erase(char* from, char* to);
    string& erase(char* pos) { return erase(pos, pos + 1); }
    string& erase(unsigned index, unsigned n = npos) { return erase(first + index, endOf(index, n)); }
    void clear() { erase(first, last); }
    void reserve(unsigned n) { makeRoom(n); }
    void resize(unsigned n, char c = 0);

    // Each replaces the bytes between `from` and `to`, or n bytes from pos, with the new text.
    string& replace(char* from, char* to, std::string_view text);
    string& replace(char* from, char* to, const char* text, unsigned n) {
        return replace(from, to, std::string_view(text, n));
    }
    string& replace(char* from, char* to, const char* textFrom, const char* textTo) {
        return replace(from, to, std::string_view(textFrom, textTo - textFrom));
    }
    string& replace(char* from, char* to, unsigned count, char c) {
        return replace(from, to, string(count, c));
    }
    string& replace(unsigned pos, unsigned n, std::string_view text) {
        return replace(first + pos, endOf(pos, n), text);
    }
    string& replace(unsigned pos, unsigned n, const char* text, unsigned length) {
        return replace(pos, n, std::string_view(text, length));
    }
    string& replace(unsigned pos, unsigned n, const string& other, unsigned otherPos, unsigned count) {
        return replace(pos, n, other.part(otherPos, count));
    }
    string& replace(unsigned pos, unsigned n, unsigned count, char c) {
        return replace(pos, n, string(count, c));
    }

    string substr(unsigned pos, unsigned n = npos) const { return string(part(pos, n)); }
    unsigned copy(char* dest, unsigned n, unsigned pos = 0) const; // adds no NUL; returns the bytes copied
    void swap(string& other) noexcept {
        std::swap(first, other.first);
        std::swap(last, other.last);
    }

    // -1, 0 or 1. Bytes compare as signed characters, and a text comes before longer texts that start with
    // it.
    int compare(std::string_view text) const { return compare(*this, text); }
    int compare(unsigned pos, unsigned n, std::string_view text) const { return compare(part(pos, n), text); }
    int compare(unsigned pos, unsigned n, const char* text, unsigned length) const {
        return compare(pos, n, std::string_view(text, length));
    }
    int compare(unsigned pos, unsigned n, const string& other, unsigned otherPos, unsigned count) const {
        return compare(pos, n, other.part(otherPos, count));
    }

    // Each returns an index or npos. The first three look forward from pos, the others backward from pos. The
    // overloads below take one character, or n bytes of a text.
    unsigned find(std::string_view text, unsigned pos = 0) const;
    unsigned find_first_of(std::string_view set, unsigned pos = 0) const;
    unsigned find_first_not_of(std::string_view set, unsigned pos = 0) const;
    unsigned rfind(std::string_view text, unsigned pos = npos) const;
    unsigned find_last_of(std::string_view set, unsigned pos = npos) const;
    unsigned find_last_not_of(std::string_view set, unsigned pos = npos) const;

    unsigned find(char c, unsigned pos = 0) const { return find({&c, 1}, pos); }
    unsigned find_first_of(char c, unsigned pos = 0) const { return find(c, pos); }
    unsigned find_first_not_of(char c, unsigned pos = 0) const { return find_first_not_of({&c, 1}, pos); }
    unsigned rfind(char c, unsigned pos = npos) const { return rfind({&c, 1}, pos); }
    unsigned find_last_of(char c, unsigned pos = npos) const { return rfind(c, pos); }
    unsigned find_last_not_of(char c, unsigned pos = npos) const { return find_last_not_of({&c, 1}, pos); }

    unsigned find(const char* text, unsigned pos, unsigned n) const { return find({text, n}, pos); }
    unsigned find_first_of(const char* set, unsigned pos, unsigned n) const {
        return find_first_of({set, n}, pos);
    }
    unsigned find_first_not_of(const char* set, unsigned pos, unsigned n) const {
        return find_first_not_of({set, n}, pos);
    }
    unsigned rfind(const char* text, unsigned pos, unsigned n) const { return rfind({text, n}, pos); }
    unsigned find_last_of(const char* set, unsigned pos, unsigned n) const {
        return find_last_of({set, n}, pos);
    }
    unsigned find_last_not_of(const char* set, unsigned pos, unsigned n) const {
        return find_last_not_of({set, n}, pos);
    }

private:
    static int compare(std::string_view a, std::string_view b);
    char* endOf(unsigned pos, unsigned n) const { return n < size() - pos ? first + pos + n : last; }
    std::string_view part(unsigned pos, unsigned n) const {
        return {first + pos, static_cast<std::size_t>(endOf(pos, n) - first - pos)};
    }
    bool owns(const char* p) const { return p >= first && p < last; }
    void allocateBlock(std::size_t n);
    void makeRoom(std::size_t n) {
        // A block's size is a multiple of 8, so up to the next multiple there is room without asking the
        // heap.
        if (!first || n > (size() | 7)) grow(n);
    }
    void grow(std::size_t n);
    char* insertGap(char* pos, std::size_t n);

    char* first = nullptr;
    char* last = nullptr;
};

bool operator==(const string& a, std::string_view b);
inline bool operator==(const string& a, const string& b) { return a == std::string_view(b); }
inline bool operator==(const string& a, const char* b) { return a == std::string_view(b); }
inline bool operator<(const string& a, const string& b) { return a.compare(b) < 0; }

inline string operator+(string a, std::string_view b) { return std::move(a.append(b)); }
inline string operator+(string a, char b) { return std::move(a.append(b)); }
inline string operator+(const char* a, const string& b) { return std::move(string(a).append(b)); }
