#include "world/actions/ActorAction.h"

// Stand-in: the kinds of action.
namespace Com::GameAction {
std::span<const ActionCreator::Kind> ActionCreator::AvatarKinds() { return {}; }
std::span<const ActionCreator::Kind> ActionCreator::ControlKinds() { return {}; }
std::span<const ActionCreator::Kind> ActionCreator::EffectKinds() { return {}; }
std::span<const ActionCreator::Kind> ActionCreator::MoveKinds() { return {}; }
} // namespace Com::GameAction
