#pragma once

#include "common/framework/EventDefine.h"
#include "common/framework/LogicObject.h"
#include "common/objects/IDGenerator.h"
#include "media/effects/EffectObject.h"

#include <map>
#include <memory_resource>

class MSGArgs;

/// The visual effects of the local world, by their ids in EffectConfig. Callers keep an effect's unique id and ask for
/// the effect when they need it. One that has ended sleeps for a while with its body, to come again.
class EffectManager : public LogicObject {
    using Vec3 = base::Vec3;

public:
    using CreatHandle = EffectObject::CreatHandle;
    static constexpr int INVALID = -1;

    EffectManager();
    ~EffectManager() override;
    int OnCreate() override;
    int OnUpdate() override;
    void OnRelease() override { ReleaseData(); }

    /// The unique id; -1 while a map loads, for an unknown effect, and when there are too many. The limit holds neither
    /// for loops nor for a source type other than 0. `onCreat` gets the body as soon as that is there, maybe at once.
    int CreatEffect(EffectObject*& effect, int source_type, int id, Vec3 position, Vec3 eulerAngles,
                    CreatHandle onCreat = {}, const base::Variant& par = {}, int minParticle = 0);
    int CreatEffect(EffectObject*& effect, int id, Vec3 position, Vec3 eulerAngles) {
        return CreatEffect(effect, 0, id, position, eulerAngles);
    }
    int CreatEffect(int source_type, int id, Vec3 position, Vec3 eulerAngles, CreatHandle onCreat = {},
                    const base::Variant& par = {});
    int CreatEffect(int id, Vec3 position = {}, Vec3 eulerAngles = {}, CreatHandle onCreat = {},
                    const base::Variant& par = {}) {
        return CreatEffect(0, id, position, eulerAngles, std::move(onCreat), par);
    }
    int CreatEffect(int id, Vec3 position, std::same_as<base::Quat> auto rotation, CreatHandle onCreat = {}) {
        return CreatEffect(id, position, rotation.EulerAngles(), std::move(onCreat));
    }
    void SimpleCreatEffect(int id, Vec3 position = {}, Vec3 eulerAngles = {}) {
        CreatEffect(id, position, eulerAngles);
    }
    void SimpleCreatEffect(int id, Vec3 position, std::same_as<base::Quat> auto rotation) {
        CreatEffect(id, position, rotation);
    }
    /// A handle that puts the body in its origin and at its own size.
    static void OnCreated(EffectBase& body, const base::Variant& par);

    // Marks on the ground, for that many seconds. With a negative time they keep their own; with 0 the rectangle does,
    // and the others stay.
    int CreatRecWarning(int id, Vec3 position, Vec3 eulerAngles, float time, float width, float length);
    int CreatRecWarning(Vec3 position, Vec3 eulerAngles, float time, float width, float length);
    int CreatCircleWarning(int id, Vec3 position, Vec3 eulerAngles, float time, float radius);
    int CreatCircleWarning(Vec3 position, Vec3 eulerAngles, float time, float radius);
    int CreatSectorWarning(int id, Vec3 position, Vec3 eulerAngles, float time, float radius) {
        return CreatCircleWarning(id, position, eulerAngles, time, radius);
    }
    int CreatSectorWarning(Vec3 position, Vec3 eulerAngles, float time, float sectorAngle, float radius);

    /// Null for an effect that has ended.
    EffectObject* GetEffectByUniqueID(int uniqueID) const;
    /// The oldest of that kind, or null. One in its ending comes only where there is no other.
    EffectObject* GetEffectByID(int effectId) const;
    int LiveCount() const { return static_cast<int>(liveEffect.size()); }

    // At once; nothing happens for one that has ended.
    void DestroyEffect(int uniqueID) { DestroyEffect(GetEffectByUniqueID(uniqueID)); }
    void DestroyEffect(EffectObject* effect);
    /// With its ending on request. Clears the reference.
    static void DestroyEffect(base::Ref<EffectObject>& effect, bool fadeOut);
    /// For good, with its body.
    void DeleteEffect(EffectObject* effect);
    /// Ends all, the sleeping ones too.
    void ReleaseData();

    void SetLimitEffectNum(int num) { LIMIT_EFFECT_NUM = num; }
    void SetLimitPoolNum(int num);
    void SetEffectQuality(float value);
    void SetEffectDynamicQuality(float value);
    float Quality() const { return quality * dynamicQuality; }
    /// The node above all effects that hang on nothing else.
    engine::Node* TopTrans();

    /// What effects need to know of the floors above.
    struct Map {
        bool (*IsLoading)() = [] { return false; };
        bool (*IsServerMap)() = [] { return false; };
    };
    static Map& TheMap();

private:
    friend class EffectObject;
    struct Pools;

    base::Ref<EffectObject> CreatEffectInstance(int id);
    void RemoveEffect(const EffectObject& effect) { liveEffect.erase(effect.UniqueID()); }
    void RecycleEffectObject(EffectObject& effect);
    void ApplyQuality();
    void HandleMessage(EventDefine id, const base::VariantList& param);
    void OnSceneLoadEnd(const base::ObjectRef& sender, MSGArgs& args);

    std::pmr::unsynchronized_pool_resource memory_;
    std::pmr::map<int, base::Ref<EffectObject>> liveEffect{&memory_};
    std::unique_ptr<Pools> pools_;
    base::Ref<engine::Node> effectTopTrans;
    Common::IDGenerator idCreator;
    int LIMIT_EFFECT_NUM = 50;
    float quality = 1, dynamicQuality = 1;
};

/// The effect of that unique id; null when it has ended.
EffectObject* FindEffect(int uniqueID);
/// Lets that effect fade out, or ends it at once. Nothing happens when it has ended.
void EndEffect(int uniqueID, bool fade = true);
