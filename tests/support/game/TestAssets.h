#pragma once

#include "engine/assets/BundleWriter.h"
#include "resources/bundles/ResourceInstance.h"

#include <map>
#include <set>

/// Assets by resource id, which reach the client through the real resource manager, without a disk:
///
///     TestAssets assets;                                     // after the fixture's Statics::Reset
///     assets.Template(1001, "Hero")->Add<engine::Animator>(); // built in code, and loaded at once
///     assets.Asset<engine::AudioClip>(7, TestAssets::Soon)->length = 2;
///     assets.Json(1002, R"({"name": "Wolf", "components": […]})", TestAssets::Late);
///     assets.Deliver(1002);
///
/// It starts the manager's component, so frames drive the loading. An id that it doesn't know fails to load. Objects
/// built in code are handed over as they are, and outlive their unloading.
class TestAssets : public base::Tracked {
public:
    enum When {
        AtOnce, // loaded before the call returns, and never unloaded
        Soon,   // with the next batch after somebody has asked: within 0.03 s of frames
        Late    // not before Deliver; without that, never
    };

    TestAssets();

    /// The first object is the main one.
    void Add(int id, Com::Res::ResourceInstance::Objects objects, When when = AtOnce);
    void Add(int id, engine::Object* object, When when = AtOnce);
    /// A real bundle, opened anew for each load.
    void Add(int id, const engine::BundleWriter& bundle, When when = AtOnce);

    /// An empty template or asset, for the caller to fill.
    engine::Node* Template(int id, const std::string& name, When when = AtOnce);
    template<class T>
    T* Asset(int id, When when = AtOnce) {
        T* asset = engine::NewAsset<T>();
        asset->SetName(std::to_string(id));
        Add(id, asset, when);
        return asset;
    }
    /// A template in the form of engine/assets/TreeFile.h.
    void Json(int id, const std::string& tree, When when = AtOnce);

    /// Lets a late one come: inside this call when it is being waited for, else soon after it is asked for.
    void Deliver(int id);
    /// Opens all that has been asked for, without a frame. Nodes that are requested still need frames.
    void Flush();
    /// How often the manager has fetched it.
    int LoadCount(int id) const;

private:
    struct Entry {
        Com::Res::ResourceInstance::Objects objects;
        std::string bundle;
        bool isHeld = false;
        base::Ref<Com::Res::ResourceInstance> waiting;
    };
    void Add(int id, Entry entry, When when);
    void Fetch(Com::Res::ResourceInstance& instance);
    static void HandOver(const Entry& entry, Com::Res::ResourceInstance& instance);

    std::map<int, Entry> entries_;
    std::multiset<int> loads_;
};
