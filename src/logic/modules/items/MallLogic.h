#pragma once

#include "logic/records/items/ShopRecords.h"
#include "logic/session/ClientLogicBase.h"

#include <vector>

namespace ClientLogic::Logic {

/// The offers of the mall, as the server lists them. Buying one is a service of the NPCs.
class MallLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 18; }
    void RegisterPacketEventList() override;
    void OnLeaveScene(int flag) override;
    void CleanUp();

    /// In the order in which they came; some may be invalid.
    const std::vector<MallItemData>& GetItemList() const { return m_ItemList; }

private:
    void MallOpen_OnResult(const PDMallOpenResult& input);
    void OnMallItemList(const PDMallItemList& input);

    std::vector<MallItemData> m_ItemList;
    int32_t m_Version = 0;
};

} // namespace ClientLogic::Logic
