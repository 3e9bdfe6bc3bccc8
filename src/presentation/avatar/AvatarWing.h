#pragma once

#include "presentation/avatar/AvatarCompanion.h"
#include "presentation/objects/ComScale.h"

namespace engine {
class Node;
}

namespace Engine {

/// A model on the avatar's back that idles and runs with it and grows with it. It appears once the body has a back
/// point; a later body without one drops it for good.
class AvatarBackModel : public AvatarCompanion, public IScaleChangeEvent {
public:
    base::Life Life() const override { return Tracked::Life(); }
    void OnCatachBody(PrefabInstance& body) override;
    void Clear() override;

protected:
    /// The avatar's job chooses offsets and scale. Without a row there is none afterwards.
    void Wear(std::string_view table, int id, int job);
    void TakeOff();

private:
    void OnLifeStart() override;
    void OnOwnerBehavior(ACTION_TYPE type) override;
    void OnScaleChange() override;
    void Show();
    void ReBind();

    base::Ref<engine::Node> backPoint_;
    int rowID_ = 0, modelID_ = 0;
    base::Vec3 m_PosOffset, m_AngleOffset;
    float m_WindScale = 1;
};

class AvatarWing final : public AvatarBackModel {
public:
    AVATAR_COMPONENT_TYPE GetAvatarComponentType() const override { return COMPONENT_TYPE_WING; }
    void AttachWing(int wingID, int type) { Wear("Wing", wingID, type); }
    void RemoveWing() { TakeOff(); }
    bool HaveWing() const { return Model() != nullptr; }
    CsLocalAvatar* WingAvatar() const { return Model(); }
};

class AvatarBag final : public AvatarBackModel {
public:
    AVATAR_COMPONENT_TYPE GetAvatarComponentType() const override { return COMPONENT_TYPE_BAG; }
    void AttachBag(int bagID, int type) { Wear("Bag", bagID, type); }
    void RemoveBag() { TakeOff(); }
    bool HaveBag() const { return Model() != nullptr; }
    CsLocalAvatar* BagAvatar() const { return Model(); }
};

} // namespace Engine
