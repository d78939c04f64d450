#pragma once

// How an enumeration, a convertor or an object wants its text to stand out.
enum TextAttrs : unsigned { plainAttrs, boldAttrs, italicAttrs };
