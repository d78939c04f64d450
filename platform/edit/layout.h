#pragma once

#include <string>
#include <vector>

// The lines in which a text is shown. It breaks at CR LF and at a lone LF, and after a blank or, without one,
// inside a word where it would be wider than its window. Positions count bytes.
class EditLayout {
public:
    struct Measures {
        int widths[256] = {};
        int tab = 1;   // the distance of tab stops
        char mask = 0; // shown in place of every character

        int after(int x, char character) const; // where the next character starts
        bool operator==(const Measures&) const = default;
    };
    struct Line {
        int start = 0, end = 0; // without its break
        bool wrapped = false;   // goes on in the next line
        bool operator==(const Line&) const = default;
    };

    void arrange(const std::string& text, const Measures& measures, int width); // 0: never wraps

    const std::vector<Line>& lines() const { return all; }
    int count() const { return static_cast<int>(all.size()); }
    const Line& line(int index) const { return all[static_cast<std::size_t>(index)]; }
    int lineOf(int position) const;

private:
    std::vector<Line> all{{}};
};
