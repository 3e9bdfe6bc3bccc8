#pragma once

#include "logic/records/items/RuneMineRecords.h"
#include "logic/session/ClientLogicBase.h"

namespace ClientLogic {

/// The main player's rune mine. What was dug there is an item box like the others.
class RuneMineLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 15; }
    void RegisterPacketEventList() override;
    bool Init() override;
    void OnLeaveScene(int flag) override;
    void CleanUp();

    uint8_t GetProfitType() const { return ProfitType; }
    const CustomArray<RuneMinerInfo>& GetMinerList() const { return MinerList; }
    /// Operations are 1 to 4; the first asks for the mine.
    void RuneMineOpt_OnRequest(uint8_t opt_type, int32_t opt_arg);

private:
    void OnEnterSceneFirst();
    void GetRuneMineBox_OnResult(const PDGetRuneMineBoxResult& input);

    uint8_t ProfitType = INVALID_ID;
    CustomArray<RuneMinerInfo, 5> MinerList;
    DItemBox m_MineBox{100}; // cleaned by the item module, which knows it from the first answer on
};

} // namespace ClientLogic
