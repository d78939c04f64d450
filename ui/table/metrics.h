#pragma once

// The measures of a table, in pixels.
constexpr int headerHeight = 17;
constexpr int lineHeight = 15;                       // of every line of a row: cells, comment, note, pairs
constexpr int firstBandHeight = 17, bandHeight = 20; // a category's title
constexpr int cellLeftMargin = 2, cellRightMargin = 3;
constexpr int titleMargins = 4, titleMarginsWithMark = 16; // the part of a header cell not for its title
constexpr int rowIconSize = 16, treeIndent = 16;
constexpr int pairNameGap = 10; // in detail mode, between a name and its value
