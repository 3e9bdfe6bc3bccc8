#pragma once

#include "base/Tracked.h"
#include "common/objects/CallBack.h"

#include <array>
#include <memory>

class ModelComponent;
namespace Utils {
class Timer;
}
namespace engine {
class Node;
class TweenChain;
} // namespace engine

/// The scene in which the three professions stand to be chosen: their models in two fashions, their weapons and
/// effects, and the flights and stories around them. What the scene lacks is left out.
class RoleStage : public base::Tracked {
public:
    enum class STEP {
        None = 0,
        RoleLst = 1,
        ChooseWeiJin = 2,
        ChooseWangLing = 3,
        ChooseFashi = 4,
        EnterGame = 5,
        Finish = 6
    };
    static constexpr int Professions = 3, Fashions = 2;

    STEP ActStep() const { return step_; }
    /// Finds the models of the scene that has been entered, and lets them idle.
    void OnInitData();
    /// The story that shows them all, and then the flight around them.
    void ShowRoleChoose();
    void ShowSelectRole(int role_type);
    /// Back from one of them to all.
    void OnChangeRole();
    void ChangeFashion(int fashionIndex);
    void ShowFashion(int roleType, int fashionIndex);
    void ShowWeapon(int roleType, int weaponIndex, bool playAni);
    /// The story with which the chosen one sets out.
    void ShowCreation(CallBack onEnd);
    void Finish();
    void Release();

    /// In the place of the flight before.
    void Fly(int path, CallBack onEnd);
    void RevertCamera();

private:
    /// Of one profession alone; of all with -1.
    void ShowModels(int only);
    void ShowIdleAction();
    void ShowRoleLstCamera();
    void CircleAround(int roleType);
    void ShowWeaponEffect(int roleType, int weaponIndex);
    void ShowBowEffect(bool active);
    void RemoveBowEffect();

    STEP step_ = STEP::RoleLst;
    int bSelectRole = 0, mWeaponSelected = 0;
    std::array<base::Ref<engine::Node>, Fashions> groups_;
    std::array<std::array<base::Ref<ModelComponent>, Fashions>, Professions> models_;
    std::shared_ptr<engine::TweenChain> mCamMove;
    int mGongjianid = -1;                      // the effect on the second weapon of the first profession
    std::shared_ptr<Utils::Timer> mDelayTimer; // until it is made
};
