/*
 * Owns the registered objects of a scene by id, with a second map for display boxes and one from
 * character GUID to player. An object comes from NewClientObj, is filled by the caller and then
 * registered; later it is unregistered and given to DeleteClientObj, which cleans it for its pool.
 * The player map holds bare pointers, so an entry there must go before the object map lets go of
 * its player.
 */
#include "logic/objects/LogicObjBox.h"

#include "logic/session/LogicClient.h"

namespace ClientLogic {

void LogicObjBox::HeartBeat(uint32_t tick) {
    // What CleanUp set aside since the last beat is released here, before any object runs.
    m_Dropped.clear();
    for (const auto& [id, obj] : m_ObjMap) obj->HeartBeat(tick);
    if (!m_HeartBeatTick.IsTimeout(tick, 5000, true)) return;
    m_PlayerPool.HeartBeat(tick);
    m_MonsterPool.HeartBeat(tick);
    m_SpecialObjPool.HeartBeat(tick);
    m_DisplayBoxPool.HeartBeat(tick);
}

void LogicObjBox::CleanUp() {
    // The whole map moves aside instead of being cleared: this keeps the objects alive for
    // handlers that are still running.
    m_Dropped.push_back(std::exchange(m_ObjMap, {}));
    m_DisplayBoxMap.clear();
    m_PlayerMap.clear();
    m_PlayerPool.CleanUp();
    m_MonsterPool.CleanUp();
    m_SpecialObjPool.CleanUp();
    m_DisplayBoxPool.CleanUp();
}

void LogicObjBox::OnLeaveScene(int flag) {
    CleanUp();
    if (flag != 0) LogicPlayer().CleanUp();
}

ClientObj* LogicObjBox::Find(uint32_t obj_id) const {
    const auto* obj = obj_id == INVALID_ID ? nullptr : m_ObjMap.Find(obj_id);
    return obj ? obj->get() : nullptr;
}

template<class T>
base::Ref<T> LogicObjBox::Find(uint32_t obj_id, OBJ_TYPE obj_type) const {
    ClientObj* obj = Find(obj_id);
    // All kinds share one id space, so the type is checked before the cast.
    return obj && obj->GetObjType() == obj_type ? static_cast<T*>(obj) : nullptr;
}

base::Ref<ClientObj> LogicObjBox::GetClientObj(uint32_t obj_id) const { return Find(obj_id); }
base::Ref<ClientLogicObj> LogicObjBox::GetClientLogicObj(uint32_t obj_id) const {
    // Only a logic object has a base information: a plain ClientObj has a type below OBJ_LOGIC_OBJ_END, too.
    ClientObj* obj = Find(obj_id);
    return obj && obj->GetBaseInfo() ? static_cast<ClientLogicObj*>(obj) : nullptr;
}
base::Ref<ClientPlayer> LogicObjBox::GetClientPlayer(uint32_t obj_id) const {
    return Find<ClientPlayer>(obj_id, OBJ_PLAYER);
}
base::Ref<ClientMonster> LogicObjBox::GetClientMonster(uint32_t obj_id) const {
    return Find<ClientMonster>(obj_id, OBJ_MONSTER);
}
base::Ref<ClientSpecialObj> LogicObjBox::GetClientSpecialObj(uint32_t obj_id) const {
    return Find<ClientSpecialObj>(obj_id, OBJ_SPECIAL_OBJ);
}

base::Ref<ClientPlayer> LogicObjBox::GetClientPlayerByGUID(uint64_t char_guid) const {
    const auto player = m_PlayerMap.find(char_guid);
    return player == m_PlayerMap.end() ? nullptr : player->second;
}

std::shared_ptr<ClientObj> LogicObjBox::NewClientObj(OBJ_TYPE obj_type) {
    switch (obj_type) {
    case OBJ_PLAYER:
        return m_PlayerPool.New();
    case OBJ_MONSTER:
        return m_MonsterPool.New();
    case OBJ_SPECIAL_OBJ:
        return m_SpecialObjPool.New();
    case OBJ_DISPLAY_BOX:
        return m_DisplayBoxPool.New();
    default:
        return nullptr;
    }
}

void LogicObjBox::RegisterClientObj(const std::shared_ptr<ClientObj>& obj) {
    const uint32_t id = base::Deref(obj).GetObjID();
    const auto* present = m_ObjMap.Find(id);
    // Only the same object may pass again; it goes on to have its GUID refreshed.
    if (present && *present != obj) return;
    m_ObjMap.Set(id, obj);
    if (obj->IsDisplayBox()) m_DisplayBoxMap.Set(id, std::static_pointer_cast<ClientDisplayBox>(obj));
    if (!obj->IsPlayer()) return;
    auto* player = static_cast<ClientPlayer*>(obj.get());
    // A player registered under GUID 5 that now has 9 loses the entry for 5 here, before 9 is
    // added.
    if (present) ForgetGUID(*player);
    if (player->GetCharGUID() != INVALID_ID) m_PlayerMap[player->GetCharGUID()] = player;
}

void LogicObjBox::UnRegisterClientObj(const ClientObj& obj) {
    const uint32_t id = obj.GetObjID();
    const auto* present = m_ObjMap.Find(id);
    // The id alone isn't enough: an object turned away by RegisterClientObj must not remove the
    // one that holds its id.
    if (!present || present->get() != &obj) return;
    if (obj.IsPlayer()) ForgetGUID(obj);
    m_DisplayBoxMap.Remove(id);
    // Last, because this may release the final reference and destroy obj.
    m_ObjMap.Remove(id);
}

/// Not by its key: the player may have another GUID by now, and the GUID another player.
void LogicObjBox::ForgetGUID(const ClientObj& player) {
    std::erase_if(m_PlayerMap, [&player](const auto& entry) { return entry.second == &player; });
}

void LogicObjBox::DeleteClientObj(std::shared_ptr<ClientObj> obj) {
    base::Deref(obj).CleanUp();
    // Empties obj, so the switch reads the type before one of its cases calls this.
    const auto give = [&obj]<class T>(Pool<T>& pool) { pool.Delete(std::static_pointer_cast<T>(std::move(obj))); };
    switch (obj->GetObjType()) {
    case OBJ_PLAYER:
        return give(m_PlayerPool);
    case OBJ_MONSTER:
        return give(m_MonsterPool);
    case OBJ_SPECIAL_OBJ:
        return give(m_SpecialObjPool);
    case OBJ_DISPLAY_BOX:
        return give(m_DisplayBoxPool);
    default:
        return;
    }
}

} // namespace ClientLogic
