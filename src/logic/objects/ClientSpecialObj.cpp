/*
 * Fills a special object from the message that announces it, and empties it again. LoadData passes
 * the general values to the base class through an info record, keeps the rest in its own members
 * and holds on to the table row, from which GetShape later takes the size.
 */
#include "logic/objects/ClientSpecialObj.h"

#include "logic/config/LogicClientConfig.h"

namespace ClientLogic {

float ClientSpecialObj::GetShape() const { return m_Config ? m_Config->GetFloat("Size", 0) : 0; }

void ClientSpecialObj::LoadData(const PDNewSpecialObj& data) {
    RowPtr row = Config().GetSpecialObjConf(data.TemplatelID);
    if (!row) return;

    PDLogicObjBaseInfo& info = PDLogicObjBaseInfo::GetIns();
    // The record may still hold the values of the object loaded before.
    info.CleanUp();
    info.Dir = data.Dir;
    info.CurHP = info.MaxHP = 100;
    info.Level = 1;
    info.TemplateID = data.TemplatelID;
    info.ObjID = data.ObjID;
    info.DestPos.CopyFrom(data.DestPos);
    info.Speed = static_cast<uint16_t>(data.MoveSpeed);
    info.ModelID = data.ModelID;
    LoadBaseInfo(info);

    m_LifeTime = data.LifeTime;
    SetPos(data.Pos, true);
    m_Status = data.Status;
    m_MasterID = data.MasterID;
    m_TopMasterID = data.TopMasterID;
    SetName(data.Name.GetString());
    SetOrgName(GetName());
    m_Type = row->GetByte("Type", 255);
    m_InteractiveObj = data.InteractiveObj;
    // Moved last, since the type above is still read through row.
    m_Config = std::move(row);
}

void ClientSpecialObj::SetSingleLogicData(const SingleLogicData& logic_data) {
    KeepSingleLogicData<SpecialObjInitData>(logic_data);
}
const SpecialObjInitData* ClientSpecialObj::GetSingleLogicData() const {
    return static_cast<const SpecialObjInitData*>(m_SingleLogicData.get());
}

void ClientSpecialObj::CleanUp() {
    ClientLogicObj::CleanUp();
    m_Status = m_Type = INVALID_ID;
    m_MasterID = m_TopMasterID = INVALID_ID;
    m_Config.reset();
    m_InteractiveObj = INVALID_ID;
    m_LifeTime = 0;
}

} // namespace ClientLogic
