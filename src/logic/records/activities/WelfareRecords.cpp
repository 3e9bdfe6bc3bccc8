/*
 * Instantiates the welfare records and defines their sign-in, fund and daily reset logic.
 */
#include "logic/records/activities/WelfareRecords.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

int32_t PlayerDBSignData::GetNextSevenThiry() const {
    if (SevenSignList[6]) return -1;
    // Walks back from the end, so gaps are passed over: bits 0 and 3 give 4, none gives 0.
    int32_t next = 6;
    while (next > 0 && !SevenSignList[next - 1]) --next;
    return next;
}

uint8_t FundBox::GetCurFundType() const {
    for (uint8_t type = 4; type-- > 0;)
        if (FundTypeList[type]) return type;
    return INVALID_ID;
}

void PlayerDBWelfare::OnDaliyReset() {
    // Only the online rewards are daily; Level and Fight stay.
    Online.CleanUp();
    OneDayTime = 0;
}

template class Record<PlayerDBSignData>;
template class Record<LevelSign>;
template class Record<PlayerBagStartInfo>;
template class Record<HangUpReward>;
template class Record<FundBox>;
template class Record<PlayerDBWelfare>;

} // namespace ClientLogic
