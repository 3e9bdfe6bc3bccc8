#pragma once

#include "base/Tracked.h"
#include "logic/objects/PropertyUpdater.h"
#include "logic/protocol/player/ObjectMessages.h"

#include <memory>
#include <string>
#include <vector>

namespace ClientLogic {

/// Types below OBJ_LOGIC_OBJ_END are logic objects: they have a base information.
enum OBJ_TYPE {
    OBJ_TYPE_BEGIN = 0,
    OBJ_INVALID = 0,
    OBJ_LOGIC_OBJ_BEGIN = 0,
    OBJ_PLAYER = 1,
    OBJ_MONSTER = 2,
    OBJ_SPECIAL_OBJ = 3,
    OBJ_ROBOT_PLAYER = 4,
    OBJ_LOGIC_OBJ_END = 5,
    OBJ_DISPLAY_BOX = 5,
    OBJ_TYPE_END = 6
};

/// The move that an object is making.
struct MovingInfo {
    uint32_t StartTick = 0;
    POS SrcPos, DestPos;

    bool IsValid() const { return DestPos.IsValid(); }
    void CleanUp() { *this = {}; }
};

/// An object of the present scene, as the server shows it. LogicObjBox owns it; others keep its id, or a Ref, which is
/// null once the object has gone.
class ClientObj : public base::Tracked, public std::enable_shared_from_this<ClientObj> {
public:
    ClientObj() { m_SceneKey.CleanUp(); }
    virtual ~ClientObj() = default;
    virtual OBJ_TYPE GetObjType() const { return OBJ_INVALID; }
    bool IsPlayer() const { return GetObjType() == OBJ_PLAYER; }
    bool IsMonster() const { return GetObjType() == OBJ_MONSTER; }
    bool IsSpecialObj() const { return GetObjType() == OBJ_SPECIAL_OBJ; }
    bool IsDisplayBox() const { return GetObjType() == OBJ_DISPLAY_BOX; }
    bool IsClientLogicObj() const { return GetObjType() < OBJ_LOGIC_OBJ_END; }
    virtual bool IsMainPlayer() const { return false; }

    uint32_t GetObjID() const { return m_ObjID; }
    void SetObjID(uint32_t obj_id) { m_ObjID = obj_id; }
    bool IsValid() const { return m_ObjID != INVALID_ID; }
    uint32_t GetSceneID() const { return m_SceneID; }
    void SetSceneID(uint32_t scn_id) { m_SceneID = scn_id; }
    const std::string& GetName() const { return m_Name; }
    void SetName(std::string name) { m_Name = std::move(name); }
    /// The name as the server sent it; the shown one may have words replaced.
    const std::string& GetOrgName() const { return m_OrgName; }
    void SetOrgName(std::string name) { m_OrgName = std::move(name); }

    const SCENE_POS& GetScenePos() const { return m_ScenePos; }
    void SetScenePos(const SCENE_POS& pos) { m_ScenePos.CopyFrom(pos); }
    const SCENE_KEY& GetSceneKey() const { return m_SceneKey; }
    void SetSceneKey(const SCENE_KEY& scn_key) { m_SceneKey.CopyFrom(scn_key); }
    const POS& GetPos() const { return m_ScenePos.GetPos(); }
    /// Without force the object stays where it is.
    void SetPos(const POS& pos, bool force);
    float GetDir() const { return m_ScenePos.GetDir(); }
    virtual void SetDir(float dir) { m_ScenePos.SetDir(dir); }

    const MovingInfo& GetMovingInfo() const { return m_MoveInfo; }
    bool IsMoving() const { return m_MoveInfo.IsValid(); }
    void OnMoveTo(const POS& dest_pos, const POS& scr_pos);
    void OnMoveEnd(const POS& stop_pos, bool force);
    /// How far it has come on its move, whose speed may have changed meanwhile.
    float GetMovedDistance() const;
    virtual uint16_t GetMoveSpeed() const { return m_Speed; }
    virtual void SetMoveSpeed(uint16_t speed);

    // Monsters may have several bars of hit points: the present one, and full ones stored behind it.
    int32_t GetCurHP() const { return m_CurHP; }
    void SetCurHP(int32_t hp) { m_CurHP = hp; }
    int32_t GetMaxHP() const { return m_MaxHP; }
    void SetMaxHP(int32_t hp) { m_MaxHP = hp; }
    int32_t GetStoreHP() const { return m_StoreHP; }
    void SetStoreHP(int32_t num) { m_StoreHP = num; }
    int32_t GetMaxStoreHP() const { return m_MaxStoreHP; }
    void SetMaxStoreHP(int32_t num) { m_MaxStoreHP = num; }
    int64_t GetRealHP() const { return m_CurHP + int64_t{m_MaxHP} * std::max(m_StoreHP, 0); }
    int64_t GetRealMaxHP() const { return m_MaxHP + int64_t{m_MaxHP} * std::max(m_MaxStoreHP, 0); }
    /// 0 for an object without hit points.
    float GetHPPct() const;
    bool IsDie() const { return GetRealHP() <= 0; }

    virtual uint16_t GetLevel() const { return m_Level; }
    virtual void SetLevel(uint16_t level) { m_Level = level; }
    virtual uint16_t GetWorldID() const { return INVALID_ID; }
    virtual int32_t GetTemplateID() const { return -1; }
    virtual float GetShape() const { return 0; }
    /// Null for objects that are no logic objects.
    virtual const PDLogicObjBaseInfo* GetBaseInfo() const { return nullptr; }
    virtual uint32_t GetMasterID() const { return INVALID_ID; }
    virtual uint32_t GetTopMasterID() const { return INVALID_ID; }
    virtual int32_t GetCampRelation() const { return -1; }
    virtual int32_t GetCampID() const { return -1; }
    virtual int32_t GetAlterCampID() const { return -1; }

    /// Takes over the id, the hit points, the direction and the speed.
    void LoadBaseInfo(const PDLogicObjBaseInfo& input);
    /// No kind of object has anything to prepare; scripts call it all the same.
    virtual void Init() {}
    /// Back to the state of a new object, but for the numbers of stored bars, which count for nothing without a size.
    virtual void CleanUp();
    virtual void HeartBeat(uint32_t /*tick*/) {}
    /// Several lines for the log.
    virtual std::string ToString() const;

private:
    uint32_t m_ObjID = INVALID_ID;
    uint32_t m_SceneID = INVALID_ID;
    SCENE_POS m_ScenePos;
    SCENE_KEY m_SceneKey;
    std::string m_Name;
    std::string m_OrgName;
    int32_t m_CurHP = 0;
    int32_t m_MaxHP = 0;
    int32_t m_StoreHP = 0;
    int32_t m_MaxStoreHP = 0;
    uint16_t m_Level = 0;
    uint16_t m_Speed = 0;
    MovingInfo m_MoveInfo;
    float movedBefore_ = 0; // how far its move had led when the speed last changed
    uint32_t speedTick_ = 0;
};

/// What a client-simulated object was made from; each kind of object has its own. Scripts may share it.
struct SingleLogicData : std::enable_shared_from_this<SingleLogicData> {
    virtual ~SingleLogicData() = default;
    virtual void CleanUp() {}
    /// InvalidCast for the data of another kind.
    virtual void CopyFrom(const SingleLogicData& /*src*/) {}
};

/// Gives the data of one kind its operations.
template<class T>
struct SingleLogicDataOf : SingleLogicData {
    void CleanUp() override { static_cast<T&>(*this) = T(); }
    void CopyFrom(const SingleLogicData& src) override {
        const T* same = dynamic_cast<const T*>(&src);
        if (!same) throw base::InvalidCast("the init data of another kind of object");
        if (same != this) static_cast<T&>(*this) = *same;
    }
};

/// A player, monster or special object.
class ClientLogicObj : public ClientObj {
public:
    ClientLogicObj& operator=(ClientLogicObj&&) = delete; // a copy would share what scripts may hold

    uint64_t GetCharGUID() const { return m_CharGUID; }
    void SetCharGUID(uint64_t char_guid) { m_CharGUID = char_guid; }
    uint32_t GetMainTargetID() const { return m_MainTargetID; }
    void SetMainTargetID(uint32_t obj_id) { m_MainTargetID = obj_id; }
    int32_t GetCampRelation() const override { return m_CampRelation; }
    void SetCampRelation(int32_t camp_relation) { m_CampRelation = camp_relation; }
    int32_t GetCampID() const override { return m_CampID; }
    void SetCampID(int32_t camp_id) { m_CampID = camp_id; }
    int32_t GetAlterCampID() const override { return m_AlterCampID; }
    void SetAlterCampID(int32_t camp_id) { m_AlterCampID = camp_id; }
    int32_t GetRealCampID() const { return m_AlterCampID != -1 ? m_AlterCampID : m_CampID; }

    // The object follows its vehicle, else whoever controls it.
    uint32_t GetControlObjID() const { return m_ControlObjID; }
    void SetControlObjID(uint32_t obj_id) { m_ControlObjID = obj_id; }
    uint32_t GetVehicleObjID() const { return m_VehilceObjID; }
    void SetVehicleObjID(uint32_t obj_id) { m_VehilceObjID = obj_id; }
    void HeartBeat(uint32_t tick) override;

    const PDLogicObjBaseInfo* GetBaseInfo() const override { return &m_BaseInfo; }
    /// Takes over a whole record; it may be the object's own, after an update was merged into it.
    void LoadBaseInfo(const PDLogicObjBaseInfo& input);
    /// Merges an update into the record, and takes over the result.
    void UpdateBaseInfo(const PDLogicObjBaseInfo& update);
    /// Changes the record only.
    void SetBaseInfoBak(const PDLogicObjBaseInfo& input) { m_BaseInfo.CopyFrom(input); }
    void SetBaseInfoBakSpeed(uint16_t speed) { m_BaseInfo.Speed = speed; }
    void SetBaseInfoBakDir(float dir) { m_BaseInfo.Dir = dir; }
    const CustomBitArray<>& GetBehaviorFlag() const { return m_BaseInfo.BehaviorFlag; }
    uint8_t GetBranch() const { return m_BaseInfo.Branch; }
    void SetBranch(uint8_t branch) { m_BaseInfo.Branch = branch; }
    int32_t GetModelID() const { return m_BaseInfo.ModelID; }
    void SetModelID(int32_t model_id) { m_BaseInfo.ModelID = model_id; }
    int32_t GetTemplateID() const override { return m_BaseInfo.TemplateID; }
    uint16_t GetLevel() const override { return m_BaseInfo.Level; }
    void SetLevel(uint16_t level) override;
    uint16_t GetMoveSpeed() const override { return m_BaseInfo.Speed; }
    void SetMoveSpeed(uint16_t speed) override;
    void SetDir(float dir) override;

    // Effects by their instance id; adding one again replaces its values.
    const std::vector<ClientEffectParam>& GetEffectList() const;
    EFFECT_ID_LIST& GetEffectIDList() { return m_EffectIDList; }
    void AddEffectInfo(const ClientEffectParam& eff);
    bool RemoveEffectInfo(uint64_t eff_ins_id);
    void ClearEffectInfo() { m_EffectList.clear(); }
    bool IsHasEffectInfo(uint64_t eff_ins_id) const;
    /// The first with that configuration id, or null.
    const ClientEffectParam* GetEffect(uint16_t effect_id) const { return ShareEffect(effect_id).get(); }
    /// The same for scripts, which may keep it beyond its end.
    std::shared_ptr<ClientEffectParam> ShareEffect(uint16_t effect_id) const;

    // Computed properties, for objects that have them.
    void NewPropertyBox();
    void CleanUpPropertyBox();
    virtual void InitPropertyUpdateBox();
    /// -1 stands for all that is due.
    void FlushProperty(int32_t pid);
    // Three properties grow by a percentage, in ten-thousandths, and are due again when that has changed.
    int64_t MaxHPPct_MaxHP(const PropertyLogicBox& data_box, int64_t cur) const;
    int64_t PhyAtkPct_PhyAtk(const PropertyLogicBox& data_box, int64_t cur) const;
    int64_t PhyDefPct_PhyDef(const PropertyLogicBox& data_box, int64_t cur) const;
    void OnUpdate_MaxHpPct(int32_t pid, int64_t calc_val, int64_t cur_val);
    void OnUpdate_PhyAtkPct(int32_t pid, int64_t calc_val, int64_t cur_val);
    void OnUpdate_PhyDefPct(int32_t pid, int64_t calc_val, int64_t cur_val);

    bool IsSingleLogicObj() const { return m_SingleLogicData != nullptr; }
    virtual void SetSingleLogicData(const SingleLogicData& /*logic_data*/) {}
    virtual int32_t GetAITemplateID() const { return -1; }
    virtual int32_t GetAIInstanceID() const { return -1; }

    void CleanUp() override;
    std::string ToString() const override;

protected:
    struct PropertyBoxes {
        PropertyLogicBox data;
        PropertyUpdaterBox updaters;
    };
    /// Copies into the object's own data, which the first call makes.
    template<class T>
    void KeepSingleLogicData(const SingleLogicData& logic_data) {
        if (m_SingleLogicData) return m_SingleLogicData->CopyFrom(logic_data);
        auto own = std::make_shared<T>();
        own->CopyFrom(logic_data);
        m_SingleLogicData = std::move(own);
    }

    /// Shared with a running flush, whose listeners may clean the object.
    std::shared_ptr<PropertyBoxes> m_PropertyBox;
    std::shared_ptr<SingleLogicData> m_SingleLogicData;

private:
    void SetPropertyDue(int32_t pid);

    uint64_t m_CharGUID = INVALID_ID;
    PDLogicObjBaseInfo m_BaseInfo;
    uint32_t m_MainTargetID = INVALID_ID;
    std::vector<std::shared_ptr<ClientEffectParam>> m_EffectList;
    mutable std::vector<ClientEffectParam> m_ListedEffects; // as they were when last asked for
    EFFECT_ID_LIST m_EffectIDList;
    int32_t m_CampRelation = 0;
    int32_t m_CampID = -1;
    int32_t m_AlterCampID = -1;
    uint32_t m_ControlObjID = INVALID_ID;
    uint32_t m_VehilceObjID = INVALID_ID;
};

} // namespace ClientLogic
