/*
 * On each beat, compares a magic object's position with those of the characters in the world and
 * sends the server a touch request when one comes within reach. Whether to look at all, the radius
 * and the camp rule come from the object's config, which is read once and kept until CleanUp. The
 * ids in m_InRangeTarget are those already reported, so someone who stays inside is not reported
 * again on the next beat.
 */
#include "presentation/characters/CharacterColliderLogic.h"

#include "logic/modules/player/BaseLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/WorldAccess.h"

namespace Client {

void CharacterCreatureColliderCheckLogic::CleanUp() {
    m_InRangeTarget.clear();
    m_DataInited = m_CheckTarget = false;
}

void CharacterCreatureColliderCheckLogic::ReadConfig() {
    const auto object = m_Owner.GetClientSpecialObj();
    if (!object || !object->GetConfig()) return;
    // Set before the lookup, so an object without a collide entry is not searched again, while one
    // whose config has not arrived is retried next beat.
    m_DataInited = true;
    const auto collide = object->GetConfig()->GetSubDBCByValueStr("AIActionArg", "AI_ACT_COLLIDE");
    if (!collide) return;
    m_CheckTarget = true;
    m_IsFriend = collide->GetArg(2, -1);
    // Config counts in hundredths: the default 100 gives a radius of 1.
    m_CheckRadius = static_cast<float>(collide->GetArg(4, 100)) * 0.01f;
}

void CharacterCreatureColliderCheckLogic::HeartBeat(std::uint32_t /*tick*/) {
    if (!m_Owner.IsMagicObj()) return;
    if (!m_DataInited) ReadConfig();
    const base::Vec3 centre = m_Owner.GetPosition(true);
    const auto& characters = CharacterManager::Instance().GetCharacters();
    for (std::size_t i = 0; m_CheckTarget && i < characters.size(); ++i) { // a report may end the session
        const Character& other = *characters[i];
        const std::uint32_t id = other.GetUniqueID();
        const float distance = SqrDistance(centre, other.GetPosition(true));
        if (other.IsSpecialObj() || ClientLogic::ObjMgr::IsClientObjID(id) || distance > Square(CHECK_DIST_MAX))
            continue;
        if (distance > Square(m_CheckRadius + other.GetShape()) || other.IsDie() || !other.GetClientLogicObj() ||
            !CharacterUseSkillLogic::CheckSkillTargetFriendByCampConf(m_Owner, &other, m_IsFriend)) {
            std::erase(m_InRangeTarget, id);
        } else if (std::ranges::count(m_InRangeTarget, id) == 0) {
            m_InRangeTarget.push_back(id);
            LogicModule<ClientLogic::BaseLogic>().TouchSpecialObj_Request(id, m_Owner.GetUniqueID());
        }
    }
}

} // namespace Client
