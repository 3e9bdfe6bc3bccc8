#pragma once

#include "logic/config/ConfigTable.h"
#include "logic/objects/ClientObj.h"
#include "logic/records/player/PlayerSetting.h"

namespace ClientLogic {

/// What a client-simulated monster was made from.
struct MonsterInitData : SingleLogicDataOf<MonsterInitData> {
    PDNewMonster Data;
    RowPtr InstanceConfig;
    RowPtr TemplateConfig;
    std::string ScriptFile;
    CustomBitArray<4> DependType;
    uint32_t LifeTime = INVALID_ID;
    uint32_t MasterID = INVALID_ID;
    uint32_t TopMasterID = INVALID_ID;
    uint32_t SummorID = INVALID_ID;
};

/// A monster, an NPC, a creature that somebody summoned, or a robot player.
class ClientMonster : public ClientLogicObj {
public:
    OBJ_TYPE GetObjType() const override { return OBJ_MONSTER; }
    float GetShape() const override;

    /// Loads nothing, and leaves the object invalid, when no table knows its template.
    void LoadData(const PDNewMonster& data);
    /// A MonsterKind.
    uint8_t GetMonsterType() const { return m_MonsterType; }
    void SetMonsterType(uint8_t type) { m_MonsterType = type; }
    /// The row of the template, in the table "Monster" or "Robot".
    const RowPtr& GetConfig() const { return m_Config; }
    void SetConfig(RowPtr row) { m_Config = std::move(row); }
    int32_t GetNpcFuncGroupID() const;

    const PDMonsterModelInfo& GetModelInfo() const { return m_ModelInfo; }
    void SetModelInfo(const PDMonsterModelInfo& info) { m_ModelInfo.CopyFrom(info); }
    /// A bit for each NPC_SERVICE_TYPE.
    const CustomBitArray<>& GetNpcServiceFlag() const { return m_ModelInfo.NpcServiceFlag; }
    void SetNpcServiceFlag(const CustomBitArray<>& src) { m_ModelInfo.NpcServiceFlag.CopyFrom(src); }
    void SetOwnerGUID(uint64_t owner_guid) { m_ModelInfo.OwnerGUID = owner_guid; }

    uint32_t GetMasterID() const override { return m_MasterID; }
    void SetMasterID(uint32_t obj_id) { m_MasterID = obj_id; }
    uint32_t GetTopMasterID() const override { return m_TopMasterID; }
    void SetTopMasterID(uint32_t obj_id) { m_TopMasterID = obj_id; }
    const VehicleData& GetVehicleData() const { return m_VehicleData; }
    void SetVehicleUseObjID(uint32_t obj_id) { m_VehicleData.UseObjID = obj_id; }

    // Monsters compute no properties: no table results.
    void InitPropertyBox() {
        if (m_Config) InitPropertyUpdateBox();
    }
    void InitPropertyUpdateBox() override {}

    void SetSingleLogicData(const SingleLogicData& logic_data) override;
    const MonsterInitData* GetSingleLogicData() const;
    int32_t GetAITemplateID() const override;
    int32_t GetAIInstanceID() const override;

    void CleanUp() override;
    std::string ToString() const override;

private:
    uint8_t m_MonsterType = 0;
    RowPtr m_Config;
    PDMonsterModelInfo m_ModelInfo;
    uint32_t m_MasterID = INVALID_ID;
    uint32_t m_TopMasterID = INVALID_ID;
    VehicleData m_VehicleData;
};

} // namespace ClientLogic
