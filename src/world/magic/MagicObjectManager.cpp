/*
 * Makes magic objects from their rows, drives them every frame and takes them back into a pool.
 * magicObjectCollection owns the living ones, and callers get plain pointers. A new object waits
 * in the list until OnUpdate lets it be born, and an ended one stays there until OnUpdate removes
 * it. Orders also come in as events, and a scene load that leaves the map ends everything.
 */
#include "world/magic/MagicObjectManager.h"

#include "common/framework/EventManager.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "common/framework/PlacedOrder.h"
#include "world/magic/ColliderArea.h"
#include "world/magic/bullets/MagicBullet.h"
#include "world/roles/Role.h"

using base::Vec3;

MagicObjectManager::MagicObjectManager() { ClearPool(); }
MagicObjectManager::~MagicObjectManager() = default;

int MagicObjectManager::OnCreate() {
    SetUpdate(true);
    SetFixedUpdate(true);
    Man::Message().Register(GlobleMSGType::SceneLoad, {this, &MagicObjectManager::OnMessageSceneLoad});
    Man::Event().Register(EventDefine::CreatMagicObject, {this, &MagicObjectManager::HandleMessage});
    return 1;
}

// The constructor calls this too, which is how the limit for each class is first set.
void MagicObjectManager::ClearPool() {
    constexpr int KeptOfEachClass = 50;
    magicPool.Clear();
    magicPool.SetDefaultSingleMax(KeptOfEachClass);
}

const base::ClassInfo* MagicObjectManager::ClassOfRow(int id) {
    const auto& row = MagicObjectConfig::Instance().GetData(id);
    return row ? row->scriptType.Find() : nullptr;
}

MagicObject* MagicObjectManager::CreatMagicObject(const base::ObjectRef& owner, int id, Vec3 pos, Vec3 angle) {
    const base::ClassInfo* type = ClassOfRow(id);
    std::unique_ptr<Common::IPoolObject> made = type ? magicPool.Create(*type) : nullptr;
    auto* object = dynamic_cast<MagicObject*>(made.get());
    // A row of the wrong type throws while loading. The guard turns that into a null result, and
    // the half-made object is deleted rather than pooled.
    if (!object || !base::Guard("row of a magic object",
                                [&] { object->LoadConfigFromObject(MagicObjectConfig::Instance().GetData(id)); }))
        return nullptr;
    object->SetOwner(owner);
    object->ID = id;
    object->SetBornPosAngle(pos, angle);
    // The cast above has already proved the type, so ownership can pass to the list as a
    // MagicObject.
    return magicObjectCollection.emplace_back(static_cast<MagicObject*>(made.release())).get();
}

MagicObject* MagicObjectManager::CreatMagicObject(Role* owner, int id, Vec3 pos, Vec3 angle) {
    return CreatMagicObject(base::ObjectRef(owner), id, pos, angle);
}

MagicBullet* MagicObjectManager::CreatMagicBullet(const base::ObjectRef& owner, int id, Vec3 pos, Vec3 angle) {
    return CreatMagicObject<MagicBullet>(owner, id, pos, angle);
}

// New objects are appended, so this is the oldest of that ID. One that has ended may still be
// found until the next OnUpdate.
MagicObject* MagicObjectManager::GetFirstMagicObjectByID(int id) const {
    const auto found = std::ranges::find(magicObjectCollection, id, &MagicObject::ID);
    return found == magicObjectCollection.end() ? nullptr : found->get();
}

MagicObject* MagicObjectManager::FindMagicObject(std::uint32_t objectID) const {
    const auto found = std::ranges::find(magicObjectCollection, objectID, &MagicObject::ObjectID);
    return found == magicObjectCollection.end() ? nullptr : found->get();
}

// What an object does may add others, which wait for the next frame, or end them all.
int MagicObjectManager::OnUpdate() {
    // Counting down keeps the lower indices valid after an erase. With three objects, one added
    // while i is 1 lands at index 3 and is not reached in this pass.
    for (std::size_t i = magicObjectCollection.size(); i-- > 0;) {
        // A Ref, because any call below may destroy the object; it is tested again after each of
        // them.
        const base::Ref<MagicObject> object = magicObjectCollection[i].get();
        base::Guard("magic object", [&] { object->StepsDone(); });
        if (object && !object->IsStarted()) base::Guard("birth of a magic object", [&] { object->Born(); });
        // Also catches an object that ended during its birth, which then gets no Update. One that
        // ends in its Update is removed in the next frame.
        if (object && object->IsDead()) {
            magicPool.ReleaseT(std::move(magicObjectCollection[i]));
            magicObjectCollection.erase(magicObjectCollection.begin() + static_cast<std::ptrdiff_t>(i));
            continue;
        }
        if (object) base::Guard("magic object", [&] { object->Update(); });
        // The object vanishes when the whole list has been cleared from within the call, and then
        // i no longer points at anything known.
        if (!object) break;
    }
    return 1;
}

void MagicObjectManager::OnFixedUpdate() {
    for (std::size_t i = magicObjectCollection.size(); i-- > 0;) {
        const base::Ref<MagicObject> object = magicObjectCollection[i].get();
        base::Guard("magic object", [&] { object->FixedUpdate(); });
        if (!object) break;
    }
}

void MagicObjectManager::DestroyAllMagicObject() {
    while (!magicObjectCollection.empty()) {
        // Taken out of the list before it ends, so end handlers that search or add to the list
        // find it in order. The loop also ends whatever they add.
        MagicObject* object = magicObjectCollection.back().release();
        magicObjectCollection.pop_back();
        base::Guard("end of a magic object", [&] { object->Destroy(); });
        base::Retire(object);
    }
}

void MagicObjectManager::DestroyColliderArea(ColliderArea& area) {
    // Nothing is destroyed here: the area is switched off and put into the pool under its ID.
    area.GetNode()->SetActive(false);
    colliderAreaPool.emplace(area.ID, &area);
}

engine::Node* MagicObjectManager::TopMagicAreaTrans() {
    if (!topMagicAreaTrans) topMagicAreaTrans = engine::Node::Create("AreaCollider_Collection");
    return topMagicAreaTrans.Get();
}

void MagicObjectManager::OnMessageSceneLoad(const base::ObjectRef&, MSGArgs& args) {
    const auto* load = dynamic_cast<ArgsSceneLoad*>(&args);
    // Other scene loads leave the objects alive.
    if (load && load->LeavesMap()) DestroyAllMagicObject();
}

// Objects started by an event have no owner. A stop order ends only the oldest object of that ID
// and lets it play its ending.
void MagicObjectManager::HandleMessage(EventDefine, const base::VariantList& param) {
    const auto order = PlacedOrder::Read(param);
    if (!order) return;
    if (order->isStart)
        CreatMagicObject(nullptr, order->id, order->position, order->eulerAngles);
    else if (MagicObject* object = GetFirstMagicObjectByID(order->id))
        object->Die();
}
