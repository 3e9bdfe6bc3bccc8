#include "media/effects/EffectManager.h"

#include "engine/core/Node.h"
#include "media/effects/EffectConfig.h"

#include <string>

int EffectManager::OnCreate() {
    SetUpdate(true);
    return 1;
}

int EffectManager::CreatEffect(int id, base::Vec3 position, base::Vec3 eulerAngles) {
    EffectObject* effect = nullptr;
    return CreatEffect(effect, 0, id, position, eulerAngles);
}

int EffectManager::CreatEffect(EffectObject*& effect, int source_type, int id, base::Vec3 position,
                               base::Vec3 eulerAngles) {
    effect = nullptr;
    std::erase_if(liveEffect, [](const auto& entry) { return !entry.second || entry.second->IsDoomed(); });
    if (id == 0 || id == INVALID) return INVALID;
    const auto row = EffectConfig::Instance().GetData(id);
    if (source_type == 0) {
        if (!row) return INVALID;
        if (!row->loop && !row->IgnCheck && static_cast<int>(liveEffect.size()) >= LIMIT_EFFECT_NUM) return INVALID;
    }
    engine::Node* node = engine::Node::Create("Effect " + std::to_string(id));
    effect = node->Add<EffectObject>();
    effect->effectID = id;
    effect->uniqueID = idCreator.GeneratIntID();
    if (row && !row->loop) effect->SetLifeTime(row->lifeTime);
    effect->SetPos(position);
    effect->SetAngle(eulerAngles);
    liveEffect[effect->uniqueID] = effect;
    return effect->uniqueID;
}

EffectObject* EffectManager::GetEffectByUniqueID(int uniqueID) const {
    const auto found = liveEffect.find(uniqueID);
    return found != liveEffect.end() && found->second && found->second->IsActive() ? found->second.Get() : nullptr;
}

void EffectManager::DestroyEffect(EffectObject* effect) {
    if (effect && effect->IsActive()) effect->Destroy();
}
