/*
 * Looks up the player's horses by id and turns the horse records into text. For an unknown id the
 * read-only search gives an invalid record and the changing one null, which removal relies on. The
 * text of the box is put together from that of its horses and types, and a type's from that of its
 * slots.
 */
#include "logic/records/items/HorseRecords.h"

#include "base/Format.h"
#include "logic/records/RecordKey.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

const HorseInfo& DHorseBox::FindHorseInfo(int32_t horse_id) const {
    return HorseList.FindItem(KeyOf(&HorseInfo::HorseID, horse_id));
}

HorseInfo* DHorseBox::GetOwned(int32_t horse_id) {
    const int32_t index = HorseList.Find(KeyOf(&HorseInfo::HorseID, horse_id));
    return index >= 0 ? &HorseList[index] : nullptr;
}

void DHorseBox::RemoveHorseInfo(int32_t horse_id) {
    // Cleans the entry in place, so the other horses keep their indexes; an unknown id does
    // nothing.
    if (HorseInfo* horse = GetOwned(horse_id)) horse->CleanUp();
}

std::string HorseInfo::ToString() const {
    return base::Format("HorseID:{0} Timeout:{1} Star:{2} Exp:{3} TotalTime:{4}", HorseID, Timeout, Star, Exp,
                        TotalTime);
}

std::string HorseSlotInfo::ToString() const {
    return base::Format("TotalTimes:{0} DailyTimes:{1}", TotalTimes, DailyTimes);
}

std::string HorseIntensify::ToString() const {
    std::string text = base::Format("HorseID:{0} Star:{1} Bless:{2} UseHorseID:{3} TransferHorse:{4} Exp:{5}", HorseID,
                                    Star, Bless, UseHorseID, TransferHorse, Exp);
    // The slots follow on the same line, as the box gives each type one line.
    for (const HorseSlotInfo& slot : SlotList) text += " " + slot.ToString();
    return text;
}

std::string DHorseBox::ToString() const {
    std::string text = base::Format("HorseEffectInsID:{0} SkillID:{1}\r\n", HorseEffectInsID, SkillID);
    for (const HorseInfo& horse : HorseList) text += horse.ToString() + "\r\n";
    for (const HorseIntensify& type : IntensifyList) text += type.ToString() + "\r\n";
    return text;
}

template class Record<HorseInfo>;
template class Record<HorseSlotInfo>;
template class Record<HorseIntensify>;
template class Record<DHorseBox>;

} // namespace ClientLogic
