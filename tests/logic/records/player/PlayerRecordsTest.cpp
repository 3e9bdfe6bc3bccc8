/*
 * Covers the player's own records: characters, changed properties, currencies, settings and
 * activity counters. Bytes are compared as hex text, two digits to a byte and low byte first. A
 * detail record sends flag bits and just the flagged values, and CopyChanged merges them into a
 * kept record without touching the rest. The activity box goes through daily and weekly resets,
 * where the order of calls decides what is left to check.
 */
#include "logic/records/player/CharModel.h"
#include "logic/records/player/PlayerDetail.h"
#include "logic/records/player/PlayerOtherBox.h"
#include "logic/records/player/PlayerSetting.h"
#include "support/logic/WireBytes.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

namespace {

// Ties together the announced size, the bytes really written and the state after CleanUp. The
// bytes are taken before CleanUp, so a default that CleanUp doesn't restore fails in the last
// check.
template<class T>
void ExpectFresh(uint32_t size) {
    T record;
    const std::string bytes = Written(record);
    EXPECT_EQ(record.GetPacketSize(), size) << typeid(T).name();
    EXPECT_EQ(bytes.size() / 2, size) << typeid(T).name();
    record.CleanUp();
    EXPECT_EQ(Written(record), bytes) << typeid(T).name() << ": new and clean are the same";
}

CharModel Character(uint64_t guid, uint8_t role) {
    CharModel character;
    character.CharGUID = guid;
    character.Role = role;
    return character;
}

} // namespace

TEST(PlayerRecords, SizesWhenFresh) {
    ExpectFresh<CharModel>(85);
    ExpectFresh<CharModelList>(1);
    ExpectFresh<PlayerDetail>(14);
    ExpectFresh<PlayerShortDetailInfo>(1);
    ExpectFresh<DPlayerCurrencyBox>(116);
    ExpectFresh<DPlayerSetting>(1194);
    ExpectFresh<DPlayerDieInfo>(28);
    ExpectFresh<GambData>(43);
    ExpectFresh<GambDataEx>(44);
    ExpectFresh<AccMoneyData>(27);
    ExpectFresh<AccCostData>(19);
    ExpectFresh<ResetFuncData>(60);
    ExpectFresh<HonorKillData>(9);
    ExpectFresh<FortuneData>(56);
    ExpectFresh<TimeGift>(19);
    ExpectFresh<DPlayerOtherBox>(289);
}

TEST(PlayerRecords, CharacterTravelsFieldByField) {
    CharModel character = Character(1, 2);
    character.Name.SetString("Ann");
    character.SceneKey.MapID = 7;
    character.Branch = 3;
    character.Level = 40;
    character.LastLogoutTime = 5;
    // The name fills 56 bytes, 3 letters and 53 zero bytes. In the scene key behind it the map ID
    // follows 8 bytes of ff. All parts add up to 85.
    EXPECT_EQ(Written(character), "0100000000000000"
                                  "416e6e" +
                                      std::string(106, '0') +
                                      "ffffffffffffffff"
                                      "0700"
                                      "ff"
                                      "ff"
                                      "01"
                                      "02"
                                      "03"
                                      "2800"
                                      "05000000");
}

TEST(PlayerRecords, CharacterListUsesOnlyWhatItCounts) {
    CharModelList list;
    // The list holds 12 characters, so the thirteenth is dropped.
    for (uint64_t guid = 1; guid <= 13; ++guid) list.Add(Character(guid, static_cast<uint8_t>(guid % 3)));
    EXPECT_EQ(list.ValidNum, 12);
    EXPECT_TRUE(list.Remove(1));
    EXPECT_FALSE(list.Remove(1));
    EXPECT_EQ(list.ValidNum, 11);
    // Removing the first character moves the others down, so GUID 2 is now at 0.
    EXPECT_EQ(list.GetCharIndex(2), 0);
    EXPECT_EQ(list.GetCharIndex(99), 255);
    // An index beyond the capacity wraps round: 13 modulo 12 is 1, where GUID 3 lies.
    EXPECT_EQ(list.GetCharByIndex(13).CharGUID, 3u);
    EXPECT_FALSE(list.HasGuid(~0ull));

    CharModelList fewer;
    fewer.Add(Character(20, 1));
    list.CopyFrom(fewer);
    EXPECT_EQ(list.GetCharByRole(1)->CharGUID, 20u);
    EXPECT_EQ(list.GetCharByRole(2), nullptr) << "characters behind the count are gone";

    const std::string all = Written(Character(5, 1));
    std::string bytes = "ff"; // more than any account has
    for (int i = 0; i < 12; ++i) bytes += all;
    // The count of 255 is cut to the capacity, so reading takes one byte and 12 * 85 more. The
    // count of 11 after a removal shows that 12 was stored.
    EXPECT_EQ(ReadFrom(list, bytes), 1 + 12 * 85);
    EXPECT_TRUE(list.Remove(5));
    EXPECT_EQ(list.ValidNum, 11);
}

TEST(PlayerRecords, DetailCarriesOnlyFlaggedValues) {
    PlayerDetail detail;
    detail.UpdateBaseFlag.Set(PropertyType::LEVEL_US, true);
    detail.UpdateBaseFlag.Set(PropertyType::ROLE_B, true);
    detail.BaseProp[PropertyType::LEVEL_US] = 40000;
    detail.BaseProp[PropertyType::ROLE_B] = 0x1FF;
    // Ten bytes of base flags with bits 73 and 74 set, 40000 in two bytes, 0x1FF cut to its low
    // byte, three bytes of player property flags and one last flag byte: 10 + 2 + 1 + 3 + 1 = 17.
    const std::string bytes = "00000000000000000006"
                              "409c"
                              "ff"
                              "000000"
                              "00";
    EXPECT_EQ(Written(detail), bytes);
    EXPECT_EQ(detail.GetPacketSize(), 17u);

    PlayerDetail update;
    EXPECT_EQ(ReadFrom(update, bytes), 17);
    PlayerDetail kept;
    // HP and the guild ID aren't flagged in the update, so both must survive the merge.
    kept.BaseProp[PropertyType::HP] = 500;
    kept.GuildID = 8;
    kept.CopyChanged(update);
    // Read back as a signed 16-bit number, 40000 becomes 40000 - 65536 = -25536.
    EXPECT_EQ(kept.BaseProp[PropertyType::LEVEL_US], -25536) << "two bytes have a sign";
    EXPECT_EQ(kept.BaseProp[PropertyType::ROLE_B], 255) << "one byte has none";
    EXPECT_EQ(kept.BaseProp[PropertyType::HP], 500);
    EXPECT_EQ(kept.GuildID, 8u);

    // Bit 3 of the second flag group brings the value 7. The flag byte 03 brings 116 bytes, the
    // size of a currency box, and the 8-byte guild ID: 10 + 3 + 4 + 1 + 116 + 8 = 142.
    EXPECT_EQ(ReadFrom(update, "00000000000000000000 080000 07000000 03" + std::string(232, '0') + "0900000000000000"),
              142);
    EXPECT_EQ(update.GetPacketSize(), 142u);
    kept.CopyChanged(update);
    EXPECT_EQ(kept.ExtProp[PlayerPropertyType::RUNE_MASTER_LEVEL], 7);
    EXPECT_EQ(kept.GuildID, 9u);

    PlayerShortDetailInfo quick;
    // Bits 1 and 2 announce HP and VIGOR with four bytes each: 1 + 4 + 4 = 9.
    EXPECT_EQ(ReadFrom(quick, "06 64000000 05000000"), 9);
    EXPECT_EQ(quick.GetPacketSize(), 9u);
    quick.ToPlayerDetail(kept);
    EXPECT_EQ(kept.BaseProp[PropertyType::HP], 100);
    EXPECT_EQ(kept.BaseProp[PropertyType::VIGOR], 5);
}

TEST(PlayerRecords, VirtualCurrenciesAreSums) {
    DPlayerCurrencyBox box;
    box.Amount[0] = 5;
    box.Amount[7] = -8;
    box.Amount[2] = box.Amount[6] = 2147483647;
    // Number 31 adds amounts 0 and 7: 5 - 8 = -3. The sum for 30 would overflow a 32-bit integer,
    // so it stops at 2147483647.
    EXPECT_EQ(box.GetAmount(31), -3);
    EXPECT_EQ(box.GetAmount(30), 2147483647);
    // The 116 bytes of a fresh box hold 29 amounts, 0 to 28, so 29 has none of its own.
    EXPECT_EQ(box.GetAmount(29), 0);
    EXPECT_EQ(box.GetAmount(33), 0);
    EXPECT_TRUE(box.ToString().starts_with("货币0=5\r\n货币1=0\r\n"));
}

TEST(PlayerRecords, SettingFindsStarsByMap) {
    DPlayerSetting setting;
    setting.StarLevelList.Add({.MapID = 7, .Level = 1});
    setting.StarLevelList.Add({.MapID = 8, .Level = 2});
    setting.UserGuideList.Add({.Key = 1, .Value = 2});
    setting.MapRewardList[1].SectionList[5].SectionRewardFlag.Set(0, true);
    // Find compares the map ID alone; the level of the entry found is not that of the argument.
    EXPECT_EQ(setting.StarLevelList.Find({.MapID = 8}), 1);
    EXPECT_EQ(setting.GetPacketSize(), 1194u + 6 + 8);
    // From byte 128 on: the count 2, two stars of 3 bytes each, 12 section bytes and the count of
    // the guide list. Section 5 of entry 1 is section byte 1 * 6 + 5 = 11, hence eleven zero bytes
    // before it.
    EXPECT_EQ(Written(setting).substr(256, 40), "02"
                                                "070001"
                                                "080002"
                                                "0000000000000000000000"
                                                "01"
                                                "01");
    DPlayerSetting copy;
    copy.CopyFrom(setting);
    // Clearing the source shows that the copy has nested lists of its own.
    setting.CleanUp();
    EXPECT_TRUE(copy.MapRewardList[1].SectionList[5].SectionRewardFlag[0]);
    EXPECT_FALSE(setting.MapRewardList[1].SectionList[5].SectionRewardFlag[0]);
}

TEST(PlayerRecords, ActivitiesStartAfreshEachDayAndWeek) {
    DPlayerOtherBox box;
    box.Gamb.GambUnitList[2].BuyCount = 3;
    box.Gamb.LuckNum = box.Gamb.GambCount = 4;
    box.GambEx.GambNormalList[1].LuckNum = box.GambEx.GambNormalList[1].GambCount = 5;
    box.HonorKill.KillCount = 12;
    box.Fortune.Score = box.Fortune.DayAccCount = box.Fortune.WeekTotalScore = 6;
    box.AccCost.DailyAccCount = 7;

    box.OnDailyReset();
    EXPECT_EQ(box.Gamb.GambUnitList[2].BuyCount, 0u);
    // The daily reset hands the kills over to LastKillCount and starts again from none, so the
    // second reset below writes 0.
    EXPECT_EQ(box.HonorKill.LastKillCount, 12);
    EXPECT_EQ(box.Fortune.DayAccCount, 0u);
    EXPECT_EQ(box.Fortune.WeekTotalScore, 6u);
    EXPECT_EQ(box.AccCost.DailyAccCount, 7);
    box.OnDailyReset();
    EXPECT_EQ(box.HonorKill.LastKillCount, 0);

    // GambCount outlasts both daily resets; the weekly one clears it but keeps LuckNum.
    EXPECT_EQ(box.Gamb.GambCount, 4u);
    box.OnWeekReset();
    EXPECT_EQ(box.Gamb.GambCount, 0u);
    EXPECT_EQ(box.Gamb.LuckNum, 4u);
    EXPECT_EQ(box.GambEx.GambNormalList[1].GambCount, 0u);
    EXPECT_EQ(box.GambEx.GambNormalList[1].LuckNum, 5u);
    EXPECT_EQ(box.Fortune.Score, 6u);
    EXPECT_EQ(box.Fortune.WeekTotalScore, 0u);

    box.TimeGiftInfo.GiftList.Add({.ID = 3, .BuyCount = 9});
    // A gift adds 19 bytes, the size of a fresh TimeGift.
    EXPECT_EQ(box.GetPacketSize(), 289u + 19);
    EXPECT_EQ(box.TimeGiftInfo.FindGift(3).BuyCount, 9u);
    EXPECT_FALSE(box.TimeGiftInfo.FindGift(4).IsValid());
    box.HonorKill.KillCount = 2;
    box.CleanUp();
    EXPECT_EQ(box.HonorKill.KillCount, 2) << "kills outlast a clean-up";
}
