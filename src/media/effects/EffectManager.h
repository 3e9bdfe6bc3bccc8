#pragma once

#include "common/framework/LogicObject.h"
#include "common/objects/IDGenerator.h"
#include "media/effects/EffectObject.h"

#include <unordered_map>

/// Stand-in: the visual effects of the local world. Callers keep an effect's unique id and ask for the effect when they
/// need it.
class EffectManager : public LogicObject {
public:
    static constexpr int INVALID = -1;

    int OnCreate() override;

    /// The unique id; -1 when there is no such effect or too many of them. A source type other than 0 gets its effect
    /// in any case.
    int CreatEffect(int id, base::Vec3 position = {}, base::Vec3 eulerAngles = {});
    int CreatEffect(EffectObject*& effect, int source_type, int id, base::Vec3 position, base::Vec3 eulerAngles);
    void SimpleCreatEffect(int id, base::Vec3 position, base::Vec3 eulerAngles) {
        CreatEffect(id, position, eulerAngles);
    }
    /// Null for an effect that has ended.
    EffectObject* GetEffectByUniqueID(int uniqueID) const;
    void DestroyEffect(int uniqueID) { DestroyEffect(GetEffectByUniqueID(uniqueID)); }
    void DestroyEffect(EffectObject* effect);

    void SetLimitEffectNum(int num) { LIMIT_EFFECT_NUM = num; }
    void SetLimitPoolNum(int /*num*/) {}
    void SetEffectQuality(float value) { quality = value; }
    void SetEffectDynamicQuality(float value) { dynamicQuality = value; }
    float Quality() const { return quality * dynamicQuality; }

private:
    Common::IDGenerator idCreator;
    std::unordered_map<int, base::Ref<EffectObject>> liveEffect;
    int LIMIT_EFFECT_NUM = 50;
    float quality = 1, dynamicQuality = 1;
};
