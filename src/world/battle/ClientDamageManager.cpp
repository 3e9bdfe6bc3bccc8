/*
 * Turns damage and heal messages into what the player sees and hears. A hit is first credited to
 * the attacker's top master, then ShowDamage sends the harm event and lets the target wince, and
 * passes on to ShowHit and ShowNumber. Effects and numbers are kept as lists of ids, oldest first,
 * from which the oldest gives way when a list is full. Table lookups are cached until the tables
 * change.
 */
#include "world/battle/ClientDamageManager.h"

#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "media/effects/EffectManager.h"
#include "media/effects/EffectObject.h"
#include "media/sound/MediaManager.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "ui/hud/HitNum.h"
#include "ui/panels/PanelManager.h"

using base::Vec3;
using Client::Character;
using ClientLogic::PDDamageInfo;
using ClientLogic::RowPtr;

namespace {

// The list must not be empty. Callers check that, or test it against a limit above zero.
int TakeOldest(std::vector<int>& ids) {
    const int oldest = ids.front();
    ids.erase(ids.begin());
    return oldest;
}

// Zero gives an empty text rather than the digit 0.
std::string Digits(int amount) { return amount == 0 ? std::string() : std::to_string(amount); }

bool IsMainPlayer(std::uint32_t id) { return Client::MainCharacter() && Client::MainCharacter()->GetUniqueID() == id; }

} // namespace

void ClientDamageManager::OnDamageInfo(const PDDamageInfo& damageInfo) {
    if (!m_Switch) return;
    const auto caster =
        Client::FindChar(damageInfo.CasterID) ? Character::GetClientLogicObj(damageInfo.CasterID) : nullptr;
    // A caster with a master passes its hit on to the topmost one, so the main player's followers
    // also raise the combo count and shake the camera. A caster that can't be found keeps its own
    // id.
    const bool hasMaster = caster && caster->GetTopMasterID() != ClientLogic::INVALID_ID;
    ShowDamage(damageInfo, hasMaster ? caster->GetTopMasterID() : damageInfo.CasterID);
}

void ClientDamageManager::OnHealInfo(const PDDamageInfo& damageInfo) {
    PanelManager* panels = PanelManager::Current();
    if (m_Switch && panels && (IsMainPlayer(damageInfo.CasterID) || IsMainPlayer(damageInfo.TargetID)) &&
        Client::FindChar(damageInfo.TargetID))
        panels->CloneHealNum(Digits(damageInfo.Dmg), HealColor_Bottom, HealColor_Top, damageInfo.TargetID, true);
}

void ClientDamageManager::ShowDamage(const PDDamageInfo& damageInfo, std::uint32_t ownerID) {
    constexpr int Wince = 300007, CritFlag = 1;
    const base::Ref<Character> target = Client::FindChar(damageInfo.TargetID);
    // ShowHit and ShowNumber use the avatar unchecked, so a target without one must stop here.
    if (!target || !target->BoundAvatar()) return;
    target->DoEvent(Client::CHARACTGER_EVENT::CHARACTER_GET_HARM, {}, 0, damageInfo.CasterID);
    if (NeedShowHurtEffect(*target)) target->SetMotion_CommonAction(Wince, 0);
    const bool isOwn = IsMainPlayer(ownerID);
    if (isOwn) Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_COMBO_COUNT);
    // Handlers of the events above can have removed the target, so the reference is tested again.
    if (!target) return;
    // This check holds back only effect, sound and shake; the number appears either way.
    if (ShowHurtEffect(*target)) ShowHit(*target, GetHitData(damageInfo.EffectID), isOwn);
    ShowNumber(*target, damageInfo.Dmg, damageInfo.DmgFlag.Get(CritFlag), isOwn);
}

void ClientDamageManager::ShowHit(const Character& target, const HitEffectData& hit, bool isOwn) {
    const auto& avatar = *target.BoundAvatar();
    const Vec3 place = avatar.GetPosition();
    if (EffectManager* effects = Man::Effect(); effects && hit.EffectID != 0) {
        // Makes room before creating: with 15 effects listed, the next hit ends the first of them.
        if (hitEffectList.size() >= HIT_EFFECT_MAX_AMOUNT) EndEffect(TakeOldest(hitEffectList), false);
        const auto* chest = avatar.Bone().GetEffectTrans(CHILD_EFFECT_POINT::CHEST);
        const Vec3 facing = avatar.GetTrans() ? base::Quat::Look(avatar.GetTrans()->Forward()).EulerAngles() : Vec3();
        EffectObject* effect = nullptr;
        // The effect sits at the chest, or one Vec3::Up above the avatar's position if that point
        // is missing.
        const int id =
            effects->CreatEffect(effect, hit.EffectID,
                                 chest && chest->GetTrans() ? chest->GetTrans()->Position() : place + Vec3::Up, facing);
        // Only an effect that was really created is listed, as a failed one would take up a place
        // among the 15.
        if (effect) {
            if (avatar.GetLossyScale() != 1) effect->Scale(avatar.GetLossyScale());
            hitEffectList.push_back(id);
        }
    }
    if (hit.SoundID != 0 && Man::Media()) Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, place, hit.SoundID, 1);
    if (auto* camera = CamerasManager::Current(); camera && isOwn && hit.ShakeID != 0)
        camera->Shake().StartShake(hit.ShakeID, place);
}

void ClientDamageManager::ShowNumber(const Character& target, int damage, bool isCrit, bool isOwn) {
    constexpr float Pause = 0.5f; // after which the oldest number has ended by itself
    constexpr Vec3 Aside{90, -60, 0};
    PanelManager* panels = PanelManager::Current();
    if (!panels) return;
    using Gradient = std::pair<base::Color, base::Color>;
    const Gradient dealt =
        isCrit ? Gradient(CritHitColor_Bottom, CritHitColor_Top) : Gradient(HitColor_Bottom, HitColor_Top);
    const Gradient taken =
        isCrit ? Gradient(CritHurtColor_Bottom, CritHurtColor_Top) : Gradient(HurtColor_Bottom, HurtColor_Top);
    const auto [bottom, top] = isOwn ? dealt : taken;
    // A critical hit of 250 reads as CritTitle followed by 250. With no damage both parts are
    // empty, so the title never stands alone.
    const int id = panels->CloneHurtNum((isCrit && damage != 0 ? CritTitle : std::string()) + Digits(damage), bottom,
                                        top, isOwn ? Vec3() : Aside, target.BoundAvatar()->HeadPosition(), isCrit);
    const float now = engine::Time::Real();
    // The exchange stores the new time and yields the previous one. After hits at 10.0 and 10.3
    // seconds, one at 10.9 comes 0.6 after the last and drops the oldest id without recycling its
    // panel.
    if (now - std::exchange(lastHitNumTime, now) >= Pause && !hitNumList.empty()) TakeOldest(hitNumList);
    // The new number exists already but isn't listed yet, so it can't be the one recycled here.
    if (hitNumList.size() >= HIT_NUM_MAX_AMOUNT) panels->RecyclePanel(HitNum::PanelType, TakeOldest(hitNumList));
    hitNumList.push_back(id);
}

bool ClientDamageManager::NeedShowHurtEffect(const Character& targetChar) {
    const auto monster = targetChar.GetClientMonster();
    return monster && IsCharacterNeedEffect(monster->GetConfig());
}

// Must run before a cache is read. Both caches rest on the same watch, so they are cleared
// together, whichever lookup notices the change.
void ClientDamageManager::ForgetOldRows() {
    if (!tables_.HaveChanged()) return;
    m_NeedShowTempData.clear();
    m_HitTempData.clear();
}

bool ClientDamageManager::IsCharacterNeedEffect(const RowPtr& row) {
    if (!row) return false;
    ForgetOldRows();
    // The map gets its entry first, and the table is read only if that entry is new. A missing
    // setting reads as -1 and so is remembered as false.
    const auto [entry, isNew] = m_NeedShowTempData.try_emplace(row->FirstInt());
    if (isNew) entry->second = row->GetSubDBC_Int("ClientConfig", "[受伤效果]", -1) == 1;
    return entry->second;
}

bool ClientDamageManager::ShowHurtEffect(const Character& targetChar) const {
    const auto object = targetChar.GetLogicObj();
    // Only bit 0 matters: with a mask of 2 monsters are still left out, with 3 they are included.
    // A model id of 0 rules out any target.
    return object && targetChar.GetModelID() != 0 && (HurtEffectMask & 1 || !object->IsMonster());
}

// The reference stays valid while other effects are added to the map, but not after ForgetOldRows
// has cleared it.
const ClientDamageManager::HitEffectData& ClientDamageManager::GetHitData(std::uint16_t effectID) {
    ForgetOldRows();
    const auto [entry, isNew] = m_HitTempData.try_emplace(effectID);
    // An effect without a row, or without an impact row, keeps its zeros. These are cached too, so
    // the tables aren't searched again for it, and ShowHit then plays nothing.
    const RowPtr effect = isNew ? ClientLogic::Config().GetEffectConf(effectID) : RowPtr();
    if (const RowPtr impact =
            effect ? ClientLogic::Config().GetRow("ImpactEffect", effect->GetInt("TableID", -1)) : RowPtr())
        entry->second = {impact->GetInt("EffectID", 0), impact->GetInt("SoundID", 0), impact->GetInt("ShakeID", 0)};
    return entry->second;
}
