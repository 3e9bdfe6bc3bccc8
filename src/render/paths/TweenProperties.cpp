/*
 * Tween properties that move a node along a spline, run its position or scale between two values,
 * or fade a named colour or its alpha. Validation decides whether the target fits and, for
 * colours, binds the accessors that tick uses. For a path, init records the starting pose,
 * prepareForUse settles direction and lengths, and each tick turns elapsed time into an eased
 * fraction and writes the result to the target.
 */
#include "render/paths/TweenProperties.h"

#include "engine/core/Node.h"
#include "engine/render/Material.h"
#include "render/paths/GoSpline.h"

using base::Color;
using base::Quat;
using base::Vec3;
using engine::Node;

namespace {

// The pointer form of the cast gives null for another type instead of throwing.
bool IsNode(engine::Object& target) { return dynamic_cast<Node*>(&target); }

/// For properties that have accepted their target as one.
Node& NodeOf(const engine::PropertyTween& tween) { return static_cast<Node&>(*tween.Target()); }

// The templates below need a sum and a scaling for colours. These stand above them because
// ordinary lookup from a template finds only what is declared before it. Nothing is clamped, and
// alpha is treated like the rest.
Color operator+(Color x, Color y) { return {x.r + y.r, x.g + y.g, x.b + y.b, x.a + y.a}; }
Color operator*(Color x, float s) { return {x.r * s, x.g * s, x.b * s, x.a * s}; }

} // namespace

TransformPathTweenProperty::TransformPathTweenProperty(std::shared_ptr<GoSpline> path, bool isRelativePosition,
                                                       bool isRelativeRotation, bool useLocalPosition,
                                                       bool useLocalRotation, GoLookAtType lookAtType,
                                                       base::Ref<Node> lookTarget)
    : TweenProperty(isRelativePosition), _path(std::move(path)), _isRelativeRotation(isRelativeRotation),
      _useLocalPosition(useLocalPosition), _useLocalRotation(useLocalRotation), _lookAtType(lookAtType),
      _lookTarget(lookTarget) {}

// The path itself is not compared: two properties on different splines are equal if both move the
// node in the same space.
bool TransformPathTweenProperty::Equals(const TweenProperty& other) const {
    const auto* path = dynamic_cast<const TransformPathTweenProperty*>(&other);
    return path && path->_useLocalPosition == _useLocalPosition;
}

bool TransformPathTweenProperty::validateTarget(engine::Object& target) { return IsNode(target); }

void TransformPathTweenProperty::init(engine::PropertyTween& owner) {
    TweenProperty::init(owner);
    _target = &NodeOf(owner);
    _startValue = _useLocalPosition ? _target->LocalPosition() : _target->Position();
    // Follows the space of the position, not of the rotation, because it serves to turn the points
    // of a relative path.
    _startRotation = _useLocalPosition ? _target->LocalRotation() : _target->Rotation();
    // Starts from the present rotation, so looking along the path begins from there.
    _smoothedRotation = engine::SmoothedQuat(_target->Rotation());
}

void TransformPathTweenProperty::prepareForUse() {
    // A From tween runs the path backwards, and its frame comes from the path instead of the pose
    // that init read.
    if (_ownerTween->IsFrom()) {
        _path->reverseNodes();
        _startValue = _path->getLastNode();
        _startRotation = _path->getLastRotation();
    } else {
        // The path is shared, so it may still be reversed from another use.
        _path->unreverseNodes();
    }
    // Only after the direction is settled, since the measured lengths depend on the order of the
    // nodes.
    _path->buildPath();
    // The look direction comes from world positions, so the rotation has to be set in the world as
    // well.
    if (_lookAtType == GoLookAtType::TargetTransform) _useLocalRotation = false;
}

std::optional<Quat> TransformPathTweenProperty::RotationAt(float fraction, Vec3 point) {
    switch (_lookAtType) {
    case GoLookAtType::TargetTransform:
        if (!_lookTarget) return std::nullopt;
        return Quat::Look(_lookTarget->Position() - _target->Position());
    case GoLookAtType::NextPathNode:
        // Aims at the point that this tick is about to reach, and only sets a goal; the smoothed
        // value follows it.
        _smoothedRotation.SetGoal(Quat::Look(point - _target->Position()));
        return _smoothedRotation.Value();
    case GoLookAtType::Custom:
        // The path's rotation is applied within the starting one when relative, otherwise taken as
        // it is.
        return (_isRelativeRotation ? _startRotation : Quat()) * _path->getRotationOnPath(fraction);
    default:
        return std::nullopt;
    }
}

void TransformPathTweenProperty::tick(float totalElapsedTime) {
    const float fraction = EasedFraction(totalElapsedTime);
    Vec3 point = _path->getPointOnPath(fraction);
    // Points of a relative path are offsets in the starting frame: from (10, 0, 0) without a turn,
    // (2, 0, 0) becomes (12, 0, 0).
    if (_isRelative) point = _startValue + _startRotation * point;
    // Has to come before the move. Afterwards the node would be at the point already, leaving no
    // direction to look in.
    const std::optional<Quat> rotation = RotationAt(fraction, point);

    _useLocalPosition ? _target->SetLocalPosition(point) : _target->SetPosition(point);
    if (rotation) _useLocalRotation ? _target->SetLocalRotation(*rotation) : _target->SetRotation(*rotation);
}

// Changes the stored values in place. A From tween swaps them and ignores the relative flag;
// otherwise a relative 2 with an end of 5 runs from 2 to 7.
template<class T>
void FromToTweenProperty<T>::prepareForUse() {
    if (_ownerTween->IsFrom())
        std::swap(_startValue, _endValue);
    else if (_isRelative)
        _endValue = _startValue + _endValue;
}

template<class T>
T FromToTweenProperty<T>::ValueAt(float totalElapsedTime) const {
    const float fraction = EasedFraction(totalElapsedTime);
    // Exactly the start at 0 and the end at 1. The fraction is not limited here: from 0 to 10, 1.1
    // gives 11.
    return _startValue * (1 - fraction) + _endValue * fraction;
}

// The member bodies are in this source file, so other units can link only against the types
// instantiated here. A new value type needs its own line.
template class FromToTweenProperty<float>;
template class FromToTweenProperty<Vec3>;
template class FromToTweenProperty<Color>;

bool PositionFromToTweenProperty::Equals(const TweenProperty& other) const {
    const auto* position = dynamic_cast<const PositionFromToTweenProperty*>(&other);
    // Local and world position count as different properties.
    return position && position->_useLocalPosition == _useLocalPosition;
}

bool PositionFromToTweenProperty::validateTarget(engine::Object& target) { return IsNode(target); }

void PositionFromToTweenProperty::tick(float totalElapsedTime) {
    Node& node = NodeOf(*_ownerTween);
    const Vec3 value = ValueAt(totalElapsedTime);
    _useLocalPosition ? node.SetLocalPosition(value) : node.SetPosition(value);
}

bool ScaleFromToTweenProperty::validateTarget(engine::Object& target) { return IsNode(target); }

void ScaleFromToTweenProperty::tick(float totalElapsedTime) {
    NodeOf(*_ownerTween).SetLocalScale(ValueAt(totalElapsedTime));
}

// Builds get and set once, so that ticks need no lookup by name. Both hold plain pointers into the
// target and do not keep it alive.
bool NamedColor::Bind(engine::Object& target) {
    if (auto* material = dynamic_cast<engine::Material*>(&target)) {
        const engine::NameId id = name_ == "color" ? "_Color" : name_;
        get = [material, id] { return material->GetColor(id); };
        set = [material, id](Color color) { material->SetColor(id, color); };
        // The accessors are set even when this is false, so the result is what tells whether the
        // colour exists.
        return material->Has(id);
    }
    const base::ObjectRef object(&target);
    const base::FieldInfo* field = object.Type() ? object.Type()->FindField(name_) : nullptr;
    // The member must be exactly a Color. On refusal get and set stay as they were, which is empty
    // after construction.
    if (!field || field->type != &base::TypeOf<Color>()) return false;
    auto* member = static_cast<Color*>(field->In(object.Get()));
    get = [member] { return *member; };
    set = [member](Color color) { *member = color; };
    return true;
}

void AlphaFromToTweenProperty::tick(float totalElapsedTime) {
    // Read anew at each tick; a copy kept from the start would write old red, green and blue back.
    Color color = color_.get();
    color.a = ValueAt(totalElapsedTime);
    color_.set(color);
}
