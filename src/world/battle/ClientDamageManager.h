#pragma once

#include "base/Math.h"
#include "common/objects/Singleton.h"
#include "logic/config/ConfigFwd.h"
#include "logic/config/TableWatch.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace Client {
class Character;
}
namespace ClientLogic {
class PDDamageInfo;
}

/// The colours of floating numbers, with their first values: `HitColor_Top` and `SetHitColor_Top(r, g, b)`. The main
/// player deals hits; all else hurts.
#define DAMAGE_COLORS(X)                                                                                               \
    X(CritHitColor_Top, Gold)                                                                                          \
    X(CritHitColor_Bottom, Gold)                                                                                       \
    X(CritHurtColor_Top, Red)                                                                                          \
    X(CritHurtColor_Bottom, Gold)                                                                                      \
    X(HitColor_Top, White)                                                                                             \
    X(HitColor_Bottom, White)                                                                                          \
    X(HurtColor_Top, Red)                                                                                              \
    X(HurtColor_Bottom, Red)                                                                                           \
    X(HealColor_Top, Green)                                                                                            \
    X(HealColor_Bottom, Green)

/// Shows the hits and healings that the server has decided: a number, an effect, a sound and a shake, and never too
/// many of them at once.
class ClientDamageManager : public Common::Singleton<ClientDamageManager> {
    static constexpr base::Color Gold{1, 196 / 255.0f, 0}, Red{1, 0, 0}, Green{0, 1, 0}, White{1, 1, 1};

public:
    static constexpr std::size_t HIT_EFFECT_MAX_AMOUNT = 15, HIT_NUM_MAX_AMOUNT = 30;
    /// 0 for none.
    struct HitEffectData {
        int EffectID = 0, SoundID = 0, ShakeID = 0;
    };

#define DAMAGE_COLOR(Name, first)                                                                                      \
    base::Color Name = first;                                                                                          \
    void Set##Name(float r, float g, float b) { Name = {r, g, b, 1}; }
    DAMAGE_COLORS(DAMAGE_COLOR)
#undef DAMAGE_COLOR
    /// What stands before a number.
    std::string CritTitle, HealTitle;

    void OnDamageInfo(const ClientLogic::PDDamageInfo& damageInfo);
    /// Only what the main player gives or gets.
    void OnHealInfo(const ClientLogic::PDDamageInfo& damageInfo);
    /// The owner is the top master of the attacker, or that itself.
    void ShowDamage(const ClientLogic::PDDamageInfo& damageInfo, std::uint32_t ownerID);
    /// Nothing is shown while it is off.
    void EnableGloble(bool enable) { m_Switch = enable; }
    /// With bit 0 hits show on monsters too.
    void SetHurtEffectMask(int mask) { HurtEffectMask = mask; }

    /// Whether it winces.
    bool NeedShowHurtEffect(const Client::Character& targetChar);
    bool IsCharacterNeedEffect(const ClientLogic::RowPtr& row);
    /// Whether effect, sound and shake are shown for a hit on it.
    bool ShowHurtEffect(const Client::Character& targetChar) const;
    const HitEffectData& GetHitData(std::uint16_t effectID);

private:
    void ShowHit(const Client::Character& target, const HitEffectData& hit, bool isOwn);
    void ShowNumber(const Client::Character& target, int damage, bool isCrit, bool isOwn);
    void ForgetOldRows();

    std::vector<int> hitEffectList, hitNumList; // the oldest first
    float lastHitNumTime = 0;
    int HurtEffectMask = 0;
    std::unordered_map<std::uint16_t, HitEffectData> m_HitTempData;
    std::unordered_map<int, bool> m_NeedShowTempData;
    ClientLogic::TableWatch tables_;
    bool m_Switch = true;
};
