#pragma once

// A view with a drop-down list, for a choice that acts at once. By default such a view takes each value that
// the user's keys pass in the list.
class IFinalChoice {
public:
    virtual void takeOnlyFinalChoices() = 0;

protected:
    ~IFinalChoice() = default;
};
