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
    virtual Point getOperatorSize() = 0; // the widest operator box of all rows, so that the rows line up
    virtual void placeRows() = 0;

protected:
    ~FilterRowOwner() = default;
};

// One condition of the filter bar: a column, an operator and a value, with buttons to add and remove a row. A
// field that was changed but not yet applied is blue; a field that could not be applied is red.
class FilterRow : public IWindow {
public:
    enum class Outcome { made, leftOut, wrong };

    FilterRow(FilterRowOwner& bar, ColumnList* columns);
    ~FilterRow() override;

    const ColumnRecord* getColumn() const; // null while none is offered
    bool hasValueText() const;
    Outcome buildCondition(FilterCondition& condition); // and colours a wrong field red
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
    const Reference<ITextEdit> valueText;   // visible unless valueChoice is
    const Reference<IComboBox> valueChoice; // visible for a column with named values
    const Reference<Toolbar> buttons;
};
