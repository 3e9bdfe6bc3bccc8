/*
 * Makes, tracks and destroys the second avatar and passes the owner's render settings on to it.
 * Events from both avatars arrive in the one OnEvent: the owner's behaviours go to
 * OnOwnerBehavior, changes of the model to OnModelChanged. CreateModel does not destroy an earlier
 * model, so DeleteModel has to come first.
 */
#include "presentation/avatar/AvatarCompanion.h"

#include "presentation/avatar/AvatarAddMaterial.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/scene/CsScene.h"

namespace Engine {

void AvatarCompanion::OnLifeStart() { Avatar().EventCenter().Register(AVATAR_EVENT_TYPE::BEHAVIOR_START, this); }

CsLocalAvatar& AvatarCompanion::CreateModel(int modelID) {
    CsLocalAvatar& model = *AvatarScene().CreateLocalAvatar(modelID);
    model_ = &model;
    model.SetIsLocal(false);
    Avatar().ApplyChildProperty(model);
    // OnRenderEnable reports only later changes, so a model made while the part is hidden has to
    // be hidden here.
    if (!IsRenderEnable()) model.ActiveRender(false);
    if (m_MaterialID != 0) model.MaterialAdder().AddMaterial(m_MaterialID, true);
    model.EventCenter().Register(AVATAR_EVENT_TYPE::UPDATE_BODY, this);
    model.EventCenter().Register(AVATAR_EVENT_TYPE::RENDER_UPDATE, this);
    return model;
}

void AvatarCompanion::DeleteModel() {
    // model_ is emptied first, so events that arrive during the destruction are ignored by
    // OnEvent.
    if (CsLocalAvatar* model = std::exchange(model_, nullptr).Get()) model->DestroyMyself();
}

void AvatarCompanion::OnEvent(const base::ObjectRef& /*sender*/, Com::Event::EventParam& param) {
    if (!model_) return;
    const AVATAR_EVENT_TYPE type = AvatarEvent::TypeOf(param);
    if (type == AVATAR_EVENT_TYPE::BEHAVIOR_START) return OnOwnerBehavior(ACTION_TYPE{param.IntParam});
    OnModelChanged();
    // The owner's renderers include the model's, so its list is out of date as well.
    if (type == AVATAR_EVENT_TYPE::RENDER_UPDATE) Avatar().SetRenderUpdateDirty();
}

std::vector<engine::Renderer*> AvatarCompanion::GetRendererList() const {
    return model_ ? model_->GetRendererList() : std::vector<engine::Renderer*>();
}

void AvatarCompanion::SetRenderLayer(int layer) {
    if (model_) model_->SetRenderLayer(layer);
}

void AvatarCompanion::SetRenderSortingOrder(int order) {
    if (model_) model_->SetRenderSortingOrder(order);
}

void AvatarCompanion::SetResKeepTime(float time) {
    if (model_) model_->SetResKeepTime(time);
}

void AvatarCompanion::OnRenderEnable(bool enable) {
    if (model_) model_->ActiveRender(enable);
}

} // namespace Engine
