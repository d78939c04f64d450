#pragma once

#include <algorithm>
#include <concepts>
#include <cstdlib>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <utility>

#include "base/heap.h"

// The untyped core of all vectors: two pointers into one block. It knows only bytes.
class vector_base {
public:
    vector_base() = default;
    vector_base(const vector_base&) = delete;
    vector_base& operator=(const vector_base&) = delete;
    ~vector_base() { std::free(first); }

    void reserve_raw(std::size_t bytes) { reserve_raw(bytes, "vector_base::reserve_raw out of memory"); }
    // Opens room for `count` elements at `pos`, and returns its address for the caller to fill.
    void* insertGap(void* pos, std::size_t count, std::size_t elementSize);
    void* erase(void* from, void* to);
    void swap(vector_base& other) noexcept {
        std::swap(first, other.first);
        std::swap(last, other.last);
    }

protected:
    void reserve_raw(std::size_t bytes, const char* textWhenFull);

    char* first = nullptr;
    char* last = nullptr;
};

class tree_base;

// Types whose objects may point into themselves: trees, and the standard library's strings, containers and
// functions. So may a class that has such a member, but this concept can't detect that.
// clang-format off
template<class T> concept MayPointIntoItself = std::derived_from<T, tree_base> ||
    requires { typename T::allocator_type; } || requires { typename T::result_type; };
// clang-format on

// The client's array. Elements move as raw bytes, so an element must not point into itself: a class that is
// or holds a tree, or a string, container or function of the standard library, belongs in a std::vector or a
// list. Positions must lie within the vector. When the block is full, push_back doubles it and other
// operations grow it by exactly what they need, but a vector of bytes always grows to at least twice its
// size.
template<class T> class vector : public vector_base {
    static constexpr bool ofBytes = std::same_as<T, unsigned char>;

public:
    using value_type = T;
    using iterator = T*;
    using const_iterator = const T*;

    vector() = default;
    explicit vector(unsigned n) { std::uninitialized_value_construct_n(allocate(n), n); }
    vector(unsigned n, const T& value) { std::uninitialized_fill_n(allocate(n), n, value); }
    vector(const T* from, const T* to) { std::uninitialized_copy(from, to, allocate(to - from)); }
    vector(std::initializer_list<T> values) : vector(values.begin(), values.end()) {}
    vector(const vector& other) : vector(other.begin(), other.end()) {}
    vector(vector&& other) noexcept { swap(other); }
    ~vector() {
        static_assert(!MayPointIntoItself<T>, "a vector moves its elements as raw bytes");
        std::destroy(begin(), end());
    }

    vector& operator=(const vector& other) {
        assign(other.begin(), other.end());
        return *this;
    }
    vector& operator=(vector&& other) noexcept {
        swap(other);
        return *this;
    }
    void assign(unsigned n, const T& value) {
        const T copy = value; // `value` may be one of the elements that clear() destroys
        clear();
        insert(end(), n, copy);
    }
    void assign(const T* from, const T* to) {
        if (from == begin() && to == end()) return;
        if (owns(from)) {
            *this = vector(from, to);
            return;
        }
        clear();
        insert(end(), from, to);
    }

    unsigned size() const { return static_cast<unsigned>(end() - begin()); }
    bool empty() const { return first == last; }
    unsigned capacity() const { return static_cast<unsigned>(blockCapacity(first) / sizeof(T)); }
    T& operator[](unsigned i) { return begin()[i]; }
    const T& operator[](unsigned i) const { return begin()[i]; }
    T& back() { return end()[-1]; }
    const T& back() const { return end()[-1]; }
    T* begin() { return reinterpret_cast<T*>(first); }
    T* end() { return reinterpret_cast<T*>(last); }
    const T* begin() const { return reinterpret_cast<const T*>(first); }
    const T* end() const { return reinterpret_cast<const T*>(last); }

    void push_back(const T& value) {
        if (isFull()) return push_back(T(value)); // copy first: growing may free the value's block
        new (last) T(value);
        last += sizeof(T);
    }
    void push_back(T&& value) {
        if (isFull()) {
            T moved(std::move(value));
            reserve(std::max(2 * size(), 1u));
            new (last) T(std::move(moved));
        } else {
            new (last) T(std::move(value));
        }
        last += sizeof(T);
    }

    // Both return the position of the first new element.
    T* insert(T* pos, unsigned n, const T& value) {
        if (owns(&value)) return insert(pos, n, T(value));
        return std::uninitialized_fill_n(makeGap(pos, n), n, value) - n;
    }
    T* insert(T* pos, const T* from, const T* to) {
        if (owns(from)) {
            const vector copy(from, to);
            return insert(pos, copy.begin(), copy.end());
        }
        return std::uninitialized_copy(from, to, makeGap(pos, to - from)) - (to - from);
    }
    T* erase(T* from, T* to) {
        std::destroy(from, to);
        return static_cast<T*>(vector_base::erase(from, to));
    }
    T* erase(T* pos) { return erase(pos, pos + 1); }
    void clear() { erase(begin(), end()); }

    void resize(unsigned n, const T& value = T()) {
        if (n < size())
            erase(begin() + n, end());
        else
            insert(end(), n - size(), value);
    }
    void reserve(unsigned n) {
        if constexpr (ofBytes) {
            if (n > blockCapacity(first))
                reserve_raw(std::max({std::size_t(n), 2 * std::size_t(size()), std::size_t(16)}),
                            textWhenFull);
        } else {
            reserve_raw(std::size_t(n) * sizeof(T));
        }
    }

    vector subvector(unsigned pos, unsigned n) const requires ofBytes {
        return {begin() + pos, begin() + pos + std::min(n, size() - pos)};
    }
    // Makes room for n bytes. If the block had to grow, its unused bytes are set to zero.
    void growZeroed(unsigned n) requires ofBytes {
        if (n <= capacity()) return;
        reserve(n);
        std::memset(last, 0, capacity() - size());
    }

private:
    static constexpr const char* textWhenFull =
        ofBytes ? "vector<unsigned char>::alloc_int out of memory" : "vector_base::reserve_raw out of memory";

    T* allocate(std::size_t n) { // for the constructors: takes no spare room
        reserve_raw(n * sizeof(T), textWhenFull);
        return static_cast<T*>(insertGap(first, n, sizeof(T)));
    }
    bool isFull() const {
        // A block's size is a multiple of 8, so up to the next multiple there is room without asking the
        // heap.
        const std::size_t used = last - first, started = used % 8;
        return (started == 0 || started + sizeof(T) > 8) && blockCapacity(first) < used + sizeof(T);
    }
    bool owns(const T* p) const { return p >= begin() && p < end(); }
    T* makeGap(T* pos, std::size_t n) {
        const std::size_t index = pos - begin();
        if constexpr (ofBytes) reserve(size() + n);
        return static_cast<T*>(insertGap(begin() + index, n, sizeof(T)));
    }
};

template<class T> bool operator==(const vector<T>& a, const vector<T>& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end());
}
