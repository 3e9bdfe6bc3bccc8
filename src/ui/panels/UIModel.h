#pragma once

#include "base/Math.h"
#include "logic/config/ConfigFwd.h"

namespace engine {
class Node;
}

/// How things of the world stand among the panels.
namespace UIModel {

constexpr int Layer = 5;
constexpr base::Vec3 FacingThePlayer{0, 180, 0};

/// The column "UIPos"; zero without it or without a row.
base::Vec3 Position(const ClientLogic::RowPtr& row);
/// The column "UIScale", in per cent of the parent's size, in the world. Without a row the parent doesn't count.
float Scale(const ClientLogic::RowPtr& row, const engine::Node* parent);

} // namespace UIModel
