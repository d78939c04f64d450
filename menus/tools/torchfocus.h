#pragma once

class ITablePane;

// A double click on a flow in Torch's table stops that window's run and narrows its arguments to the flow, as
// far as the clicked column says. The user starts it again.
void narrowTorchOnDoubleClick(ITablePane* flows);

inline constexpr unsigned anyPort = 0; // as a run's argument
