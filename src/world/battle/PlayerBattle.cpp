/*
 * Handles how a player takes harm, reacts to it and dies. Hurt applies the harm, records it and
 * only then checks for death and picks a reaction. Die plays the slow motion and the fall at once,
 * but leaves the panel to a timer that looks again whether the death still stands. The last
 * striker links these steps, as it sets the direction of the fall and is named on the panel.
 */
#include "world/battle/PlayerBattle.h"

#include "base/Random.h"
#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "common/time/Timer.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/session/LogicClient.h"
#include "logic/support/TimeAPI.h"
#include "media/sound/MediaManager.h"
#include "script/host/UIEventManager.h"
#include "world/battle/Battle.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/roles/RoleManager.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/ScenesManager.h"

using base::Vec3;

namespace {

constexpr int DeathSound = 911601618;
constexpr int MapWithoutDeath = 10001;
constexpr float SlowSeconds = 1.5f, SlowScale = 0.2f, BlurStrength = 0.1f, FallDistance = 6, PanelDelay = 2;
constexpr int SlowPriority = 10;

} // namespace

void PlayerBattle::Hurt(HarmInfo& harmInfo) {
    HandleHarmCalculate(harmInfo);
    // The calculation can lead to the release of this element, and then nothing below may touch
    // the role any more.
    if (IsRelease()) return;
    // Comes before TryDie because a death reads the last striker.
    SetLastHarmInfo(harmInfo);
    CreatHitEffect(harmInfo);
    _Role->Body().AddMaterial(HitFlash, 0.2f, 0, 0);
    TryDie();
    React(harmInfo);
}

float PlayerBattle::Luck() const { return base::Random::Range(0.95f, 1.05f); }

void PlayerBattle::HurtBehaviour(HitType hitType, float hDis, float vDis, Vec3 sourceDirection) {
    const std::optional<Push> blow = PushOf(hitType, hDis, vDis, sourceDirection);
    // Blows that give no push end here, and so do those on a held role, which flinches instead of
    // being moved.
    if (!blow || FlinchIfHeld()) return;
    const auto [type, distance, height, direction] = *blow;
    RoleBehaviour& behaviour = _Role->Behavior();
    const bool isFlying = _Role->GetStateValue(RoleStateValue::Hit_Flying);
    if (type == HitType::Normal) {
        // A normal blow doesn't interrupt a flight or the touch of the ground after it, as HitBack
        // would replace that motion.
        if (!isFlying && !_Role->GetStateValue(RoleStateValue::Hit_FlyTouchGround))
            behaviour.Start<HitBack>(HitBack::CreatParam(distance, direction));
    } else if (type == HitType::Hit_Down || type == HitType::Hit_Fly) {
        // A role already in the air is thrown anew with the height of this blow. One on the ground
        // starts PlayerHitUp, which takes no height.
        if (isFlying)
            behaviour.Start<HitFly>(HitFly::CreatParam(distance, direction, height));
        else
            behaviour.Start<PlayerHitUp>(PlayerHitUp::CreatParam(distance, direction));
    }
}

void PlayerBattle::Die() {
    // Here the current role is revived at once, without slow motion, sound, panel or request.
    if (Man::Scene()->mapInfo.ID == MapWithoutDeath && _Role == Man::Roles()->Current()) return _Role->Resurrection();
    TimeController::Instance().ChangeTimeScale(SlowSeconds, SlowScale, SlowPriority);
    Battle::StartRadialBlur(nullptr, SlowSeconds, BlurStrength);
    DieBehavior();
    Man::Media()->PlaySimpleSound(SOUND_TYPE::UI, {}, DeathSound, 1);
    // Without this, a second death one second after the first would meet the old timer, and its
    // panel would open after one second instead of two.
    if (panel_) panel_->Cleanup(); // of a death that a revival has undone
    // The copy state is taken now and compared when the timer fires, so a revival or a change of
    // state in between keeps the panel closed.
    const auto show = [this, state = Man::Copy()->GetCopyState()](Utils::Timer&) {
        if (_Role->IsDead() && Man::Copy()->GetCopyState() == state) ShowDeadUI();
    };
    panel_ = Utils::DelayTimer::Create(PanelDelay, Utils::Timer::OnTimer::Guarded(this, show));
    if (Battle::IsPVPBattle()) return;
    if (auto* session = ClientLogic::FindLogicModule<ClientLogic::BaseLogic>())
        session->ClientScript_Request(ClientLogic::PDClientScript::DiedInLocalFight, 0, 0, -1, -1);
}

void PlayerBattle::DieBehavior() {
    const bool wasStruck = lastHarmSource.Type(); // also by somebody who has gone since
    // The fall leads away from the striker: with the role at x 5 and the source at x 2 it goes
    // towards positive x. Without a striker the role falls backwards. Height is dropped before
    // normalizing, so that a striker above or below doesn't tilt the direction.
    const Vec3 away = wasStruck ? _Role->Position() - lastHarmSourcePos : -_Role->Body().Forward();
    _Role->Behavior().Start<HitDownDeath>(HitDownDeath::CreatParam(FallDistance, Horizontal(away).Normalized()));
}

void PlayerBattle::ShowDeadUI() const {
    // Not once the map is won or left.
    const MapCopyManager& copy = *Man::Copy();
    if (copy.GetCopyState() > MapCopyManager::CopyState::Entered || copy.IsRewarded()) return;
    const std::uint32_t now = ClientLogic::TimeAPI::GetTime();
    const auto& detail = ClientLogic::LogicPlayer().GetPlayerDetail().Detail;
    const auto vip = static_cast<int>(detail.ExtProp[ClientLogic::PlayerPropertyType::VIP_LEVEL]);
    // Null if the striker has gone or isn't a role; the panel then gets an empty name and the id
    // 0.
    const Role* killer = lastHarmSource.As<Role>();
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_PVE_DIE_OPEN, 6,
                                        killer ? killer->NickName() : std::string(), killer ? killer->StaticID() : 0,
                                        now + 300, now + 12, m_ReliveCount, vip, ~std::uint64_t{0}, std::uint8_t{255});
}

void PlayerBattle::OnScene(const MapInfo& mapData, int type) {
    RoleBattle::OnScene(mapData, type);
    // ShowDeadUI hands this count to the panel, so it starts afresh with the scene.
    m_ReliveCount = 0;
}
