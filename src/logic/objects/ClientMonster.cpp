/*
 * Fills a monster from a server record and a template row, then answers lookups from that row.
 * LoadData finds the row first, copies the record into the inherited state and the model info, and
 * stores the row last. Client-simulated monsters get their data separately, through
 * SetSingleLogicData, and the AI ids are read from there, not from the template.
 */
#include "logic/objects/ClientMonster.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"

namespace ClientLogic {

float ClientMonster::GetShape() const { return m_Config ? m_Config->GetFloat("Shape", 0) : 0; }
int32_t ClientMonster::GetNpcFuncGroupID() const { return m_Config ? m_Config->GetInt("NPCFuncGroupID", -1) : -1; }

void ClientMonster::LoadData(const PDNewMonster& data) {
    LogicClientConfig& config = Config();
    const auto find = [&](const TablePtr& table) { return table ? table->GetRow(data.BaseInfo.TemplateID) : RowPtr(); };
    RowPtr row = find(config.GetMonsterTB());
    // The monster table is asked first, so an id present in both tables makes a monster, not a
    // robot.
    const bool isRobot = !row;
    if (isRobot) row = find(config.GetRobotTB());
    // Nothing has been written up to here, so a new object keeps its invalid id.
    if (!row) return Debug::LogWarningFormat("模板没有找到,template_id:{0}", data.BaseInfo.TemplateID);

    LoadBaseInfo(data.BaseInfo);
    m_MonsterType = data.MonsterType;
    m_MasterID = data.MasterID;
    m_TopMasterID = data.TopMasterID;
    SetPos(data.Pos, true);
    SetNpcServiceFlag(data.NpcServiceFlag);
    SetOwnerGUID(data.OwnerGUID);
    SetVehicleUseObjID(data.VehicleOwnerID);

    std::string name = data.Name.GetString();
    if (name.empty()) name = row->GetString("Name").value_or("");
    // -1 stands for no title; robots get it without a look at their row.
    const int32_t peerage = isRobot ? -1 : row->GetInt("PeerageID", -1);
    if (peerage != -1) {
        const TablePtr titles = config.GetItemHorseStarUpTB("10");
        if (const RowPtr title = titles ? titles->GetRow(peerage) : RowPtr())
            name.insert(0, title->GetString("HorseHeadName").value_or(""));
    }
    // SetName must come first, because the next line moves the string away.
    SetName(name);
    SetOrgName(std::move(name));
    m_Config = std::move(row);
}

void ClientMonster::SetSingleLogicData(const SingleLogicData& logic_data) {
    KeepSingleLogicData<MonsterInitData>(logic_data);
}
const MonsterInitData* ClientMonster::GetSingleLogicData() const {
    // The static cast relies on SetSingleLogicData, which stores only MonsterInitData.
    return static_cast<const MonsterInitData*>(m_SingleLogicData.get());
}
int32_t ClientMonster::GetAITemplateID() const {
    const MonsterInitData* data = GetSingleLogicData();
    return data ? data->InstanceConfig->GetInt("AITemplateID", -1) : -1;
}
int32_t ClientMonster::GetAIInstanceID() const {
    const MonsterInitData* data = GetSingleLogicData();
    return data ? data->InstanceConfig->GetInt("ID", -1) : -1;
}

void ClientMonster::CleanUp() {
    // Through CleanUpPropertyBox this also drops the init data, so both AI ids fall back to -1.
    ClientLogicObj::CleanUp();
    m_MonsterType = 0;
    m_Config.reset();
    m_ModelInfo.CleanUp();
    m_MasterID = m_TopMasterID = INVALID_ID;
    m_VehicleData.CleanUp();
}

std::string ClientMonster::ToString() const {
    return ClientLogicObj::ToString() + "归属id:" + std::to_string(m_ModelInfo.OwnerGUID) + "\r\n";
}

} // namespace ClientLogic
