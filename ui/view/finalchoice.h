#pragma once

// A view for a choice that acts at once. By default such a view tells its value listeners of each value that
// the user's keys pass in its list, and of each letter.
class IFinalChoice {
public:
    virtual void takeOnlyFinalChoices() = 0; // call when the view has its widgets

protected:
    ~IFinalChoice() = default;
};
