#pragma once

// The tests' clock: the client's timers fire only while the test lets time pass, in the order in which they
// are due.
void passTime(unsigned milliseconds);
unsigned countTimers(); // 0: none runs
