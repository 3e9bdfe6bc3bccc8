#pragma once

#include "base/Enums.h"
#include "engine/tween/TweenChain.h"

class GoSpline;

/// How a path turns what it moves: not at all, as its nodes say, along its way, or towards a target.
#define GO_LOOK_AT_TYPES(X) X(None, 0) X(Custom, 1) X(NextPathNode, 2) X(TargetTransform, 3)
BASE_ENUM(GoLookAtType, int, GO_LOOK_AT_TYPES)

namespace engine {
class Node;
}

/// Moves a node along a spline. A relative path starts from the pose that the node has when the tween is built.
class TransformPathTweenProperty final : public engine::TweenProperty {
public:
    TransformPathTweenProperty(std::shared_ptr<GoSpline> path, bool isRelativePosition, bool isRelativeRotation,
                               bool useLocalPosition, bool useLocalRotation, GoLookAtType lookAtType,
                               base::Ref<engine::Node> lookTarget = {});

    GoSpline& Path() const { return *_path; }
    bool useLocalPosition() const { return _useLocalPosition; }
    bool useLocalRotation() const { return _useLocalRotation; }

    bool Equals(const TweenProperty& other) const override;
    bool validateTarget(engine::Object& target) override;
    void init(engine::PropertyTween& owner) override;
    void prepareForUse() override;
    void tick(float totalElapsedTime) override;

private:
    /// None where the path leaves it alone.
    std::optional<base::Quat> RotationAt(float fraction, base::Vec3 point);

    std::shared_ptr<GoSpline> _path;
    bool _isRelativeRotation, _useLocalPosition, _useLocalRotation;
    GoLookAtType _lookAtType;
    base::Ref<engine::Node> _target, _lookTarget;
    base::Vec3 _startValue; // with the rotation: the frame of a relative path
    base::Quat _startRotation;
    engine::SmoothedQuat _smoothedRotation;
};

/// Runs between two given values. The end of a relative one is an offset from its start.
template<class T>
class FromToTweenProperty : public engine::TweenProperty {
public:
    void prepareForUse() override;

protected:
    FromToTweenProperty(T startValue, T endValue, bool isRelative)
        : TweenProperty(isRelative), _startValue(startValue), _endValue(endValue) {}

    T ValueAt(float totalElapsedTime) const;

private:
    T _startValue, _endValue;
};

class PositionFromToTweenProperty final : public FromToTweenProperty<base::Vec3> {
public:
    PositionFromToTweenProperty(base::Vec3 startValue, base::Vec3 endValue, bool isRelative = false,
                                bool useLocalPosition = false)
        : FromToTweenProperty(startValue, endValue, isRelative), _useLocalPosition(useLocalPosition) {}

    bool useLocalPosition() const { return _useLocalPosition; }

    bool Equals(const TweenProperty& other) const override;
    bool validateTarget(engine::Object& target) override;
    void tick(float totalElapsedTime) override;

private:
    bool _useLocalPosition;
};

class ScaleFromToTweenProperty final : public FromToTweenProperty<base::Vec3> {
public:
    ScaleFromToTweenProperty(base::Vec3 startValue, base::Vec3 endValue, bool isRelative = false)
        : FromToTweenProperty(startValue, endValue, isRelative) {}
    ScaleFromToTweenProperty(float startValue, float endValue, bool isRelative = false)
        : FromToTweenProperty(base::Vec3::One * startValue, base::Vec3::One * endValue, isRelative) {}

    bool validateTarget(engine::Object& target) override;
    void tick(float totalElapsedTime) override;
};

/// A colour that a tween finds by its name: a described member of any object, or a value of a material.
class NamedColor {
public:
    explicit NamedColor(std::string name) : name_(std::move(name)) {}

    const std::string& Name() const { return name_; }
    /// False when the object has no such colour.
    bool Bind(engine::Object& target);

    // While the object lives.
    std::function<base::Color()> get;
    std::function<void(base::Color)> set;

private:
    std::string name_;
};

class ColorFromToTweenProperty final : public FromToTweenProperty<base::Color> {
public:
    ColorFromToTweenProperty(std::string propertyName, base::Color fromValue, base::Color endValue,
                             bool isRelative = false)
        : FromToTweenProperty(fromValue, endValue, isRelative), color_(std::move(propertyName)) {}

    std::string_view propertyName() const override { return color_.Name(); }
    bool validateTarget(engine::Object& target) override { return color_.Bind(target); }
    void tick(float totalElapsedTime) override { color_.set(ValueAt(totalElapsedTime)); }

private:
    NamedColor color_;
};

using AbstractAlphaTweenProperty = FromToTweenProperty<float>;

/// Leaves the other three channels to whoever sets them meanwhile.
class AlphaFromToTweenProperty final : public AbstractAlphaTweenProperty {
public:
    AlphaFromToTweenProperty(std::string propertyName, float fromValue, float endValue, bool isRelative = false)
        : FromToTweenProperty(fromValue, endValue, isRelative), color_(std::move(propertyName)) {}

    std::string_view propertyName() const override { return color_.Name(); }
    bool validateTarget(engine::Object& target) override { return color_.Bind(target); }
    void tick(float totalElapsedTime) override;

private:
    NamedColor color_;
};
