/*
 * Collects the mall's offers, which may come spread over several messages, and tells the interface
 * once the list is complete.
 */
#include "logic/modules/items/MallLogic.h"

#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/items/ShopMessages.h"

namespace ClientLogic::Logic {

void MallLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&MallLogic::MallOpen_OnResult);
    RegisterPacketEvent(&MallLogic::OnMallItemList);
}

void MallLogic::OnLeaveScene(int flag) {
    if (flag == 1) CleanUp();
}

void MallLogic::CleanUp() {
    m_ItemList.clear();
    m_Version = 0;
}

void MallLogic::MallOpen_OnResult(const PDMallOpenResult& input) {
    GetGraphicInterface().OnMallOpenResult(input.IsUpdate);
}

void MallLogic::OnMallItemList(const PDMallItemList& input) {
    m_Version = input.Version;
    // Opt 0 starts a new list, 1 adds to it and 2 announces it. Messages of 0 with 50 offers, 1
    // with 20 and then 2 show 70.
    if (input.Opt == 2) return GetGraphicInterface().OnMallItemListUpdate();
    if (input.Opt > 2) return;
    if (input.Opt == 0) m_ItemList.clear();
    m_ItemList.insert(m_ItemList.end(), input.ItemList.begin(), input.ItemList.end());
}

} // namespace ClientLogic::Logic
