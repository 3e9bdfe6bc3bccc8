#pragma once

#include "base/Math.h"

#include <vector>

namespace engine {
class Node;
}

// The graph of a map knows no raft: its ways lead from there over the edge, and along the shore. These correct them.

/// A way to that end. Between two who stand on a raft it stays on board, and leads past the mast.
/// `carrier` is null for whoever isn't carried.
std::vector<base::Vec3> WayOnBoard(std::vector<base::Vec3> way, base::Vec3 end, const engine::Node* carrier,
                                   bool prefersRoads);
/// A passenger's way from somebody, of that length at the most. It ends on deck where it would lead over the edge.
std::vector<base::Vec3> FlightOnBoard(std::vector<base::Vec3> way, base::Vec3 avoided, float length);
/// Whether a passenger's step or rush leads over the edge into lava or an abyss, and not to a shore that is at most 1 m
/// farther on or lower, from where he can walk to his goal.
bool LeadsOverEdge(const engine::Node& carrier, base::Vec3 from, base::Vec3 step, base::Vec3 goal);
