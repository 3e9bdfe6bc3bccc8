#pragma once

#include "logic/config/ConfigTable.h"
#include "logic/objects/ClientObj.h"

namespace ClientLogic {

/// What a client-simulated special object was made from.
struct SpecialObjInitData : SingleLogicDataOf<SpecialObjInitData> {
    PDNewSpecialObj Data;
    RowPtr TemplateConfig;
    std::string Name;
    int32_t InstanceID = INVALID_ID;
    uint32_t MasterID = INVALID_ID;
    uint32_t TopMasterID = INVALID_ID;
    uint8_t SourceType = INVALID_ID;
    int64_t SourceKey = INVALID_ID;
    uint32_t SourceID = INVALID_ID;
    POS Pos;
    float Dir = 0;
    uint16_t CampID = INVALID_ID;
    int32_t CreateGroupID = INVALID_ID;
    CustomBitArray<4> DependType;
    uint32_t LifeTime = INVALID_ID;
};

/// A facility, a force field, or something to collect or to touch.
class ClientSpecialObj : public ClientLogicObj {
public:
    OBJ_TYPE GetObjType() const override { return OBJ_SPECIAL_OBJ; }
    float GetShape() const override;

    /// Loads nothing, and leaves the object invalid, when no table knows its template.
    void LoadData(const PDNewSpecialObj& data);
    uint8_t GetStatus() const { return m_Status; }
    void SetStatus(uint8_t status) { m_Status = status; }
    /// The kind of special object, from its row. Others than these are plain ones.
    enum Type : uint8_t { Facility = 0, ForceField = 2 };
    uint8_t GetType() const { return m_Type; }
    void SetType(uint8_t type) { m_Type = type; }
    uint32_t GetLifeTime() const { return m_LifeTime; }
    void SetLifeTime(uint32_t life_time) { m_LifeTime = life_time; }
    const RowPtr& GetConfig() const { return m_Config; }
    void SetConfig(RowPtr row) { m_Config = std::move(row); }
    uint64_t GetInteractiveObj() const { return m_InteractiveObj; }
    void SetInteractiveObj(uint64_t interactive_obj) { m_InteractiveObj = interactive_obj; }
    uint32_t GetMasterID() const override { return m_MasterID; }
    void SetMasterID(uint32_t obj_id) { m_MasterID = obj_id; }
    uint32_t GetTopMasterID() const override { return m_TopMasterID; }
    void SetTopMasterID(uint32_t obj_id) { m_TopMasterID = obj_id; }

    void SetSingleLogicData(const SingleLogicData& logic_data) override;
    const SpecialObjInitData* GetSingleLogicData() const;
    int32_t GetAITemplateID() const override { return m_Config->GetInt("AITemplateID", -1); }

    void CleanUp() override;

private:
    uint8_t m_Status = INVALID_ID;
    uint8_t m_Type = INVALID_ID;
    uint32_t m_MasterID = INVALID_ID;
    uint32_t m_TopMasterID = INVALID_ID;
    RowPtr m_Config;
    uint64_t m_InteractiveObj = INVALID_ID;
    uint32_t m_LifeTime = 0;
};

} // namespace ClientLogic
