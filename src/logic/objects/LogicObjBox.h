#pragma once

#include "base/OrderedMap.h"
#include "logic/objects/ClientDisplayBox.h"
#include "logic/objects/ClientMonster.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/objects/ClientSpecialObj.h"
#include "logic/support/ClientObjectPool.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace ClientLogic {

/// The objects of the present scene. They come from a pool for each kind, are filled and registered, and go back when
/// the server removes them. A change of scene drops all of them.
///
/// Sending a message may end the connection, and so drop everything here, in the middle of a handler. What is dropped
/// lives until the next beat, so a pointer that a handler has looked up stays valid to its end.
class LogicObjBox {
public:
    template<class T>
    using ObjMap = base::OrderedMap<uint32_t, std::shared_ptr<T>>;

    // How many objects of each kind wait for another use, at most.
    static constexpr int PLAYER_POOL_NUM = 30;
    static constexpr int MONSTER_POOL_NUM = 100;
    static constexpr int SPECIAL_POOL_NUM = 200;
    static constexpr int DISPLAY_BOX_POOL_NUM = 100;

    /// There is nothing to prepare; scripts call it all the same.
    void Init() {}
    void HeartBeat(uint32_t tick);
    /// Drops all objects, registered or idle, without cleaning them.
    void CleanUp();
    void OnDisconnect() { CleanUp(); }
    void OnEnterScene(int /*flag*/) { CleanUp(); }
    /// With another flag than 0 the player leaves the world, and the main player is cleaned as well.
    void OnLeaveScene(int flag);

    // By id. Who sends messages while walking a map walks a copy of the ids, and looks each up again.
    const ObjMap<ClientObj>& GetObjMap() const { return m_ObjMap; }
    const ObjMap<ClientDisplayBox>& GetDisplayBoxMap() const { return m_DisplayBoxMap; }

    // Null for an id that is unknown or belongs to another kind.
    base::Ref<ClientObj> GetClientObj(uint32_t obj_id) const;
    base::Ref<ClientLogicObj> GetClientLogicObj(uint32_t obj_id) const;
    base::Ref<ClientPlayer> GetClientPlayer(uint32_t obj_id) const;
    base::Ref<ClientMonster> GetClientMonster(uint32_t obj_id) const;
    base::Ref<ClientSpecialObj> GetClientSpecialObj(uint32_t obj_id) const;
    base::Ref<ClientPlayer> GetClientPlayerByGUID(uint64_t char_guid) const;

    /// A clean object of that kind, neither filled nor registered; null for kinds that the server never shows.
    std::shared_ptr<ClientObj> NewClientObj(OBJ_TYPE obj_type);
    /// An id that is taken keeps its object. A player that is there already is filed under its present GUID.
    void RegisterClientObj(const std::shared_ptr<ClientObj>& obj);
    void UnRegisterClientObj(const ClientObj& obj);
    /// Cleans an object that is no longer registered, and hands it back to its pool.
    void DeleteClientObj(std::shared_ptr<ClientObj> obj);

private:
    template<class T>
    using Pool = ClientObjectPool<T, std::shared_ptr<T>>;
    ClientObj* Find(uint32_t obj_id) const;
    template<class T>
    base::Ref<T> Find(uint32_t obj_id, OBJ_TYPE obj_type) const;
    void ForgetGUID(const ClientObj& player);

    ObjMap<ClientObj> m_ObjMap;
    ObjMap<ClientDisplayBox> m_DisplayBoxMap;
    std::unordered_map<uint64_t, ClientPlayer*> m_PlayerMap;
    std::vector<ObjMap<ClientObj>> m_Dropped;

    Pool<ClientPlayer> m_PlayerPool{PLAYER_POOL_NUM, false, 1};
    Pool<ClientMonster> m_MonsterPool{MONSTER_POOL_NUM, false, 1};
    Pool<ClientSpecialObj> m_SpecialObjPool{SPECIAL_POOL_NUM, false, 1};
    Pool<ClientDisplayBox> m_DisplayBoxPool{DISPLAY_BOX_POOL_NUM, false, 1};
    TickTimer m_HeartBeatTick;
};

} // namespace ClientLogic
