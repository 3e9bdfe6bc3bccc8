/*
 * Gives plain scene objects a body and keeps their look as bodies change. UpdateAppearance starts
 * the loader with the model id, the loader hands a body to SetBody, and ApplyBody puts scale and
 * parent on it; scenery adds its name and light maps there. Sounds add a player that follows
 * position and scale. Position and angles live in the body, so they can be set only after
 * UpdateAppearance. Recycle and Release both clean up through the virtual Clear.
 */
#include "presentation/scene/CsSimpleObj.h"

#include "common/framework/Man.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundPlayer.h"
#include "presentation/scene/CsScene.h"

using base::Vec3;

namespace Engine::Scene::CsObject {

void CsSimpleObj::Spwan() {
    CsObj::Spwan();
    m_ModelID = 0;
    m_StartScale = Vec3::One;
}

void CsSimpleObj::Recycle() {
    Clear();
    CsObj::Recycle();
}

void CsSimpleObj::Release() {
    Clear();
    CsObj::Release();
}

void CsSimpleObj::Clear() {
    // Stopped first, so that no body arrives once the present one has been given back.
    m_Loader.Stop();
    DestroyGO(std::move(m_GO));
    m_ParentTrans = m_OrignParentTrans = nullptr;
}

void CsSimpleObj::UpdateAppearance(std::uint32_t unique_id) {
    SetUniqueID(unique_id);
    CsScene& scene = base::Deref(GetScene());
    m_Loader.Load(scene, scene.StaticGOCreator(), m_ModelID);
}

// Position and rotation exist only in the old body, so they are copied before it is destroyed;
// scale and parent come from fields through ApplyBody. m_GO is exchanged first because Body()
// reads it.
void CsSimpleObj::SetBody(std::unique_ptr<PrefabInstance> prefab) {
    auto old = std::exchange(m_GO, std::move(prefab));
    if (old && old->Trans()) {
        Body().SetPosition(old->Trans()->Position());
        Body().SetRotation(old->Trans()->Rotation());
    }
    ApplyBody(*m_GO);
    DestroyGO(std::move(old));
}

void CsSimpleObj::ApplyBody(PrefabInstance& /*ins*/) {
    Body().SetLocalScale(m_StartScale);
    SetTransParent(m_ParentTrans.Get());
}

void CsSimpleObj::DestroyGO(std::unique_ptr<PrefabInstance> instance) {
    if (CsScene* scene = GetScene(); scene && instance) scene->GiveBack(std::move(instance), scene->StaticGOCreator());
}

void CsSimpleObj::SetStartScale(Vec3 scale) {
    m_StartScale = scale;
    if (m_GO) Body().SetLocalScale(scale);
}

void CsSimpleObj::SetTransParent(engine::Node* parent) {
    m_ParentTrans = parent;
    if (m_GO) m_GO->SetParent(parent ? parent : m_OrignParentTrans.Get());
}

// Without a parent, the home also becomes the current parent; otherwise only the fallback for a
// null parent changes.
void CsSimpleObj::SetOrignTransParent(engine::Node* parent) {
    m_OrignParentTrans = parent;
    if (!m_ParentTrans) SetTransParent(parent);
}

void CsStaticObj::LoadSceneRow(const ClientLogic::RowPtr& sceneRow) {
    CsSimpleObj::LoadSceneRow(sceneRow);
    SetName(std::string(sceneRow->GetString("Name").value_or("")));
    m_LightMapData.clear();
    for (const ClientLogic::DBCKeyValue& entry : sceneRow->GetDBCList("LightMapInfo")) {
        if (entry.IntArray.size() != 5) continue;
        // Fractions are stored as whole numbers: 50000000 becomes 0.5. The first of the five
        // numbers stays an integer.
        const auto fraction = [&](std::size_t i) { return static_cast<float>(entry.IntArray[i]) * 1e-8f; };
        m_LightMapData[entry.KeyInt] = {entry.IntArray[0], fraction(1), fraction(2), fraction(3), fraction(4)};
    }
}

void CsStaticObj::ApplyBody(PrefabInstance& ins) {
    CsSimpleObj::ApplyBody(ins);
    ins.GO()->SetName(GetName());
    // A body with id 0 gets the name, but no light maps or shadow setting.
    if (ins.ID() == 0) return;
    if (!m_LightMapData.empty()) ins.ApplyLightMap(m_LightMapData, GetSceneID());
    ins.SetCastShadow(false);
}

void CsStaticObj::Clear() {
    m_LightMapData.clear();
    CsSimpleObj::Clear();
}

void CsSceneSound::LoadRow(const ClientLogic::RowPtr& row) {
    CsSimpleObj::LoadRow(row);
    m_SoundID = row->GetInt("SoundID", -1);
}

void CsSceneSound::UpdateAppearance(std::uint32_t unique_id) {
    CsSimpleObj::UpdateAppearance(unique_id);
    SoundPlayer* player = nullptr;
    base::Deref(Man::Media()).CreateSimpleSoundPlayer(player, SOUND_TYPE::FX, m_SoundID, 1, true, false, true);
    player_ = player;
    if (!player) return;
    player_->SetPosition(GetPosition());
    player_->PlayByPlayID(m_SoundID);
    // Checked again, as the reference may have become null while starting to play.
    if (!player_) return;
    minDistance_ = player_->CurrentMinDis();
    maxDistance_ = player_->CurrentMaxDis();
    // Applies the scale once more, now that the distances at a scale of 1 are known.
    SetStartScale(m_StartScale);
}

void CsSceneSound::SetStartScale(Vec3 scale) {
    CsSimpleObj::SetStartScale(scale);
    // Only x counts: distances of 5 and 20 become 10 and 40 at a scale of 2, and stay as they are
    // at 0.
    const float reach = scale.x == 0 ? 1 : scale.x; // a row may have no scale
    if (player_) player_->SetDistance(minDistance_ * reach, maxDistance_ * reach);
}

void CsSceneSound::SetPosition(Vec3 pos) {
    CsSimpleObj::SetPosition(pos);
    if (player_) player_->SetPosition(pos);
}

void CsSceneSound::Clear() {
    if (const auto player = std::exchange(player_, nullptr)) base::Deref(Man::Media()).Destroy(player.Get());
    CsSimpleObj::Clear();
}

} // namespace Engine::Scene::CsObject
