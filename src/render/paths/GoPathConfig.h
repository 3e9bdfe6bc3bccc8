#pragma once

#include "render/paths/GoSpline.h"
#include "render/paths/TweenProperties.h"
#include "resources/tables/Float3.h"
#include "resources/tables/LocalTable.h"

/// One stretch of a configured path.
struct GoATweenConfigItem {
    virtual ~GoATweenConfigItem() = default;

    float duration = 0;

    template<class V>
    void Fields(V& v) {
        v("duration", duration);
    }
};

struct GoDelayConfigItem final : GoATweenConfigItem {};

struct GoTweenConfigItem final : GoATweenConfigItem {
    GoSplineType SplineType = GoSplineType::StraightLine;
    engine::GoEaseType easyType = engine::GoEaseType::Linear; // kept for the tools: paths are flown at an even pace
    GoLookAtType lookAtType = GoLookAtType::None;
    std::vector<Float3> Positions;
    std::vector<Float4> Rotations;
    std::vector<Float3> ControlPositions;
    std::vector<Float4> ControlRotations;
    std::vector<std::vector<std::string>> messages; // the text events of each node
    std::vector<Float3> dofs;

    /// On lists of its own.
    std::shared_ptr<GoSpline> MakeSpline() const;

    template<class V>
    void Fields(V& v) {
        GoATweenConfigItem::Fields(v);
        v("SplineType", SplineType);
        v("easyType", easyType);
        v("lookAtType", lookAtType);
        v("Positions", Positions);
        v("Rotations", Rotations);
        v("ControlPositions", ControlPositions);
        v("ControlRotations", ControlRotations);
        v("messages", messages);
        v("dofs", dofs);
    }
};

struct GoPathConfigItem {
    int ID = 0;
    std::string Name; // with the pose: of the node on which it was authored
    Float3 Position;
    Float4 Rotation;
    bool relativePosition = false, relativeRotation = false; // to the pose of what is moved
    std::vector<std::shared_ptr<GoATweenConfigItem>> paths;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("Name", Name);
        v("Position", Position);
        v("Rotation", Rotation);
        v("relativePosition", relativePosition);
        v("relativeRotation", relativeRotation);
        v("paths", paths);
    }
};

/// The paths along which the camera and the things of a level move.
class GoPathConfig : public LocalDicConfig<GoPathConfig, GoPathConfigItem, &GoPathConfigItem::ID> {
public:
    /// Null for an unknown id.
    const GoPathConfigItem* operator[](int id) const { return GetData(id).get(); }
    static std::string GetPath();
};

/// Between the vectors of rows and those of the maths.
template<class To, class From>
std::vector<To> ConvertAll(const std::vector<From>& list) {
    std::vector<To> converted;
    for (const From& value : list) converted.push_back(static_cast<To>(value));
    return converted;
}
