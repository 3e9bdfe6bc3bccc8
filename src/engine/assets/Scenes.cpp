/*
 * Keeps the list of loaded scenes and turns loads and unloads into work for a later frame. Load
 * reads the nodes at once, but Place brings them in only when the loading is due. Every placed
 * scene gets a fresh id, so two loads of the same name stay apart.
 */
#include "engine/assets/Scenes.h"

#include "base/Log.h"
#include "base/Statics.h"
#include "engine/assets/Bundle.h"
#include "engine/core/FrameLoop.h"

namespace engine {

namespace {

struct Loaded {
    int id;
    std::string name;
};

struct State {
    std::vector<Loaded> loaded{{0, ""}}; // what the program made itself
    int lastId = 0;
    bool first = true;
    std::vector<base::Delegate<void()>> afterFirst;
};
State& Get() {
    static base::StaticSlot<State, base::ResetStage::Engine> slot;
    return slot.Get();
}

} // namespace

void Scenes::Place(const std::string& name, Mode mode, const std::vector<Ref<Node>>& nodes) {
    State& state = Get();
    const int id = ++state.lastId;
    if (mode == Mode::Replace) {
        // Also the nodes whose scene is long gone. What the last hooks make belongs to the new one.
        const int old = std::exchange(FrameLoop::Get().scene, id);
        // Scenes that were added have ids of their own. Giving all top nodes that are not kept the
        // old id lets a single EndScene reach them.
        for (Node* node : Node::Top().children_)
            if (node->scene_ != Node::KeptScene) node->scene_ = old;
        state.loaded.clear();
        Node::EndScene(old);
    }
    // Recorded before the nodes enter, so IsLoaded already answers true to code that runs while
    // they do.
    state.loaded.push_back({id, name});
    Node::EnterScene(nodes, id);
    if (!std::exchange(state.first, false)) return;
    for (const auto& call : std::exchange(state.afterFirst, {})) base::Guard("after the first scene", call);
}

std::shared_ptr<Loading> Scenes::Load(std::string name, Mode mode) {
    int frames = 1;
    std::vector<Ref<Node>> nodes;
    for (Node* node : Bundle::ReadScene(name, frames)) nodes.emplace_back(node);
    return Loading::Start(frames, [name = std::move(name), mode, nodes = std::move(nodes)]() -> Object* {
        Place(name, mode, nodes);
        return nullptr;
    });
}

std::shared_ptr<Loading> Scenes::Unload(std::string name) {
    if (!IsLoaded(name)) throw base::InvalidOperation("no such scene is loaded: " + name);
    return Loading::Start(1, [name = std::move(name)]() -> Object* {
        auto& loaded = Get().loaded;
        // Looked up again when due, since another load or unload may have removed it meanwhile;
        // then nothing is left to do. Of two with the same name, the one loaded earlier goes.
        const auto scene = std::find_if(loaded.begin(), loaded.end(), [&](const Loaded& l) { return l.name == name; });
        if (scene == loaded.end()) return nullptr;
        const int id = scene->id;
        loaded.erase(scene);
        Node::EndScene(id);
        return nullptr;
    });
}

bool Scenes::IsLoaded(std::string_view name) {
    const auto& loaded = Get().loaded;
    return std::any_of(loaded.begin(), loaded.end(), [&](const Loaded& scene) { return scene.name == name; });
}

void Scenes::AfterFirstLoad(base::Delegate<void()> call) { Get().afterFirst.push_back(std::move(call)); }

} // namespace engine
