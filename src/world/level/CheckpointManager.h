#pragma once

#include "base/OrderedMap.h"
#include "base/Variant.h"
#include "common/framework/LogicObject.h"

class CheckpointBase;
class MarkSceneObject;
enum class EventDefine : int;
namespace engine {
class Node;
}

/// Builds the level script of a map and tears it down, and hands the events "Stage" and "MarkObj" to its checkpoints
/// and to the marked objects of the map.
class CheckpointManager : public LogicObject {
public:
    static constexpr std::string_view CHECKPOINT_NAME = "_CheckpointMgr_";

    int OnCreate() override;
    void OnRelease() override { UnloadMapCp(); }

    /// When the map's scene stands. An error ends the building with a warning; what was built until then stays.
    void LoadMapCp(int mapID);
    void UnloadMapCp();
    void Reload(int mapID) { UnloadMapCp(), LoadMapCp(mapID); }
    /// Whether the node is one that was built for a checkpoint.
    static bool IsTrueCheckpoint(const engine::Node* node);

    /// Null when there is none.
    MarkSceneObject* getSceneObject(int id) const;
    /// The first one of an id stays; 0 is no id.
    void RegisterObject(MarkSceneObject& obj);
    void UnregisterObject(const MarkSceneObject& obj);

private:
    void OnEventMessageCheckpoint(EventDefine messageID, const base::VariantList& param);
    void OnEventMessageMarkobj(EventDefine messageID, const base::VariantList& param);

    base::Ref<engine::Node> root, newMapCp;
    std::unordered_map<int, base::Ref<MarkSceneObject>> objects;
    base::OrderedMap<int, base::Ref<CheckpointBase>> cps; // of the last level script, also when that is unloaded
};
