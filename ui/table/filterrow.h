#pragma once

#include "ui/table/filterchoices.h"

class IComboBox;
class ITextEdit;
class Toolbar;
class FilterRow;

// What a row knows of the bar around it.
class FilterRowOwner {
public:
    virtual void insertRowAfter(FilterRow* row) = 0;
    virtual void removeRow(FilterRow* row) = 0;
    virtual void enableFilterButton() = 0;
    virtual Point getOperatorSize() = 0; // of the widest choice in all rows, so that they line up
    virtual void placeRows() = 0;

protected:
    ~FilterRowOwner() = default;
};

// One condition of the filter bar: a column, an operator and a value, and buttons for more rows and fewer.
// What was changed and not yet applied is blue, what could not be applied red.
class FilterRow : public IWindow {
public:
    enum class Outcome { made, leftOut, wrong };

    FilterRow(FilterRowOwner& bar, ColumnList* columns);
    ~FilterRow() override;

    const ColumnRecord* getColumn() const; // null while none is offered
    bool hasValueText() const;
    Outcome buildCondition(FilterCondition& condition); // and shows in colours how that went
    void focusValue();
    Point getOperatorSize() const;

    void realize(IWindow* parent) override { createLightweight(parent); }
    void layout() override;
    Point computeSize(int width, int) override;

private:
    IWindow* getValueField() const;
    int getFixedWidth();
    void showValueField(IEnum* choicesOrNull);

    void onColumnChanged(IEvent*);
    void onOperatorChanged(IEvent*);
    void onValueChanged(IEvent*);
    void onAdd(IEvent*) { bar.insertRowAfter(this); }
    void onRemove(IEvent*) { bar.removeRow(this); }

    FilterRowOwner& bar; // its parent
    const Reference<ColumnList> columns;
    const Reference<OperatorList> operators = new OperatorList;
    const Reference<IComboBox> columnChoice, operatorChoice;
    const Reference<ITextEdit> valueText;   // either this is visible
    const Reference<IComboBox> valueChoice; // or this, for a column with named values
    const Reference<Toolbar> buttons;
};
