#pragma once

#include <string>
#include <vector>

// The lines in which a text is shown. A line ends at CR LF or at a lone LF. A line that would be wider than
// the window wraps after its last blank, or inside a word when it has no blank. Positions count bytes.
class EditLayout {
public:
    struct Measures {
        int widths[256] = {};
        int tab = 1;   // the distance of tab stops
        char mask = 0; // for passwords: shown in place of every character; 0: none

        int after(int x, char character) const; // where the next character starts
        bool operator==(const Measures&) const = default;
    };
    struct Line {
        int start = 0, end = 0; // positions in the text, without the line break
        bool wrapped = false;   // goes on in the next line
        bool operator==(const Line&) const = default;
    };

    void arrange(const std::string& text, const Measures& measures, int width); // width 0: never wraps

    const std::vector<Line>& lines() const { return all; }
    int count() const { return static_cast<int>(all.size()); }
    const Line& line(int index) const { return all[static_cast<std::size_t>(index)]; }
    int lineOf(int position) const;

private:
    std::vector<Line> all{{}};
};
