#pragma once

#include "engine/core/Node.h"
#include "world/roles/RoleElement.h"

enum class SideType { Right = 0, Left = 1 };

/// Tells when the feet of a body meet the ground, each once per round of its clip.
class RoleFootstepEffect {
public:
    using Handle = base::Delegate<void(engine::Node* foot, SideType side)>;
    using Feet = std::vector<base::Ref<engine::Node>>;

    Handle OnFootTouchGround;

    /// A time for each foot, as a share of the clip.
    void SetFootPoint(const std::vector<float>& right, const std::vector<float>& left);
    void SetFootTrans(const Feet& right, const Feet& left);
    void Trick(float time);
    /// A new round begins.
    void Reset();

private:
    struct Side {
        Feet feet;
        std::vector<float> times;
        std::vector<bool> touched; // for each foot
    };
    Side sides[2]; // by SideType
};

/// Makes the steps of a role heard and felt, and lets bodies on four feet lean with the ground.
class RoleFootstep final : public RoleElement {
public:
    void FootHandle(engine::Node* foot, SideType side);
    /// Tilts the node some of the way to the ground within a radius, and gives the sum of the normals found there.
    static base::Vec3 AdjustToGroundNormal(engine::Node* node, float upCorrect, float radius);

    void OnSpwan() override;
    bool OnLateUpdate() override;
    void OnRender(bool bIsRender) override;
    void OnBodyChanged() override;
    void OnUpdateBody(const RoleLocalData& localData) override;

private:
    /// A row that is missing changes nothing.
    void SetTouchData(int footEffect);

    bool keepOnGround = false;
    int touchSound = 0;
    float shakeRange = 0, shakeTime = 0;
};
