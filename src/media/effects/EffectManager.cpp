/*
 * Hands out visual effects by config id and takes them back for reuse. CreatEffect asks effectPool
 * for an effect of that id. CreatEffectInstance, set as the pool's creation method, builds one
 * from a bare object of BaseEffectPool. Running effects stand in liveEffect under a unique id,
 * which lookups, the limit and quality changes go by. An ended effect leaves that map before it
 * goes to the pool, which OnUpdate ticks. The warning functions build on CreatEffect and then set
 * life time and size through the unique id.
 */
#include "media/effects/EffectManager.h"

#include "common/framework/EventManager.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "common/framework/PlacedOrder.h"
#include "common/pools/ComponentPools.h"
#include "common/pools/KeyedPools.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectComponents.h"
#include "media/effects/EffectConfig.h"

using base::Vec3;

namespace {

constexpr int LIMIT_POOL_AMOUNT = 100, ContainerPoolAmount = 50;
constexpr float SleepTime = 30; // seconds
constexpr int RectWarningID = -584051123, CircleWarningID = -1843918236;

// Takes the narrowest prepared sector that still covers the angle: 50 degrees fails the test for
// 45 and gets the one for 60. Whatever is above 120 gets the last.
int SectorWarningID(float angle) {
    return angle <= 45    ? 307615862
           : angle <= 60  ? 1950613140
           : angle <= 90  ? -1409666747
           : angle <= 120 ? -209290905
                          : 1722348537;
}

/// The whole effect is scaled by the width, so its mesh is one wide.
void SetRectWarningSize(EffectBase& body, const base::Variant& lengthByWidth) {
    // Width 4 and length 10 arrive here as 2.5. The range becomes 1 by 2.5, and Scale(4) in
    // CreatRecWarning makes that 4 by 10.
    if (auto* rect = body.GetEffectComponent<RectWarning>()) rect->SetRange(1, lengthByWidth.ToFloat());
}

} // namespace

struct EffectManager::Pools {
    Common::CustomTimerIDObjectPool<EffectObject> effectPool{LIMIT_POOL_AMOUNT}; // asleep, with their bodies
    Common::SimpleGOPool<EffectObject> BaseEffectPool{ContainerPoolAmount};      // without
};

EffectManager::EffectManager() : pools_(std::make_unique<Pools>()) {
    pools_->effectPool.SetCreatMethod({this, &EffectManager::CreatEffectInstance});
    pools_->effectPool.SetMaxLife(SleepTime);
    pools_->BaseEffectPool.Top().SetParent(TopTrans());
}

// Defined here because Pools is complete only in this file, and unique_ptr needs the full type to
// delete it.
EffectManager::~EffectManager() = default;

// Built on first use. Its default functions answer false, so effects can be created before anyone
// has filled them in.
EffectManager::Map& EffectManager::TheMap() {
    static Map map;
    return map;
}

int EffectManager::OnCreate() {
    Man::Event().Register(EventDefine::Effect, {this, &EffectManager::HandleMessage});
    Man::Message().Register(GlobleMSGType::SceneLoadEnd, {this, &EffectManager::OnSceneLoadEnd});
    SetUpdate(true);
    return 1;
}

int EffectManager::OnUpdate() {
    pools_->effectPool.Tick();
    return 1;
}

// Creates the node on first use, and again if the reference has become empty.
// EffectObject::ClearParent reads the field directly and so never creates it.
engine::Node* EffectManager::TopTrans() {
    if (!effectTopTrans) {
        effectTopTrans = engine::Node::Create("Effect_Collection");
        effectTopTrans->KeepAcrossSceneLoads();
    }
    return effectTopTrans.Get();
}

int EffectManager::CreatEffect(int source_type, int id, Vec3 position, Vec3 eulerAngles, CreatHandle onCreat,
                               const base::Variant& par) {
    EffectObject* effect = nullptr;
    return CreatEffect(effect, source_type, id, position, eulerAngles, std::move(onCreat), par);
}

int EffectManager::CreatEffect(EffectObject*& effect, int source_type, int id, Vec3 position, Vec3 eulerAngles,
                               CreatHandle onCreat, const base::Variant& par, int minParticle) {
    effect = nullptr;
    // The caller's pointer is already null here, so each refusal leaves it null.
    if (id == 0 || id == INVALID || TheMap().IsLoading()) return INVALID;
    if (source_type == 0) {
        const auto row = EffectConfig::Instance().GetData(id);
        // Loops pass the limit but still count in LiveCount: with 50 loops running, a plain effect
        // is refused unless its row has IgnCheck. For other source types an unknown id is noticed
        // only in CreatEffectInstance.
        if (!row || (!row->loop && !row->IgnCheck && LiveCount() >= LIMIT_EFFECT_NUM)) return INVALID;
    }
    const base::Ref<EffectObject> made = pools_->effectPool.Create(id);
    if (!made) return INVALID;
    // A reused object gets a new id too, so an id kept from its former life doesn't lead to the
    // new effect.
    const int uniqueID = made->uniqueID = idCreator.GeneratIntID();
    liveEffect[uniqueID] = made;
    made->SetPos(position);
    made->SetAngle(eulerAngles);
    if (made->effectBase) made->effectBase->Reborn(); // in its new place
    // Waking a sleeper resets neither the particle minimum nor the manager's quality, and
    // ApplyQuality doesn't reach sleepers. Both are therefore set on every creation.
    made->SetMinParticle(minParticle);
    made->SetQuality(Quality());
    // Comes last, since with a body already there the handle runs at once and should find the
    // effect placed and set up.
    if (onCreat) made->SetEffectBaseCreatHandle(std::move(onCreat), par);
    effect = made.Get();
    return uniqueID;
}

// Returns null for an id without a row, which CreatEffect turns into INVALID. Otherwise Creat
// starts the request for the body, which may come later than the effect itself.
base::Ref<EffectObject> EffectManager::CreatEffectInstance(int id) {
    const auto row = EffectConfig::Instance().GetData(id);
    if (!row) {
        ClientLogic::Debug::LogWarning("缺少特效配置,无法产生特效", id);
        return nullptr;
    }
    const base::Ref<EffectObject> effect = pools_->BaseEffectPool.Creat();
    effect->Creat(*this, row);
    return effect;
}

void EffectManager::OnCreated(EffectBase& body, const base::Variant&) {
    body.GetNode()->SetLocalPosition({});
    body.GetNode()->SetLocalScale(Vec3::One);
}

int EffectManager::CreatRecWarning(int id, Vec3 position, Vec3 eulerAngles, float time, float width, float length) {
    // A width of 0 gives the ratio 0 instead of a division by zero.
    const int uniqueID = CreatEffect(id, position, eulerAngles, &SetRectWarningSize, width == 0 ? 0 : length / width);
    if (EffectObject* effect = GetEffectByUniqueID(uniqueID)) {
        // Zero is kept out, because SetLifeTime(0) would turn the mark into one that lasts until
        // it is ended.
        if (time > 0) effect->SetLifeTime(time);
        // The scale goes on the effect's own node, so it also holds for a body that arrives later.
        effect->Scale(width);
    }
    return uniqueID;
}

int EffectManager::CreatRecWarning(Vec3 position, Vec3 eulerAngles, float time, float width, float length) {
    return CreatRecWarning(RectWarningID, position, eulerAngles, time, width, length);
}

int EffectManager::CreatCircleWarning(int id, Vec3 position, Vec3 eulerAngles, float time, float radius) {
    const int uniqueID = CreatEffect(id, position, eulerAngles);
    if (EffectObject* effect = GetEffectByUniqueID(uniqueID)) {
        // Zero passes on purpose here: the circle then counts as a loop and stays.
        if (time >= 0) effect->SetLifeTime(time);
        effect->Scale(radius);
    }
    return uniqueID;
}

int EffectManager::CreatCircleWarning(Vec3 position, Vec3 eulerAngles, float time, float radius) {
    return CreatCircleWarning(CircleWarningID, position, eulerAngles, time, radius);
}

// The angle only chooses the template; the size comes from the radius alone.
int EffectManager::CreatSectorWarning(Vec3 position, Vec3 eulerAngles, float time, float sectorAngle, float radius) {
    return CreatSectorWarning(SectorWarningID(sectorAngle), position, eulerAngles, time, radius);
}

EffectObject* EffectManager::GetEffectByUniqueID(int uniqueID) const {
    const auto found = liveEffect.find(uniqueID);
    return found == liveEffect.end() ? nullptr : found->second.Get();
}

// The map is sorted by unique id, so the first live match has the lowest one. A dying match is
// remembered but returned only after the whole walk finds none alive.
EffectObject* EffectManager::GetEffectByID(int effectId) const {
    EffectObject* dying = nullptr;
    for (const auto& [uniqueID, effect] : liveEffect) {
        if (!effect || effect->ID() != effectId) continue;
        if (effect->IsLive()) return effect.Get();
        if (!dying) dying = effect.Get();
    }
    return dying;
}

// Ignores effects already asleep, which would otherwise be released twice. The entry goes before
// the release, so a callback run by the release no longer finds the effect by its id.
void EffectManager::DestroyEffect(EffectObject* effect) {
    if (!effect || !effect->IsActive()) return;
    RemoveEffect(*effect);
    pools_->effectPool.Release(effect, effect->ResKeepTime);
}

void EffectManager::DestroyEffect(base::Ref<EffectObject>& effect, bool fadeOut) {
    if (EffectObject* ended = std::exchange(effect, nullptr).Get()) fadeOut ? ended->Die() : ended->Destroy();
}

// Skips effectPool: Release parts the object from its body and returns it to BaseEffectPool.
void EffectManager::DeleteEffect(EffectObject* effect) {
    if (!effect) return;
    RemoveEffect(*effect);
    effect->Release();
}

void EffectManager::RecycleEffectObject(EffectObject& effect) { pools_->BaseEffectPool.Release(&effect); }

// Each entry is taken out before its effect ends, newest first, and no iterator is kept. Callbacks
// may thus change the map, and an effect they add is ended as well.
void EffectManager::ReleaseData() {
    while (!liveEffect.empty()) DestroyEffect(liveEffect.extract(std::prev(liveEffect.end())).mapped().Get());
    // A released effect hands its bare object to BaseEffectPool, so that pool has to be cleared
    // second.
    pools_->effectPool.Clear();
    pools_->BaseEffectPool.Clear();
}

void EffectManager::OnSceneLoadEnd(const base::ObjectRef&, MSGArgs& args) {
    const auto* load = dynamic_cast<ArgsSceneLoad*>(&args);
    if (load && load->LeavesMap()) ReleaseData();
}

void EffectManager::SetLimitPoolNum(int num) { pools_->effectPool.SetMaxCount(num); }

void EffectManager::SetEffectQuality(float value) {
    if (std::exchange(quality, value) != value) ApplyQuality();
}

void EffectManager::SetEffectDynamicQuality(float value) {
    if (std::exchange(dynamicQuality, value) != value) ApplyQuality();
}

// The two settings multiply: 0.5 and 0.5 give 0.25. Sleepers are not in the map and get the
// current value when they are created again.
void EffectManager::ApplyQuality() {
    for (const auto& [uniqueID, effect] : liveEffect)
        if (effect) effect->SetQuality(Quality());
}

// An order carries the config id, not a unique one, so a stop ends just one effect of that kind,
// the one GetEffectByID prefers.
void EffectManager::HandleMessage(EventDefine, const base::VariantList& param) {
    const auto order = PlacedOrder::Read(param);
    if (!order) return;
    if (order->isStart)
        CreatEffect(order->id, order->position, order->eulerAngles);
    else if (EffectObject* effect = GetEffectByID(order->id))
        effect->Die();
}

EffectObject* FindEffect(int uniqueID) {
    return Man::Effect() ? Man::Effect()->GetEffectByUniqueID(uniqueID) : nullptr;
}

void EndEffect(int uniqueID, bool fade) {
    base::Ref<EffectObject> effect = FindEffect(uniqueID);
    EffectManager::DestroyEffect(effect, fade);
}
