/*
 * Fills an item on the ground from its message and its config row, and puts it back to its empty
 * state.
 */
#include "logic/objects/ClientDisplayBox.h"

#include "logic/config/LogicClientConfig.h"

namespace ClientLogic {

void ClientDisplayBox::LoadData(const PDNewDisplayBox& data) {
    SetObjID(data.ObjID);
    SetPos(data.Pos, true);
    m_ItemID = data.ItemID;
    m_ItemNum = data.ItemNum;

    const RowPtr row = Config().GetItemConfig(m_ItemID);
    if (!row) return;
    m_ModelID = row->GetInt("PickModeID", -1);
    m_Quality = row->GetByte("Quality", 255);
    std::string name(row->GetString("Name").value_or(""));
    // A count of 3 turns Potion into Potion(3); a single item keeps the plain name.
    if (m_ItemNum >= 2) name += "(" + std::to_string(m_ItemNum) + ")";
    SetName(name);
    // The move has to come last: before SetName it would leave that call a moved-from string.
    SetOrgName(std::move(name));
}

// Resetting m_ModelID and m_Quality matters because LoadData leaves them untouched when the item
// has no row.
void ClientDisplayBox::CleanUp() {
    ClientObj::CleanUp();
    m_ItemID = INVALID_ID;
    m_ItemNum = 0;
    m_Quality = INVALID_ID;
    m_ModelID = -1;
}

} // namespace ClientLogic
