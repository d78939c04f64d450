#pragma once

class ITablePane;
class Slot;

// A double click on a flow in Torch's table stops that window's run and narrows its filters to the flow; the
// clicked column decides which filter. The user starts the run again.
void narrowTorchOnDoubleClick(ITablePane* flows);

// Stands behind the arguments. It finds their editors, in which the new filters replace what was typed.
Slot& torchForm();

inline constexpr unsigned anyPort = 0; // the value of the filter "Port" that lets all ports pass
