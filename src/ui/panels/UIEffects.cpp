/*
 * Starts an effect at a panel's node and fits it to the panels: parent, origin, unit scale, layer
 * and keep time.
 */
#include "ui/panels/UIEffects.h"

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "ui/panels/UIModel.h"

EffectObject* UIEffects::Add(int effectID, engine::Node* parent, const EffectObject::CreatHandle& onCreated) {
    constexpr int FromAPanel = 1, LeastParticles = 1;
    if (!Man::Effect()) return nullptr;
    // The handler that runs during the creation may destroy the parent, and the raw pointer
    // wouldn't show that. The effect then goes on without a parent.
    const base::Ref<engine::Node> holder = parent;
    EffectObject* made = nullptr;
    const int id =
        Man::Effect()->CreatEffect(made, FromAPanel, effectID, parent ? parent->Position() : base::Vec3{},
                                   parent ? parent->EulerAngles() : base::Vec3{}, onCreated, {}, LeastParticles);
    EffectObject* effect = FindEffect(id); // the handler may have ended it
    if (!effect) return nullptr;
    if (holder) effect->SetParent(holder.Get());
    effect->GetNode()->SetLocalPosition({});
    effect->GetNode()->SetLocalScale(base::Vec3::One);
    effect->SetLayer(UIModel::Layer, false);
    effect->ResKeepTime = KeepTime;
    return effect;
}

void UIEffects::Remove(int uniqueID) { EndEffect(uniqueID, false); }
