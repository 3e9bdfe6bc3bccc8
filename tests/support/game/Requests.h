#pragma once

#include <string>
#include <string_view>

/// Sent messages, "610:0102 777:05", in readable form. Commands show their numbers, arguments and text: "44/1: 8 1"
/// asks service 44, "player 10: 7", "world 10: 1 Mira", "guild 5: 7", "friend 6: Mira" and "rank 1:" their parts of the
/// server. The others stay as they are.
std::string ShowRequests(std::string_view sent);
