#pragma once

#include "logic/objects/ClientObj.h"

namespace ClientLogic {

/// An item that lies on the ground, until somebody walks by and picks it up.
class ClientDisplayBox : public ClientObj {
public:
    OBJ_TYPE GetObjType() const override { return OBJ_DISPLAY_BOX; }

    /// Without a row for the item the box has no name, quality or model, but can be picked up all the same.
    void LoadData(const PDNewDisplayBox& data);
    uint32_t GetItemID() const { return m_ItemID; }
    int32_t GetItemNum() const { return m_ItemNum; }
    uint8_t GetQuality() const { return m_Quality; }
    int32_t GetModelID() const { return m_ModelID; }

    void CleanUp() override;

private:
    uint32_t m_ItemID = INVALID_ID;
    int32_t m_ItemNum = 0;
    uint8_t m_Quality = INVALID_ID;
    int32_t m_ModelID = -1;
};

} // namespace ClientLogic
