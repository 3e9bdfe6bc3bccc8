#pragma once

#include "base/Math.h"

#include <vector>

// The graph of a map knows no raft: its ways lead from there over the edge, and along the shore. These correct them.

/// A way to that end. Between two who stand on a raft it stays on board, and leads past the mast.
std::vector<base::Vec3> WayOnBoard(std::vector<base::Vec3> way, base::Vec3 end, bool isForPassenger, bool prefersRoads);
/// A passenger's way from somebody, of that length at the most. It ends on deck where it would lead over the edge.
std::vector<base::Vec3> FlightOnBoard(std::vector<base::Vec3> way, base::Vec3 avoided, float length);
