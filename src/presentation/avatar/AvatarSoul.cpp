/*
 * Creates magic objects that accompany the avatar and hands its scale, visibility and render
 * settings on to them. The list holds references that turn null when a soul ends by itself, so
 * EachSoul skips those. In the other direction, a change in a soul's renderers marks the avatar's
 * own as changed.
 */
#include "presentation/avatar/AvatarSoul.h"

#include "presentation/avatar/CsAvatar.h"
#include "presentation/scene/CsMagic.h"
#include "presentation/scene/CsScene.h"
#include "world/actions/ActionParam.h"

namespace Engine {

template<class F>
void AvatarSoul::EachSoul(F&& call) const {
    // Goes by index and reads the size anew each round, so the loop itself holds no iterator that
    // a change of the list could break.
    for (std::size_t i = 0; i < m_Soul.size(); ++i)
        if (CsMagic* soul = m_Soul[i].Get()) call(*soul);
}

void AvatarSoul::OnLifeStart() { Avatar().Scale().EventSender().AddEvent(this); }

void AvatarSoul::Play(int id) {
    CsAvatar& owner = Avatar();
    CsMagic* soul = id != 0 && owner.GetScene() ? owner.GetScene()->CreatLocalMagic(id) : nullptr;
    // Id 0, an avatar outside a scene and a failed creation all end here, with the list unchanged.
    if (!soul) return;
    soul->OnRenderUpdate = base::Delegate<void()>::ThisLife(this, &AvatarSoul::OnMagicRenderUpdate);
    soul->SetPosition(owner.GetPosition());
    soul->SetTopMasterID(owner.GetUniqueID());
    soul->Scale().SetDefaultScale(owner.GetLossyScale());
    owner.ApplyChildProperty(*soul);
    soul->ActionParams().TargetID = owner.GetUniqueID();
    // OnRenderEnable reached only the souls of that time, so one that is made while the avatar is
    // hidden has to be hidden here.
    if (!IsRenderEnable()) soul->ActiveRender(false);
    // Drops the references to ended souls, or the list would grow with each Play.
    std::erase(m_Soul, nullptr);
    m_Soul.emplace_back(soul);
}

void AvatarSoul::Stop() {
    EachSoul([](CsMagic& soul) { soul.DestroyMyself(); });
    m_Soul.clear();
}

void AvatarSoul::Stop(int souleID) {
    EachSoul([=](CsMagic& soul) {
        // The entry stays in the list, as erasing it would shift the others under the running
        // loop. Play removes it once it is null.
        if (soul.GetStaticID() == souleID) soul.DestroyMyself();
    });
}

bool AvatarSoul::HaveSoul() const { return std::ranges::any_of(m_Soul, &base::Ref<CsMagic>::Get); }

std::vector<engine::Renderer*> AvatarSoul::GetRendererList() const {
    std::vector<engine::Renderer*> renderers;
    EachSoul([&](const CsMagic& soul) { std::ranges::copy(soul.GetRendererList(), back_inserter(renderers)); });
    return renderers;
}

void AvatarSoul::SetRenderLayer(int layer) {
    EachSoul([=](CsMagic& soul) { soul.SetRenderLayer(layer); });
}

void AvatarSoul::SetRenderSortingOrder(int order) {
    EachSoul([=](CsMagic& soul) { soul.SetRenderSortingOrder(order); });
}

void AvatarSoul::SetResKeepTime(float time) {
    EachSoul([=](CsMagic& soul) { soul.SetResKeepTime(time); });
}

void AvatarSoul::OnRenderEnable(bool enable) {
    EachSoul([=](CsMagic& soul) { soul.ActiveRender(enable); });
}

void AvatarSoul::OnScaleChange() {
    EachSoul([this](CsMagic& soul) { soul.Scale().SetDefaultScale(Avatar().GetLossyScale()); });
}

void AvatarSoul::OnMagicRenderUpdate() { Avatar().SetRenderUpdateDirty(); }

} // namespace Engine
