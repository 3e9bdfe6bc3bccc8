/*
 * Gives scripts the world objects, the event box, the object box with its two maps, and the
 * LogicClient from which they reach the running session. Classes are opened from base to derived,
 * because OpenClass links a class to a base that has to be registered already. Records inside an
 * object are handed out in place, through Inside or EntryOf, so a script works on the object's own
 * data. The maps are views that ask the box again at each use and write through its registration
 * functions.
 */
#include "api/logic/LogicScripts.h"
#include "api/logic/Whole.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/session/LogicClient.h"

// The world objects and their box. Scripts share an object: one that they keep stays readable when the box has dropped
// it, and is never used again for another.

namespace ClientLogic {

namespace {

using LuaInterfaces::Whole;
using script::Over;

/// A record of the object itself, where C++ callers are only given it to read.
template<class Object, auto Get>
auto Inside(const Object& object) {
    // Get is a template argument, so each use is a plain function of one object that can be bound
    // like any other. The getter has to return a reference into the object, as Part hands out that
    // record and not a copy: a script that keeps the result of GetScenePos sees later changes of
    // the position.
    return script::Part((object.*Get)());
}

/// The list's own entry; an empty one outside its slots.
template<class T>
base::ObjectRef EntryOf(const Whole<T>& whole, const EquipModelList& list, int32_t equip_slot) {
    // Slots run from 0 to PLAYER_ALL_EQUIP_SLOT_NUM - 1, and the check has to come before Model is
    // indexed. Slot -1 or PLAYER_ALL_EQUIP_SLOT_NUM gives a new EquipModel at each call, so what a
    // script writes to it reaches no list.
    if (equip_slot < 0 || equip_slot >= PLAYER_ALL_EQUIP_SLOT_NUM)
        return base::ObjectRef(std::make_shared<EquipModel>());
    // From a constant list, an entry that nobody has written to is the clean one of all lists.
    return whole.Part(const_cast<EquipModelList&>(list).Model[equip_slot]);
}

// ClientObj comes first because ClientLogicObj names it as its base, and both are needed by the
// functions that open players, monsters and special objects.
void RegisterBases(script::State& state) {
    // The scene position, scene key and moving info go through Inside, so a field that a script
    // sets on the returned record is set in the object without a call of SetScenePos or
    // SetSceneKey. The camp and the masters have getters alone at this level; their setters are
    // bound on the derived classes that have them.
    OpenClass<ClientObj>(state, "ClientObj")
        .New()
        .Function("GetObjType", &ClientObj::GetObjType)
        .Function("IsPlayer", &ClientObj::IsPlayer)
        .Function("IsMonster", &ClientObj::IsMonster)
        .Function("IsSpecialObj", &ClientObj::IsSpecialObj)
        .Function("IsDisplayBox", &ClientObj::IsDisplayBox)
        .Function("IsClientLogicObj", &ClientObj::IsClientLogicObj)
        .Function("IsMainPlayer", &ClientObj::IsMainPlayer)
        .Function("GetObjID", &ClientObj::GetObjID)
        .Function("SetObjID", &ClientObj::SetObjID)
        .Function("IsValid", &ClientObj::IsValid)
        .Function("GetSceneID", &ClientObj::GetSceneID)
        .Function("SetSceneID", &ClientObj::SetSceneID)
        .Function("GetName", &ClientObj::GetName)
        .Function("SetName", &ClientObj::SetName)
        .Function("GetOrgName", &ClientObj::GetOrgName)
        .Function("SetOrgName", &ClientObj::SetOrgName)
        .Function("GetScenePos", &Inside<ClientObj, &ClientObj::GetScenePos>)
        .Function("GetSceneKey", &Inside<ClientObj, &ClientObj::GetSceneKey>)
        .Function("GetMovingInfo", &Inside<ClientObj, &ClientObj::GetMovingInfo>)
        .Function("SetScenePos", &ClientObj::SetScenePos)
        .Function("SetSceneKey", &ClientObj::SetSceneKey)
        .Function("GetPos", &ClientObj::GetPos)
        .Function("SetPos", &ClientObj::SetPos)
        .Function("GetDir", &ClientObj::GetDir)
        .Function("SetDir", &ClientObj::SetDir)
        .Function("IsMoving", &ClientObj::IsMoving)
        .Function("OnMoveTo", &ClientObj::OnMoveTo)
        .Function("OnMoveEnd", &ClientObj::OnMoveEnd)
        .Function("GetMoveSpeed", &ClientObj::GetMoveSpeed)
        .Function("SetMoveSpeed", &ClientObj::SetMoveSpeed)
        .Function("GetCurHP", &ClientObj::GetCurHP)
        .Function("SetCurHP", &ClientObj::SetCurHP)
        .Function("GetMaxHP", &ClientObj::GetMaxHP)
        .Function("SetMaxHP", &ClientObj::SetMaxHP)
        .Function("GetStoreHP", &ClientObj::GetStoreHP)
        .Function("SetStoreHP", &ClientObj::SetStoreHP)
        .Function("GetMaxStoreHP", &ClientObj::GetMaxStoreHP)
        .Function("SetMaxStoreHP", &ClientObj::SetMaxStoreHP)
        .Function("GetRealHP", &ClientObj::GetRealHP)
        .Function("GetRealMaxHP", &ClientObj::GetRealMaxHP)
        .Function("GetHPPct", &ClientObj::GetHPPct)
        .Function("IsDie", &ClientObj::IsDie)
        .Function("GetLevel", &ClientObj::GetLevel)
        .Function("SetLevel", &ClientObj::SetLevel)
        .Function("GetWorldID", &ClientObj::GetWorldID)
        .Function("GetTemplateID", &ClientObj::GetTemplateID)
        .Function("GetShape", &ClientObj::GetShape)
        .Function("GetBaseInfo", &ClientObj::GetBaseInfo)
        .Function("GetMasterID", &ClientObj::GetMasterID)
        .Function("GetTopMasterID", &ClientObj::GetTopMasterID)
        .Function("GetCampRelation", &ClientObj::GetCampRelation)
        .Function("GetCampID", &ClientObj::GetCampID)
        .Function("GetAlterCampID", &ClientObj::GetAlterCampID)
        .Function("CleanUp", &ClientObj::CleanUp)
        .Function("Init", &ClientObj::Init)
        .Function("LoadBaseInfo", &ClientObj::LoadBaseInfo)
        .Function("HeartBeat", &ClientObj::HeartBeat);

    // Scripts call GetEffect, but the function behind it is ShareEffect, so a search for its
    // callers has to cover both names. LoadBaseInfo is bound again with the member named through
    // ClientLogicObj. The camp setters that ClientObj leaves out are added here.
    OpenClass<ClientLogicObj, ClientObj>(state, "ClientLogicObj")
        .New()
        .Function("GetCharGUID", &ClientLogicObj::GetCharGUID)
        .Function("SetCharGUID", &ClientLogicObj::SetCharGUID)
        .Function("GetMainTargetID", &ClientLogicObj::GetMainTargetID)
        .Function("SetMainTargetID", &ClientLogicObj::SetMainTargetID)
        .Function("SetCampRelation", &ClientLogicObj::SetCampRelation)
        .Function("SetCampID", &ClientLogicObj::SetCampID)
        .Function("SetAlterCampID", &ClientLogicObj::SetAlterCampID)
        .Function("GetRealCampID", &ClientLogicObj::GetRealCampID)
        .Function("GetControlObjID", &ClientLogicObj::GetControlObjID)
        .Function("SetControlObjID", &ClientLogicObj::SetControlObjID)
        .Function("GetVehicleObjID", &ClientLogicObj::GetVehicleObjID)
        .Function("SetVehicleObjID", &ClientLogicObj::SetVehicleObjID)
        .Function("LoadBaseInfo", &ClientLogicObj::LoadBaseInfo)
        .Function("SetBaseInfoBak", &ClientLogicObj::SetBaseInfoBak)
        .Function("SetBaseInfoBakSpeed", &ClientLogicObj::SetBaseInfoBakSpeed)
        .Function("SetBaseInfoBakDir", &ClientLogicObj::SetBaseInfoBakDir)
        .Function("GetBehaviorFlag", &Inside<ClientLogicObj, &ClientLogicObj::GetBehaviorFlag>)
        .Function("GetBranch", &ClientLogicObj::GetBranch)
        .Function("SetBranch", &ClientLogicObj::SetBranch)
        .Function("GetModelID", &ClientLogicObj::GetModelID)
        .Function("SetModelID", &ClientLogicObj::SetModelID)
        .Function("GetEffectList", &ClientLogicObj::GetEffectList)
        .Function("GetEffectIDList", &ClientLogicObj::GetEffectIDList)
        .Function("AddEffectInfo", &ClientLogicObj::AddEffectInfo)
        .Function("RemoveEffectInfo", &ClientLogicObj::RemoveEffectInfo)
        .Function("IsHasEffectInfo", &ClientLogicObj::IsHasEffectInfo)
        .Function("GetEffect", &ClientLogicObj::ShareEffect)
        .Function("NewPropertyBox", &ClientLogicObj::NewPropertyBox)
        .Function("CleanUpPropertyBox", &ClientLogicObj::CleanUpPropertyBox)
        .Function("InitPropertyUpdateBox", &ClientLogicObj::InitPropertyUpdateBox)
        .Function("FlushProperty", &ClientLogicObj::FlushProperty)
        .Function("MaxHPPct_MaxHP", &ClientLogicObj::MaxHPPct_MaxHP)
        .Function("PhyAtkPct_PhyAtk", &ClientLogicObj::PhyAtkPct_PhyAtk)
        .Function("PhyDefPct_PhyDef", &ClientLogicObj::PhyDefPct_PhyDef)
        .Function("OnUpdate_MaxHpPct", &ClientLogicObj::OnUpdate_MaxHpPct)
        .Function("OnUpdate_PhyAtkPct", &ClientLogicObj::OnUpdate_PhyAtkPct)
        .Function("OnUpdate_PhyDefPct", &ClientLogicObj::OnUpdate_PhyDefPct)
        .Function("IsSingleLogicObj", &ClientLogicObj::IsSingleLogicObj)
        .Function("SetSingleLogicData", &ClientLogicObj::SetSingleLogicData)
        .Function("GetAITemplateID", &ClientLogicObj::GetAITemplateID)
        .Function("GetAIInstanceID", &ClientLogicObj::GetAIInstanceID);
}

// EventBox is opened without a constructor; scripts get one from ClientMainPlayer's GetEventBox.
// Their handlers take three arguments, one fewer than those of C++, as the Args pointer is not
// passed to scripts.
void RegisterEvents(script::State& state) {
    using Handler = std::function<void(const base::ObjectRef& obj, int32_t arg1, uint64_t arg2)>;
    OpenClass<EventBox>(state, "EventBox")
        .Function("AddEventHandler",
                  [](EventBox& box, uint32_t event_id, const Handler& handler) {
                      // An empty std::function can be stored without complaint and throws when it
                      // is called. Refusing it here puts the error at the script line that adds
                      // the handler, not at some later DoEvent.
                      if (!handler) base::ThrowNullReference("the handler");
                      // The handler is captured by value because the parameter is a reference that
                      // ends with this call, while the box calls the lambda later. The result of
                      // AddEventHandler goes back to the script.
                      return box.AddEventHandler(event_id,
                                                 [handler](const base::ObjectRef& obj, int32_t arg1, uint64_t arg2,
                                                           Args*) { handler(obj, arg1, arg2); });
                  })
        .Function("RemoveEventHandlerByIndex", &EventBox::RemoveEventHandlerByIndex)
        .Function("DoEvent", [](EventBox& box, uint32_t event_id, const std::optional<base::ObjectRef>& obj,
                                std::optional<int32_t> arg1, std::optional<uint64_t> arg2) {
            // Arguments that the script leaves out are filled in: DoEvent(id) sends an empty
            // object reference, NoArg1 and NoArg2. A number that is given, 0 included, goes
            // through as it is.
            box.DoEvent(event_id, obj.value_or(base::ObjectRef()), arg1.value_or(EventBox::NoArg1),
                        arg2.value_or(EventBox::NoArg2));
        });
}

// ClientPlayer is opened before ClientMainPlayer, which takes it as its base.
void RegisterPlayers(script::State& state) {
    // GetEquipModel and GetVisualItemModel have two forms each, one that starts from the player
    // and one that is given an EquipModelList. For GetVisualItemModel, Over picks the C++ overload
    // by its signature, so a change of that signature has to be repeated here.
    OpenClass<ClientPlayer, ClientLogicObj>(state, "ClientPlayer")
        .New()
        .Function("GetModelInfo", &Inside<ClientPlayer, &ClientPlayer::GetModelInfo>)
        .Function("LoadData", &ClientPlayer::LoadData)
        .Function("SetModelInfo", &ClientPlayer::SetModelInfo)
        .Function("GetAccountAuth", &ClientPlayer::GetAccountAuth)
        .Function("GetRole", &ClientPlayer::GetRole)
        .Function("GetSex", &ClientPlayer::GetSex)
        .Function("SetWorldID", &ClientPlayer::SetWorldID)
        .Function("GetLocalWorldID", &ClientPlayer::GetLocalWorldID)
        .Function("SetLocalWorldID", &ClientPlayer::SetLocalWorldID)
        .Function("IsCrossServer", &ClientPlayer::IsCrossServer)
        .Function("GetInitModelID", &ClientPlayer::GetInitModelID)
        .Function(
            "GetEquipModel",
            [](const Whole<ClientPlayer>& player, int32_t equip_slot) {
                // The player goes along as the whole that the entry is part of, since the list
                // lies inside the player's model info. The form below has nothing but the list and
                // passes it in both roles.
                return EntryOf(player, player->GetModelInfo().ModelList, equip_slot);
            },
            [](const Whole<EquipModelList>& list, int32_t equip_slot) { return EntryOf(list, *list, equip_slot); })
        .Function("GetVisualItemModel", Over<int32_t(int32_t, int32_t) const>(&ClientPlayer::GetVisualItemModel),
                  Over<int32_t(const EquipModelList&, int32_t, int32_t)>(&ClientPlayer::GetVisualItemModel));

    // A main player that a script makes with New is an object of its own; the one of the session
    // comes from LogicClient's GetMainPlayer. OnEnterScene accepts a fourth argument and drops it,
    // so calls with and without the flag do the same.
    OpenClass<ClientMainPlayer, ClientPlayer>(state, "ClientMainPlayer")
        .New()
        .Function("GetIsConnected", &ClientMainPlayer::GetIsConnected)
        .Function("SetIsConnected", &ClientMainPlayer::SetIsConnected)
        .Function("GetAccountIsLogin", &ClientMainPlayer::GetAccountIsLogin)
        .Function("SetAccountIsLogin", &ClientMainPlayer::SetAccountIsLogin)
        .Function("GetIsEnterScene", &ClientMainPlayer::GetIsEnterScene)
        .Function("SetIsEnterScene", &ClientMainPlayer::SetIsEnterScene)
        .Function("GetIsEnterSceneComplete", &ClientMainPlayer::GetIsEnterSceneComplete)
        .Function("SetIsEnterSceneComplete", &ClientMainPlayer::SetIsEnterSceneComplete)
        .Function("GetLastSceneID", &ClientMainPlayer::GetLastSceneID)
        .Function("GetMapID", &ClientMainPlayer::GetMapID)
        .Function("GetCharList", &ClientMainPlayer::GetCharList)
        .Function("SetCharList", &ClientMainPlayer::SetCharList)
        .Function("GetCharModel", &ClientMainPlayer::GetCharModel)
        .Function("UpdateLevel", &ClientMainPlayer::UpdateLevel)
        .Function("GetPlayerDetail", &ClientMainPlayer::GetPlayerDetail)
        .Function("GetSetting", &ClientMainPlayer::GetSetting)
        .Function("GetEventBox", &ClientMainPlayer::GetEventBox)
        .Function("InitPropertyBox", &ClientMainPlayer::InitPropertyBox)
        .Function("OnEnterScene",
                  [](ClientMainPlayer& player, uint32_t scn_id, const SCENE_POS& pos, const SCENE_KEY& scn_key,
                     std::optional<int32_t> /*flag*/) { player.OnEnterScene(scn_id, pos, scn_key); })
        .Function("OnEnterSceneComplete", &ClientMainPlayer::OnEnterSceneComplete)
        .Function("OnLeaveScene", &ClientMainPlayer::OnLeaveScene)
        .Function("OnDisconnect", &ClientMainPlayer::OnDisconnect);
}

void RegisterOthers(script::State& state) {
    // GetModelInfo, GetNpcServiceFlag and GetVehicleData hand out the monster's own records.
    // GetSingleLogicData goes through a lambda that takes a constant monster and returns by value,
    // so a reference from the getter would reach the script as a copy.
    OpenClass<ClientMonster, ClientLogicObj>(state, "ClientMonster")
        .New()
        .Function("GetModelInfo", &Inside<ClientMonster, &ClientMonster::GetModelInfo>)
        .Function("GetNpcServiceFlag", &Inside<ClientMonster, &ClientMonster::GetNpcServiceFlag>)
        .Function("GetVehicleData", &Inside<ClientMonster, &ClientMonster::GetVehicleData>)
        .Function("LoadData", &ClientMonster::LoadData)
        .Function("InitPropertyBox", &ClientMonster::InitPropertyBox)
        .Function("GetMonsterType", &ClientMonster::GetMonsterType)
        .Function("SetMonsterType", &ClientMonster::SetMonsterType)
        .Function("GetConfig", &ClientMonster::GetConfig)
        .Function("SetConfig", &ClientMonster::SetConfig)
        .Function("GetNpcFuncGroupID", &ClientMonster::GetNpcFuncGroupID)
        .Function("SetModelInfo", &ClientMonster::SetModelInfo)
        .Function("SetNpcServiceFlag", &ClientMonster::SetNpcServiceFlag)
        .Function("SetOwnerGUID", &ClientMonster::SetOwnerGUID)
        .Function("SetMasterID", &ClientMonster::SetMasterID)
        .Function("SetTopMasterID", &ClientMonster::SetTopMasterID)
        .Function("SetVehicleUseObjID", &ClientMonster::SetVehicleUseObjID)
        .Function("GetSingleLogicData", [](const ClientMonster& obj) { return obj.GetSingleLogicData(); });

    // SetMasterID and SetTopMasterID are bound here and on ClientMonster separately, while their
    // getters come from ClientObj. GetSingleLogicData returns by value, as it does for monsters.
    OpenClass<ClientSpecialObj, ClientLogicObj>(state, "ClientSpecialObj")
        .New()
        .Function("LoadData", &ClientSpecialObj::LoadData)
        .Function("GetStatus", &ClientSpecialObj::GetStatus)
        .Function("SetStatus", &ClientSpecialObj::SetStatus)
        .Function("GetType", &ClientSpecialObj::GetType)
        .Function("SetType", &ClientSpecialObj::SetType)
        .Function("GetLifeTime", &ClientSpecialObj::GetLifeTime)
        .Function("SetLifeTime", &ClientSpecialObj::SetLifeTime)
        .Function("GetConfig", &ClientSpecialObj::GetConfig)
        .Function("SetConfig", &ClientSpecialObj::SetConfig)
        .Function("GetInteractiveObj", &ClientSpecialObj::GetInteractiveObj)
        .Function("SetInteractiveObj", &ClientSpecialObj::SetInteractiveObj)
        .Function("SetMasterID", &ClientSpecialObj::SetMasterID)
        .Function("SetTopMasterID", &ClientSpecialObj::SetTopMasterID)
        .Function("GetSingleLogicData", [](const ClientSpecialObj& obj) { return obj.GetSingleLogicData(); });

    // The base is ClientObj and not ClientLogicObj, so a display box has no effects, property box
    // or camp setters in scripts. It is also kept in a map of its own, which LiveMap picks by this
    // type.
    OpenClass<ClientDisplayBox, ClientObj>(state, "ClientDisplayBox")
        .New()
        .Function("LoadData", &ClientDisplayBox::LoadData)
        .Function("GetItemID", &ClientDisplayBox::GetItemID)
        .Function("GetItemNum", &ClientDisplayBox::GetItemNum)
        .Function("GetQuality", &ClientDisplayBox::GetQuality)
        .Function("GetModelID", &ClientDisplayBox::GetModelID);
}

/// One of the box's maps as it is at each use. Writing registers and unregisters, so that the maps stay in step.
template<class T>
class LiveMap {
public:
    // Box() is called for its check alone: the reference is tried as a LogicObjBox when the view
    // is made, not first at some later use.
    explicit LiveMap(base::ObjectRef box) : box_(std::move(box)) { Box(); }

    int32_t Count() const { return static_cast<int32_t>(Map().size()); }
    // An id counts as present when Get finds an object, so an entry holding a null pointer would
    // be reported as absent although Count includes it.
    bool ContainsKey(uint64_t id) const { return Get(id) != nullptr; }
    std::shared_ptr<T> Get(uint64_t id) const {
        // Scripts may pass a 64-bit id, but the keys have 32 bits. Without the range check the
        // cast would wrap, and 4294967301 would find the object with id 5; with it, such an id
        // finds nothing.
        const auto* obj = std::in_range<uint32_t>(id) ? Map().Find(static_cast<uint32_t>(id)) : nullptr;
        // Find points into the map, so the shared pointer is copied before it is returned. The
        // caller then holds a share of the object, which lasts when the box drops its entry.
        return obj ? *obj : nullptr;
    }
    // An assignment to the map in a script ends up here: an object is filed, replacing the one
    // under that id, and nil removes what is there.
    void Set(uint64_t id, const std::shared_ptr<T>& obj) {
        // This comes before any change, so a refused call leaves the map as it was: assigning an
        // object with id 7 to slot 5 throws, and the object under 5 stays.
        if (obj && obj->GetObjID() != id) throw base::ArgumentError("an object is filed under its own id");
        // The old object leaves before the new one is registered under the same id. The copy in
        // present keeps it alive while the box removes its entry; assigning the object that is
        // already there unregisters it and registers it again.
        if (const auto present = Get(id)) Box().UnRegisterClientObj(*present);
        // With nil the work ends after the removal, and for an id that was not present nothing
        // happens at all.
        if (obj) Box().RegisterClientObj(obj);
    }
    // Lists of the moment: whatever happens to the map, walking them is safe.
    std::vector<uint32_t> Keys() const {
        std::vector<uint32_t> ids;
        for (const auto& entry : Map()) ids.push_back(entry.first);
        return ids;
    }
    // The walk is the same as in Keys, so while the map is unchanged between the two calls, the
    // object at a position belongs to the id at that position. The list shares the objects and
    // keeps them alive.
    std::vector<std::shared_ptr<T>> Values() const {
        std::vector<std::shared_ptr<T>> objects;
        for (const auto& entry : Map()) objects.push_back(entry.second);
        return objects;
    }

private:
    // The box is looked up from the reference at each call. It is returned as not constant even
    // from a constant view, because Set needs it for registering.
    LogicObjBox& Box() const { return base::Deref(box_.As<LogicObjBox>(), "the object box"); }
    // The map is chosen at compile time: display boxes have their own, and any other T takes the
    // branch of GetObjMap. A third map in the box would need a branch here. The reference is for
    // use within one call and is not stored.
    const LogicObjBox::ObjMap<T>& Map() const {
        if constexpr (std::is_same_v<T, ClientDisplayBox>)
            return Box().GetDisplayBoxMap();
        else
            return Box().GetObjMap();
    }

    // The view has no other state. One that a script keeps therefore shows what the box holds at
    // the time of use, also after objects were added or removed.
    base::ObjectRef box_;
};

template<class T>
void RegisterMap(script::State& state, const std::string& name) {
    using Map = LiveMap<T>;
    // Count, Keys and Values are read like fields, without parentheses, while ContainsKey is
    // called. Keys and Values build a new list at each read, so a loop should read them once and
    // keep the result.
    OpenClass<Map>(state, name)
        .Indexer(&Map::Get, &Map::Set)
        .Variable("Count", &Map::Count)
        .Variable("Keys", &Map::Keys)
        .Variable("Values", &Map::Values)
        .Function("ContainsKey", &Map::ContainsKey);
}

// LogicClient is opened here too, without a constructor, because there is one for the process. Its
// GetSingleton ignores the index: GetSingleton(-1) and GetSingleton() give the same object.
void RegisterBox(script::State& state) {
    // The map classes are opened ahead of the box, whose GetObjMap and GetDisplayBoxMap return
    // them.
    RegisterMap<ClientObj>(state, "ObjMap");
    RegisterMap<ClientDisplayBox>(state, "DisplayBoxMap");
    // GetObjMap and GetDisplayBoxMap take the box as an ObjectRef, where other functions take a
    // LogicObjBox, because the view that they return has to keep that reference after the call.
    OpenClass<LogicObjBox>(state, "LogicObjBox")
        .New()
        .Function("GetObjMap", [](const base::ObjectRef& box) { return LiveMap<ClientObj>(box); })
        .Function("GetDisplayBoxMap", [](const base::ObjectRef& box) { return LiveMap<ClientDisplayBox>(box); })
        .Function("NewClientObj",
                  [](LogicObjBox& box, int32_t obj_type) {
                      // The range is half open: OBJ_TYPE_BEGIN passes and OBJ_TYPE_END gives nil.
                      // The number is tested before the cast, so one outside the range is not
                      // turned into an OBJ_TYPE. What a number inside it yields is up to the box.
                      return obj_type < OBJ_TYPE_BEGIN || obj_type >= OBJ_TYPE_END
                                 ? nullptr
                                 : box.NewClientObj(static_cast<OBJ_TYPE>(obj_type));
                  })
        .Function("HeartBeat", &LogicObjBox::HeartBeat)
        .Function("CleanUp", &LogicObjBox::CleanUp)
        .Function("Init", &LogicObjBox::Init)
        .Function("OnDisconnect", &LogicObjBox::OnDisconnect)
        .Function("OnEnterScene", &LogicObjBox::OnEnterScene)
        .Function("OnLeaveScene", &LogicObjBox::OnLeaveScene)
        .Constant("PLAYER_POOL_NUM", LogicObjBox::PLAYER_POOL_NUM)
        .Constant("MONSTER_POOL_NUM", LogicObjBox::MONSTER_POOL_NUM)
        .Constant("SPECIAL_POOL_NUM", LogicObjBox::SPECIAL_POOL_NUM)
        .Constant("DISPLAY_BOX_POOL_NUM", LogicObjBox::DISPLAY_BOX_POOL_NUM)
        .Function("GetClientObj", &LogicObjBox::GetClientObj)
        .Function("GetClientLogicObj", &LogicObjBox::GetClientLogicObj)
        .Function("GetClientPlayer", &LogicObjBox::GetClientPlayer)
        .Function("GetClientMonster", &LogicObjBox::GetClientMonster)
        .Function("GetClientSpecialObj", &LogicObjBox::GetClientSpecialObj)
        .Function("GetClientPlayerByGUID", &LogicObjBox::GetClientPlayerByGUID)
        .Function("RegisterClientObj", &LogicObjBox::RegisterClientObj)
        .Function("UnRegisterClientObj", &LogicObjBox::UnRegisterClientObj)
        .Function("DeleteClientObj", &LogicObjBox::DeleteClientObj);
    // OBJ_TYPE is a table of constants and not a class. NewClientObj takes its values as plain
    // integers, so a kind added to the C++ enumeration has to be added here for scripts to name
    // it.
    state.GetModule("ClientLogic.OBJ_TYPE")
        .Constant("OBJ_TYPE_BEGIN", OBJ_TYPE_BEGIN)
        .Constant("OBJ_INVALID", OBJ_INVALID)
        .Constant("OBJ_LOGIC_OBJ_BEGIN", OBJ_LOGIC_OBJ_BEGIN)
        .Constant("OBJ_PLAYER", OBJ_PLAYER)
        .Constant("OBJ_MONSTER", OBJ_MONSTER)
        .Constant("OBJ_SPECIAL_OBJ", OBJ_SPECIAL_OBJ)
        .Constant("OBJ_ROBOT_PLAYER", OBJ_ROBOT_PLAYER)
        .Constant("OBJ_LOGIC_OBJ_END", OBJ_LOGIC_OBJ_END)
        .Constant("OBJ_DISPLAY_BOX", OBJ_DISPLAY_BOX)
        .Constant("OBJ_TYPE_END", OBJ_TYPE_END);

    // The way to both: ClientLogic.LogicClient.GetSingleton(-1):GetObjBox().
    OpenClass<LogicClient>(state, "LogicClient")
        .Function("GetSingleton",
                  [](std::optional<int32_t> /*idx*/) { return ProcessWide(LogicClient::GetSingleton()); })
        .Function("GetObjBox", &LogicClient::GetObjBox)
        .Function("GetMainPlayer", &LogicClient::GetMainPlayer);
}

} // namespace

// RegisterBases has to stay first, since the players, monsters, special objects and display boxes
// name its classes as their bases. RegisterBox comes last, when the classes of the objects that it
// hands out are open.
void RegisterObjectScripts(script::State& state) {
    RegisterBases(state);
    RegisterEvents(state);
    RegisterPlayers(state);
    RegisterOthers(state);
    RegisterBox(state);
}

} // namespace ClientLogic
