#pragma once

#include "engine/core/Component.h"
#include "engine/render/GizmoDrawer.h"
#include "render/paths/GoPathConfig.h"

/// One stretch of a path while it is authored.
struct GoDummyPathBaseData {
    explicit GoDummyPathBaseData(int index = 0, float duration = 0) : index(index), duration(duration) {}
    virtual ~GoDummyPathBaseData() = default;

    bool fold = true; // it isn't drawn
    int index;        // its place in the path
    float duration;

    virtual std::shared_ptr<GoATweenConfigItem> ToConfig() const { return nullptr; }

    template<class V>
    void Fields(V& v) {
        v("fold", fold);
        v("index", index);
        v("duration", duration);
    }
};

struct GoDummyPathDelayData final : GoDummyPathBaseData {
    explicit GoDummyPathDelayData(int index = 0) : GoDummyPathBaseData(index) {}
    GoDummyPathDelayData(int index, const GoDelayConfigItem& item) : GoDummyPathBaseData(index, item.duration) {}

    std::shared_ptr<GoATweenConfigItem> ToConfig() const override;
};

struct GoDummyPathTweenData final : GoDummyPathBaseData {
    explicit GoDummyPathTweenData(int index = 0) : GoDummyPathBaseData(index) {}
    GoDummyPathTweenData(int index, const GoTweenConfigItem& item);

    GoSplineType splineType = GoSplineType::CatmullRom;
    engine::GoEaseType easyType = engine::GoEaseType::Linear;
    GoLookAtType lookAtType = GoLookAtType::Custom;
    std::vector<base::Vec3> nodes = std::vector<base::Vec3>(2), cNodes, dofs = nodes;
    std::vector<base::Quat> rotations = std::vector<base::Quat>(2), cRotations;
    std::vector<std::vector<std::string>> messages = decltype(messages)(2);
    bool snapControl = true;

    // Keep one list of messages for each node.
    void append() { messages.emplace_back(); }
    void Insert(int at);
    void remove(int at);

    std::shared_ptr<GoATweenConfigItem> ToConfig() const override;

    template<class V>
    void Fields(V& v) {
        GoDummyPathBaseData::Fields(v);
        v("splineType", splineType);
        v("easyType", easyType);
        v("lookAtType", lookAtType);
        v("nodes", nodes);
        v("rotations", rotations);
        v("cNodes", cNodes);
        v("cRotations", cRotations);
        v("messages", messages);
        v("dofs", dofs);
        v("snapControl", snapControl);
    }
};

/// A path as designers place it in a scene, on its way to and from the table.
class GoDummyPath : public engine::Component, public engine::GizmoDrawer {
public:
    int ID = 0;
    bool showDetail = false; // the drawing shows where the path looks
    int pathResolution = 50; // lines for each node
    float fov = 45;
    bool relativePosition = false, relativeRotation = false;
    std::vector<GoDummyPathDelayData> delays;
    std::vector<GoDummyPathTweenData> tweens;
    // What the tools want drawn: splines by the place of their stretch among `datas`.
    std::map<int, std::shared_ptr<GoSpline>> splines;
    std::vector<std::shared_ptr<GoDummyPathBaseData>> datas;

    void FromConfig(const GoPathConfigItem& row);
    std::shared_ptr<GoPathConfigItem> ToConfig() const;
    void OnDrawGizmos() override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("ID", ID);
        v("showDetail", showDetail);
        v("pathResolution", pathResolution);
        v("fov", fov);
        v("relativePosition", relativePosition);
        v("relativeRotation", relativeRotation);
        v("delays", delays);
        v("tweens", tweens);
    }
};

class GoCameraPath final : public GoDummyPath {
public:
    bool useStandardHandles = false;

    void Clear() { delays.clear(), tweens.clear(), splines.clear(), datas.clear(); }

    template<class V>
    void Fields(V& v) {
        GoDummyPath::Fields(v);
        v("useStandardHandles", useStandardHandles);
    }
};
