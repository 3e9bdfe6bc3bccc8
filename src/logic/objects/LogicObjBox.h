#pragma once

#include "base/OrderedMap.h"
#include "logic/net/ClientObjectPool.h"
#include "logic/objects/ClientDisplayBox.h"
#include "logic/objects/ClientMonster.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/objects/ClientSpecialObj.h"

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

    void HeartBeat(uint32_t tick);
    void CleanUp();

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
    template<class T>
    base::Ref<T> Find(uint32_t obj_id, OBJ_TYPE obj_type) const;

    ObjMap<ClientObj> m_ObjMap;
    ObjMap<ClientDisplayBox> m_DisplayBoxMap;
    std::unordered_map<uint64_t, ClientPlayer*> m_PlayerMap;
    std::vector<ObjMap<ClientObj>> m_Dropped;

    Pool<ClientPlayer> m_PlayerPool{30, false, 1};
    Pool<ClientMonster> m_MonsterPool{100, false, 1};
    Pool<ClientSpecialObj> m_SpecialObjPool{200, false, 1};
    Pool<ClientDisplayBox> m_DisplayBoxPool{100, false, 1};
    TickTimer m_HeartBeatTick;
};

} // namespace ClientLogic
