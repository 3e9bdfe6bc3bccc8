#pragma once

#include "common/framework/EventDefine.h"
#include "engine/assets/Json.h"
#include "sample/checks/Places.h"
#include "sample/checks/References.h"

class MobSpawnTrigger;
namespace engine {
class Node;
}

namespace sample {

/// Calls with all values of a member, wherever it stands.
template<class F>
void EachMember(const engine::Json& json, const std::string& name, F&& visit) {
    if (json.is_object() && json.contains(name)) visit(json[name]);
    if (json.is_structured())
        for (const engine::Json& child : json) EachMember(child, name, visit);
}

/// What the maps hold, and the messages like "SceneObject(2,Active)" by which scenes, level scripts, stories and roles
/// set it going. The client passes in silence over those that nobody takes.
class Levels {
public:
    Levels(References& references, Places& places, Mistakes& mistakes)
        : references_(references), places_(places), mistakes_(mistakes) {}

    void AddScene(const std::string& file, int map, const engine::Node& scene);
    /// A row of "CheckpointConfig", for a map that has it.
    void AddScript(const std::string& file, int map, const engine::Json& script);
    /// All messages in a source. Those of a map are for that map, the others for any.
    void AddMessages(const std::string& file, const engine::Json& json, int map = AnyMap);

    /// Tells of messages that nobody takes.
    void Check();

private:
    static constexpr int AnyMap = 0;
    /// To whoever has the id; without an operation it only has to be there.
    struct Call {
        std::string file, text;
        int map;
        EventDefine event;
        int id;
        std::string operation;
    };
    struct Receiver {
        std::string name;
        std::vector<const base::ClassInfo*> classes; // on its node
    };
    using Receivers = std::map<std::pair<EventDefine, int>, Receiver>;

    void CheckSpawner(const std::string& file, int map, const MobSpawnTrigger& spawner);
    template<class T>
    void AddReceivers(const std::string& file, int map, EventDefine event, const engine::Node& scene);
    std::vector<const Receiver*> Find(const Call& call) const;

    References& references_;
    Places& places_;
    Mistakes& mistakes_;
    std::map<int, Receivers> maps_;
    std::vector<Call> calls_;
};

} // namespace sample
