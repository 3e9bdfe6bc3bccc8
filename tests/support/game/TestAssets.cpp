/*
 * Stands in for the source of resources behind the real resource manager. The public ways to add
 * an asset end in the private Add, which stores an entry by id; the manager then asks Fetch, which
 * hands the entry over, leaves the request waiting or reports a failure.
 */
#include "support/game/TestAssets.h"

#include "app/boot/AppFacade.h"
#include "engine/assets/Bundle.h"
#include "media/Register.h"
#include "resources/bundles/ResManager.h"
#include "resources/storage/GameConst.h"

using Com::Res::ResourceInstance;
using Com::Res::ResourceManager;

TestAssets::TestAssets() {
    RegisterMedia();
    AppFacade::Instance().AddManager<ResManager>(ManagerConst::Resource);
    AppFacade::Instance().AppGameManager().KeepAcrossSceneLoads();
    ResourceManager::Instance().SetFetcher({this, &TestAssets::Fetch});
}

void TestAssets::Add(int id, ResourceInstance::Objects objects, When when) {
    Add(id, Entry{.objects = std::move(objects)}, when);
}
void TestAssets::Add(int id, engine::Object* object, When when) { Add(id, Entry{.objects = {object}}, when); }
void TestAssets::Add(int id, const engine::BundleWriter& bundle, When when) {
    Add(id, Entry{.bundle = bundle.Bytes()}, when);
}

void TestAssets::Add(int id, Entry entry, When when) {
    ResourceManager& resources = ResourceManager::Instance();
    if (entries_.contains(id)) { // replaces the earlier one
        resources.SetResStatic(this, id, false);
        resources.Unload(id);
    }
    entry.isHeld = when == Late;
    // Stored before the load starts, because Fetch looks the entry up here.
    entries_[id] = std::move(entry);
    if (when != AtOnce) return;
    resources.StartLoad(id, 0, nullptr);
    resources.SetResStatic(this, id, true);
    Flush();
}

engine::Node* TestAssets::Template(int id, const std::string& name, When when) {
    engine::Node* node = engine::Node::CreateTemplate(name);
    Add(id, node, when);
    return node;
}

void TestAssets::Json(int id, const std::string& tree, When when) {
    Add(id, engine::BundleWriter().File(std::to_string(id) + ".Node.json", tree), when);
}

void TestAssets::Deliver(int id) {
    // Throws for an id that was never added.
    Entry& entry = entries_.at(id);
    entry.isHeld = false;
    // The exchange clears the waiting request before the hand-over, and the local reference holds
    // the instance during it.
    if (const auto instance = std::exchange(entry.waiting, nullptr)) HandOver(entry, *instance);
}

void TestAssets::Flush() {
    // Ticks until a tick brings no new fetch, since one load may ask for others. Starting at one
    // above the size ensures a first tick.
    for (std::size_t before = loads_.size() + 1; before != loads_.size();) {
        before = loads_.size();
        ResourceManager::Instance().Tick(1);
    }
}

int TestAssets::LoadCount(int id) const { return static_cast<int>(loads_.count(id)); }

void TestAssets::Fetch(ResourceInstance& instance) {
    // Counted before the lookup, so unknown and held ids count too.
    loads_.insert(instance.ResID());
    const auto found = entries_.find(instance.ResID());
    if (found == entries_.end())
        instance.OnLoaded(nullptr);
    else if (found->second.isHeld)
        found->second.waiting = &instance;
    else
        HandOver(found->second, instance);
}

void TestAssets::HandOver(const Entry& entry, ResourceInstance& instance) {
    // Empty bytes mean that the entry was built from objects.
    if (entry.bundle.empty())
        instance.OnLoaded(entry.objects);
    else
        instance.OnLoaded(engine::Bundle::Open(entry.bundle));
}
