/*
 * Keeps one effect per slot and makes a copy of it for each matching place in the model's row.
 * BindEffect fills a slot; RefreshEffect then collects the places and makes the copies, and
 * RebindEffect hangs them on the points of the present body. A new body sends all slots through
 * RefreshEffect again, so AvatarBone must have taken that body before. EffectList and BindDBC are
 * parallel: the same index means the same place.
 */
#include "presentation/avatar/AvatarBindEffect.h"

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "media/effects/EffectObject.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/avatar/CsAvatar.h"
#include "render/materials/RenderController.h"
#include "world/actions/ActionTool.h"

using Com::GameAction::ActionTool;

namespace Engine {

template<class F>
void AvatarBindEffect::EachEffect(F&& call) {
    for (const auto& [type, data] : m_EffectCollection)
        for (const auto& effect : data.EffectList)
            if (effect) call(*effect);
}

void AvatarBindEffect::BindEffect(int type, int effectID, int bindType) {
    const BindData* present = m_EffectCollection.Find(type);
    // A slot with the same effect is left alone unless one of its copies is null; then the slot is
    // built anew, which is how a failed creation gets another try. An effectID of 0 changes
    // nothing, so a slot is emptied with DestroyEffect.
    const bool isThere =
        present && present->BindEffectID == effectID && !std::ranges::count(present->EffectList, nullptr);
    if (effectID == 0 || isThere) return;
    DestroyEffect(type);
    RefreshEffect(m_EffectCollection.Add(type, {effectID, bindType}));
}

void AvatarBindEffect::DestroyEffect(int type) {
    if (BindData* data = m_EffectCollection.Find(type)) DestroyEffect(*data);
    m_EffectCollection.Remove(type);
}

void AvatarBindEffect::DestroyEffect(BindData& data) {
    // The list is emptied before the first Destroy, so the slot no longer refers to effects that
    // are going away.
    for (const auto& effect : std::exchange(data.EffectList, {}))
        if (effect) effect->Destroy();
}

void AvatarBindEffect::ClearEffect() {
    for (auto& [type, data] : m_EffectCollection) DestroyEffect(data);
    m_EffectCollection.clear();
}

void AvatarBindEffect::RefreshEffect(BindData& data) {
    data.BindDBC.clear();
    if (const ClientLogic::RowPtr& row = Avatar().GetLocalTemplate()) {
        const ClientLogic::DBCList places = row->GetDBCList("BindPos");
        for (std::size_t i = 0; i < places.size(); ++i)
            if (places[i].KeyInt == data.BindPosType) data.BindDBC.push_back(places.Share(i));
    }
    // Copies are kept as long as their number fits: two places on the old model and two on the new
    // one only move them, while a third place destroys both and makes three. Without a row there
    // are no places, so the copies go and the slot itself stays for the next body.
    if (data.BindDBC.size() != data.EffectList.size()) {
        DestroyEffect(data);
        while (data.EffectList.size() < data.BindDBC.size()) {
            constexpr int BeyondLimit = 1;
            EffectObject* effect = nullptr;
            base::Deref(Man::Effect()).CreatEffect(effect, BeyondLimit, data.BindEffectID, {}, {});
            // A null is stored too, since leaving it out would shift the later copies to the wrong
            // places.
            data.EffectList.emplace_back(effect);
            if (!effect) continue;
            effect->ResKeepTime = Avatar().ResKeepTime();
            effect->SetLayer(Avatar().RenderCenter().RenderLayer(), false);
            if (!IsRenderEnable()) effect->SetActive(false);
        }
    }
    RebindEffect(data);
}

void AvatarBindEffect::RebindEffect(const BindData& data) {
    constexpr float Hundredth = 0.01f;
    for (std::size_t i = 0; i < data.EffectList.size(); ++i) {
        EffectObject* effect = data.EffectList[i].Get();
        if (!effect) continue;
        const std::span<const int> offsets = data.BindDBC[i]->IntArray;
        const auto* point = Avatar().Bone().GetEffectTrans(CHILD_EFFECT_POINT{data.BindDBC[i]->IntValue});
        effect->EnableEffect(point != nullptr);
        if (!point) {
            // Taken off the old body's node but kept in the list, so that a later body with this
            // point can show it again.
            effect->ClearParent();
            continue;
        }
        engine::Node& node = *effect->GetNode();
        node.SetParent(point->GetTrans());
        // Set after the parent, because these values are relative to it. The first three numbers
        // are the position and the next three the angles, in hundredths: 0, 150, 0, 0, 9000, 0
        // puts the effect 1.5 up and turns it by 90 degrees. With three numbers or fewer the
        // angles are zero.
        node.SetLocalPosition(ActionTool::ConvertVector3(offsets, Hundredth));
        node.SetLocalEulerAngles(offsets.size() > 3 ? ActionTool::ConvertVector3(offsets.subspan(3), Hundredth)
                                                    : base::Vec3());
        node.SetLocalScale(base::Vec3::One);
    }
}

void AvatarBindEffect::OnCatachBody(PrefabInstance& /*body*/) {
    for (auto& [type, data] : m_EffectCollection) RefreshEffect(data);
}

void AvatarBindEffect::ActiveSelf(bool active) {
    // Only a change is passed on, so after two calls with false a single true is enough.
    if (std::exchange(m_ActiveRenderSelf, active) != active) ActiveRender(active);
}

void AvatarBindEffect::OnRenderEnable(bool enable) {
    EachEffect([=](EffectObject& effect) { effect.SetActive(enable); });
}

void AvatarBindEffect::SetRenderLayer(int layer) {
    EachEffect([=](EffectObject& effect) { effect.SetLayer(layer, false); });
}

void AvatarBindEffect::SetResKeepTime(float time) {
    EachEffect([=](EffectObject& effect) { effect.ResKeepTime = time; });
}

void AvatarBindEffect::Clear() {
    ClearEffect();
    m_ActiveRenderSelf = true;
}

} // namespace Engine
