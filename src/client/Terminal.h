#pragma once

#include <string>
#include <string_view>

/// A text as the terminal may have it. Other players and servers wrote some of it: nothing of theirs steers the
/// terminal, hides what stands there, or passes for a line of ours.
std::string ForTerminal(std::string_view text);
