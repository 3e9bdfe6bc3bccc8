#pragma once

#include "common/nodes/BodyPoints.h"
#include "presentation/avatar/AvatarCompanion.h"

namespace Engine {

/// Where one avatar sits on another, by the "BindInfo" of a row of "Horse".
struct Seat {
    CHILD_EFFECT_POINT m_BindPos = CHILD_EFFECT_POINT::TOP;
    base::Vec3 m_BindPosOffset, m_BindAngleOffset;

    /// Without three entries: right on the other body.
    static Seat Of(const ClientLogic::RowPtr& horse);
    /// On the carrier's body itself, where that has no such point.
    void Take(Scene::CsObject::CsAvatar& rider, Scene::CsObject::CsAvatar& carrier) const;
};

/// Seats the avatar on a mount of the table "Horse". The mount plays what the rider does and takes over its place; the
/// rider plays the row's actions, with its attachments hidden.
class AvatarRider final : public AvatarCompanion {
public:
    bool HaveHorse() const { return Horse() != nullptr; }
    CsLocalAvatar* Horse() const { return Model(); }

    /// In place of the present one. The rider's job chooses the scale.
    void CreatHorse(int horseID, int type);
    /// Puts the rider where the mount stood.
    void DestroyHorse();
    /// Carries the rider for a while, whatever it sits on. What it mounts or leaves itself meanwhile shows afterwards.
    void LendHorse(int horseID, int type);
    void TakeHorseBack();
    /// For as long as it sits on something else. RestoreHorse brings it back, unless the rider has dismounted
    /// meanwhile.
    void DestroyHorseObject();
    void RestoreHorse();
    void ApplyHorse();
    base::Vec3 GetHorseLookAtPos() const;

    void Tick(float delta) override;
    void OnCatachBody(PrefabInstance& /*body*/) override { ApplyHorse(); }
    void Clear() override;

private:
    static constexpr int MountedStyle = 100;

    void OnOwnerBehavior(ACTION_TYPE type) override;
    void OnModelChanged() override { ApplyHorse(); }
    void Mount(int horseID, int type);
    void Dismount();
    void HideAttachments(bool hide);

    Seat seat_;
    base::Vec3 m_LookAtOffset;
    bool m_AttachHide = false;
    int m_HouseID = 0, jobType_ = 0;
    int loans_ = 0;
    struct {
        int horseID = 0, jobType = 0;
    } own_; // while it rides a lent one
};

} // namespace Engine
