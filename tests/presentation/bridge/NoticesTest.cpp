/*
 * Checks which numbered events reach the scripts, and with which arguments, when the bridge is
 * called directly or a server message arrives. The fixture builds a small world, enters it and
 * empties the event log, so that a test starts from silence. TELLS makes a call and compares the
 * events it has raised; Tell returns them for a message; Read looks inside an argument that has no
 * plain text. Reading the log empties it, so events left unread turn up in the next comparison.
 * Later steps of a test often build on the state that earlier ones have left.
 */
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/protocol/activities/AchieveMessages.h"
#include "logic/protocol/activities/CarnivalMessages.h"
#include "logic/protocol/activities/CarnivalNewsMessages.h"
#include "logic/protocol/activities/WelfareMessages.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/protocol/items/ItemMessages.h"
#include "logic/protocol/items/ShopMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/protocol/social/FriendMessages.h"
#include "logic/protocol/social/RecruitMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "logic/records/activities/FestivalRecords.h"
#include "logic/records/activities/GoalRecords.h"
#include "logic/records/activities/WishRecords.h"
#include "logic/records/social/GuildRecords.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "support/game/TestScene.h"
#include "support/game/TestWorld.h"

using namespace ClientLogic;

namespace {

/// The numbers of the events stand here as the scripts have them.
class NoticesTest : public testing::Test, protected TestWorld {
protected:
    NoticesTest() {
        // Later tests lean on these rows: 41 is the thing that can be gathered, and 42 is the one
        // that needs its caster in sight and lends a killer the name Trap.
        Add("SpecialObj", R"(
            INT STRING INT     BYTE SET
            ID  Name   ModelID Type ClientOption
            41  Herb   8       0    ShowUI=1;Radius=200
            42  Trap   8       2    -)");
        // Skill 1001 is tied to cooldown 5 here, and the row below gives it the 8000 that the 118
        // and 121 events end with.
        Add("SkillTemplate", "INT INT INT\nID Pos CDID1\n1 1 5");
        Add("Skill", "INT INT INT\nID TemplateID CD1Tick\n1001 1 8000");
        Enter();
        Events();
    }
    void Heard(const char* notice, const char* events) { EXPECT_EQ(Events(), events) << notice; }
    /// The number of the last event, and a script's expression over its `arguments`.
    std::string Read(const std::string& expression) {
        // The number is cut off before the first bracket, so it belongs to the arguments only if a
        // single event was raised since the log was last read. The caller must not read the log
        // himself beforehand.
        const std::string events = Events();
        return events.substr(0, events.find('(')) + ": " +
               scripts.RunText("return tostring(" + expression + ")").at(0).ToText();
    }
    /// Each field of the record has to answer.
    template<class Record>
    void Copied(const char* notice, int event) {
        // Builds one Lua condition; for fields A and B it reads: true and arguments[1].A ~= nil
        // and arguments[1].B ~= nil. A single field that scripts cannot read turns the answer to
        // false.
        std::string fields = "true";
        for (const base::FieldInfo& field : base::Deref(base::ClassOf<Record>()).Fields())
            fields += " and arguments[1]." + field.name + " ~= nil";
        // A record without listed fields would leave the bare word true and pass with nothing
        // checked.
        EXPECT_NE(fields, "true") << notice;
        EXPECT_EQ(Read(fields), std::to_string(event) + ": true") << notice;
    }
};

// The comma runs the call before the comparison, and the text of the call becomes the failure
// message. The log has to be empty beforehand.
#define TELLS(notice, events) (bridge->notice, Heard(#notice, events))

} // namespace

// Arguments mostly differ in value, so the expected text shows which of them are handed on and in
// what order. Empty brackets mean that the scripts get the bare signal.
TEST_F(NoticesTest, HandTheirValuesOn) {
    TELLS(OnShowMainPlayerCharName(), "371()");
    TELLS(CampSettlement(PDCampSettlement()), "106()");
    TELLS(OnDragonUpdate(), "202()");
    TELLS(OnOwnerGambItemMsg(PDGambItemMsg()), "334()");
    TELLS(OnUseItemSuccess(1, 2), "74(1,2)");
    TELLS(OnFashionUpdate(1), "47(1)");
    TELLS(OnGetShopBox(), "40()");
    TELLS(OnFashionUpStar(1, 2), "82(1,2)");
    TELLS(OnGetLotteryBox(), "190()");
    TELLS(OnUpdateShopItem(1, 2), "251(1,2)");
    TELLS(OnUpdateRandShop(PDRandShop()), "283()");
    TELLS(OnHorseTransfer(1), "241()");
    TELLS(onHorseUnTransfer(1), "242()");
    TELLS(OnHorseUse(1), "243()");
    TELLS(OnHorseUnuse(1), "244()");
    TELLS(OnHorseUpdate(1), "245(1)");
    TELLS(OnHorseStarUp(1), "246()");
    TELLS(OnHorseQualityUp(1), "247()");
    TELLS(OnHorseBlessUp(1, 2, 3), "248(1,2,3)");
    TELLS(OnHorseAddTime(1), "385(1)");
    TELLS(OnGetHorseBox(), "250()");
    TELLS(OnGetWishBox(), "367()");
    TELLS(OnWishSlotUnlock(1), "369(1)");
    TELLS(OnWishWear(1, 2), "370(1,2)");
    TELLS(OnSuitActiveLevelUpdate(1), "384(1)");
    TELLS(OnGetDailyGoalBox(), "388()");
    TELLS(OnDailyGoalUpdate(CommonGoal(), CommonGoal()), "387()");
    TELLS(OnDailyGoalReward(), "386()");
    TELLS(OnGetRebornBox(), "389()");
    TELLS(OnGetSkills(), "46()");
    TELLS(OnEffectTip(1), "317(1)");
    TELLS(OnSkillTip(1), "318(1)");
    TELLS(OnDispelEffect(1), "319(1)");
    TELLS(OnImmuneEffect(1, 2), "320(1,2)");
    // Ids above 5000000000 do not fit into 32 bits; cut down, 5000000002 would arrive as
    // 705032706.
    TELLS(OnEnterTeam(1, 5000000002), "100(1,5000000002)");
    TELLS(OnDismissTeam(1), "101(1)");
    TELLS(OnLeaveTeam(1, 5000000002), "102(1,5000000002)");
    TELLS(OnNewLeader(1, 5000000002), "104(1,5000000002)");
    TELLS(TeamJoinUpdate(), "96()");
    TELLS(TeamInviteDelete(), "97()");
    TELLS(OwnerRecruitUpdate(), "90()");
    TELLS(OwnerRecruitOpenSuccess(1), "88(1)");
    TELLS(OwnerRecruitEditSuccess(1), "89(1)");
    TELLS(RecruitAutoMatchingUpdate(PDAutoMatcher()), "91()");
    TELLS(OnAutoAcceptUpdate(PDAutoAcceptResult()), "92()");
    TELLS(OnTeamFollow(1), "189(1)");
    TELLS(OnTeamAgreeFollow(1, 5000000002, true), "338(1,5000000002,true)");
    TELLS(OnUpdateRepestTimes(1), "272(1)");
    TELLS(OnFriendInfoList(), "259()");
    TELLS(OnFriendCharLogin(5000000001), "260(5000000001)");
    TELLS(OnFriendCharLogout(5000000001), "261(5000000001)");
    TELLS(OnFriendAddFriend(5000000001), "262(5000000001)");
    TELLS(OnFriendDelFriend(5000000001, "t2"), "263(5000000001,t2)");
    TELLS(OnFriendAddBlack(5000000001), "264(5000000001)");
    TELLS(OnFriendDelBlack(5000000001, "t2"), "265(5000000001,t2)");
    TELLS(OnFriendAddKill(5000000001), "268(5000000001)");
    TELLS(OnFriendDelKill(5000000001, "t2"), "269(5000000001,t2)");
    TELLS(OnFriendByAddFriend(5000000001, 2, 3, 4, 5, 5000000006, "t7", 8), "266(5000000001,2,3,4,5,5000000006,t7,8)");
    TELLS(OnRankUpdate(1), "58(1)");
    TELLS(OnRankRewardUpdate(1), "61(1)");
    TELLS(OnRankPraiseInfo(), "59()");
    TELLS(OnRankPraiseUpdate(), "60()");
    TELLS(OnRankPraiseWin(5000000001, 2, "t3"), "63(5000000001,2,t3)");
    // Just the first of the two reaches the scripts; with OnGambRewardFlagUpdate and OnSkillChange
    // it is the second.
    TELLS(OnDailyFightUpdate(1, 2), "324(1)");
    TELLS(OnDailyFightRewarded(1), "325(1)");
    TELLS(OnGetOtherBox(), "323()");
    TELLS(OnGetSettingData(), "285()");
    TELLS(OnClientDataFlag(1, true), "166(1,true)");
    TELLS(OnGetAchieveResult(), "194()");
    TELLS(OnMallItemListUpdate(), "39()");
    TELLS(OnCarnivalStatusList(), "198()");
    TELLS(OnCarnivalLivenessUpdate(), "43()");
    TELLS(OnGetFestivalBox(PDGetFestivalBoxResult()), "339()");
    // Raises 43 like OnCarnivalLivenessUpdate, so scripts cannot tell the two apart. The same
    // holds for OnGetSigns and OnSignUpdate with 184, and for OnGetVipBox and OnVipBoxUpdate with
    // 274.
    TELLS(OnCarnivalLivenessRewardFlagUpdate(), "43()");
    TELLS(OnUpdateCarnivalStatus(1, true), "42(1,true)");
    TELLS(OnCarnivalNotifyMsg(1), "234(1)");
    TELLS(OnCarnivalNotifyMsgList(), "233()");
    TELLS(OnCarnivalNotify1v1RecordMsgList(), "348()");
    TELLS(OnKillHonorRecordMsgList(), "352()");
    TELLS(OnDieHonorRecordMsgList(), "353()");
    TELLS(OnCarnivalNotify1v1AllRecordMsgList(), "350()");
    TELLS(OnKillHonorRecordMsg(PDKillHonorRecordMsg()), "354()");
    TELLS(OnDieHonorRecordMsg(PDDieHonorRecordMsg()), "355()");
    TELLS(OnGambItemMsg(PDGambItemMsg()), "333()");
    TELLS(OnUpdateFestivalAccMoneyCount2(1), "405(1)");
    TELLS(OnRewardFestivalAccMoney2(1, true), "406(1,true)");
    TELLS(OnHotSpotUpdate(1, FestivalHotSpot(), FestivalHotSpot()), "341()");
    TELLS(OnRewardFestivalGuildSubject(), "225()");
    TELLS(OnFestivalFirstAccMoneyDayCountUpdate(1, 2), "359(1,2)");
    TELLS(OnFestivalFirstAccMoneyDayRewarded(1, 2), "360(1,2)");
    TELLS(OnFestivalFirstAccMoneyWeekCountUpdate(1), "361(1)");
    TELLS(OnFestivalFirstAccMoneyWeekRewarded(1), "362(1)");
    TELLS(OnFestivalFirstAccMoneyDayCountUpdateFirstWeek(1, 2), "363(1,2)");
    TELLS(OnFestivalFirstAccMoneyDayRewardedFirstWeek(1, 2), "364(1,2)");
    TELLS(OnFestivalFirstAccMoneyWeekCountUpdateFirstWeek(1), "365(1)");
    TELLS(OnFestivalFirstAccMoneyWeekRewardedFirstWeek(1), "366(1)");
    TELLS(OnFestivalFirstAccMoneyWeekReset(), "358()");
    TELLS(OnFestivalRaffleListUpdate(), "393()");
    TELLS(OnFestivalRaffleLotteryHit(1), "394(1)");
    TELLS(OnFestivalRaffleAccReward(1), "395(1)");
    TELLS(OnGambGambCountUpdate(1), "380()");
    TELLS(OnGambLuckNumUpdate(1), "381()");
    TELLS(OnGambRewardFlagUpdate(1, 2), "382(2)");
    TELLS(OnGetWorldRollCount(1, 2), "340(1,2)");
    TELLS(OnHonorKillCountUpdate(), "356()");
    TELLS(OnHonorKillRewarded(), "357()");
    TELLS(OnFortuneDayAccMoney(), "373()");
    TELLS(OnFortuneWeekAccMoney(1), "374(1)");
    TELLS(OnFortuneScoreUpdate(), "375()");
    TELLS(OnFortuneLotteryReset(), "376()");
    TELLS(OnFortuneLotteryHit(1), "377(1)");
    TELLS(OnFortuneWeekTotalCoseMoney(), "378()");
    TELLS(OnFortuneWeekTotalScore(), "379()");
    TELLS(OnRankRewarded(1), "62(1)");
    TELLS(OnMailList(), "240()");
    TELLS(OnFullSignUpdate(1), "335(1)");
    TELLS(OnGetSigns(), "184()");
    TELLS(OnSignUpdate(), "184()");
    TELLS(OnGetWelfare(), "185()");
    TELLS(OnGetVipBox(), "274()");
    TELLS(OnVipBoxUpdate(), "274()");
    TELLS(OnMonthCardUpdate(PDMonthCard()), "276()");
    TELLS(OnChargeFlagUpdate(PDChargeFlag()), "277()");
    TELLS(OnChargeResult(PDChargeResult()), "278()");
    TELLS(OnVipMemberUpdate(1), "279(1)");
    TELLS(OnGuildList(), "205()");
    TELLS(OnGuildInfo(), "206()");
    TELLS(OnGuildApplyJoinSuccess(5000000001, "t2"), "207(5000000001,t2)");
    TELLS(OnGuildJoinSuccess(5000000001, "t2"), "208(5000000001,t2)");
    TELLS(OnGuildRecvApplicantList(), "209()");
    TELLS(OnUpdateMaterial(1, 2), "211()");
    TELLS(OnGuildKickMember(5000000001, "t2", 3), "212(5000000001,t2,3)");
    TELLS(OnGuildLeave(5000000001, "t2", 3), "213(5000000001,t2,3)");
    TELLS(OnGuildChangeBulletin(), "217()");
    TELLS(OnGuildNameChange(), "218()");
    TELLS(OnGuildMemberUpdate(5000000001), "221(5000000001)");
    TELLS(OnGuildMemberUpdatePoint(5000000001), "219(5000000001)");
    TELLS(OnInviteMember(5000000001, 5000000002, "t3"), "220(5000000001,5000000002,t3)");
    TELLS(OnGuildBuildLevelUp(1, 2), "222(1,2)");
    TELLS(OnGuildSkillPropLevelUp(1, 2), "223(1,2)");
    TELLS(OnGuildPublishPendRedPacketSuccess(1), "346()");
    TELLS(OnGuildGrabRedPacketSuccess(1), "347()");
    TELLS(OnGuildSubjectAnswerSuceess(5000000001, 2, "t3"), "226(5000000001,2,t3)");
    TELLS(OnGuildSubjectUpdateSubject(1), "227(1)");
    TELLS(OnGuildSubjectBegin(), "224()");
    TELLS(OnGuildSubjectEnd(), "228()");
    TELLS(GuildNotifyJoinCarnival(1), "229(1)");
    TELLS(OnGetWisperResult(PDGetWisperResult()), "289()");
    TELLS(OnGetDailyQuest(), "291()");
    TELLS(OnDailyQuestUpdateDay(), "292()");
    TELLS(OnDailyRewarded(), "294()");
    TELLS(OnDailyBuyCount(), "295()");
    TELLS(OnDailyBuyCount2(), "296()");
    TELLS(OnQueryRefundResult(), "402()");
    TELLS(OnRefundSuceess(), "403()");
    TELLS(OnGetFundRewardResult(1), "310(1)");
    TELLS(OnBuyFundResult(1), "311()");
    TELLS(OnAccMoneyCountUpdate(), "327()");
    TELLS(OnAccMoneyFlagUpdate(1), "328()");
    TELLS(OnAccMoneyTimeOut(1), "343()");
    TELLS(OnDailyAccMoneyCountUpdate(), "329()");
    TELLS(OnDailyAccMoneyFlagUpdate(1), "330()");
    TELLS(OnContDailyAccMoneyCountUpdate(), "331()");
    TELLS(OnContDailyAccMoneyFlagUpdate(1), "332()");
    TELLS(OnOpenTimeGift(1), "398(1)");
    TELLS(OnBuyTimeGift(1), "399(1)");
    TELLS(OnTimeGiftOfferRewardBegin(1), "400(1)");
    TELLS(OnTimeGiftGetOfferReward(1), "401(1)");
    // The effects reuse 47, the event of OnFashionUpdate, and drop their second argument.
    // OnFashionUse and OnFashionUnuse raise 47 first and then 48 or 49 of their own.
    TELLS(OnFashionEffectUse(1, 2), "47(1)");
    TELLS(OnFashionEffectUnuse(1, 2), "47(1)");
    TELLS(OnFashionUse(1), "47(1) 48(1)");
    TELLS(OnFashionUnuse(1), "47(1) 49(1)");
    TELLS(OnSkillChange(1, 2), "45(2)");
    TELLS(OnAchieveTitleResult(), "44(-1,-1)");
    TELLS(OnAchieveTitleUpdate(2, 3, 4), "44(2,3)");
    TELLS(OnMailNew(5000000001), "236(5000000001)");
    TELLS(OnUpdateMailFlag(5000000001), "237(5000000001)");
    TELLS(OnUpdateMailAttachent(5000000001), "238(5000000001)");
    TELLS(OnUpdateMailDelete(5000000001), "239(5000000001)");
    TELLS(OnGuildCreate(1, "t2"), "204(1,t2)");
    TELLS(OnSubmitQuest(1), "26(1) 30(1)");
    TELLS(OnLeaveTeamEnd(TeamData(), 1, 2), "103(1,2)");
    TELLS(TeamInfoUpdate(1), "94(1)");
    // The third argument decides and is not handed on: 6 raises the event, 5 raises none.
    TELLS(TeamNotice(1, 2, 6, 4), "203(1,2,4)");
    TELLS(TeamNotice(1, 2, 5, 4), "");
    // False is told through 39, the event of OnMallItemListUpdate, while true raises nothing.
    TELLS(OnMallOpenResult(false), "39()");
    TELLS(OnMallOpenResult(true), "");
    TELLS(OnCarnivalResult(), "199() 337()");
    // 2 against 1 is told; 1 against 1 is no change and stays silent.
    TELLS(OnAddMaxHangUpTime(2, 1), "322(2,1)");
    TELLS(OnAddMaxHangUpTime(1, 1), "");
    TELLS(OnGetSkillSlots(), "144()");
    TELLS(OnChangeBranch(200), "118(255,1,1)");
    TELLS(OnInitWizardData(), "165()");
    TELLS(OnPlayerCustomDataUpdate(1), "280(1)");
    TELLS(OnUpdateMainPlayerCharName(), "372()");
    TELLS(OnPlayerUpdateHorse(PlayerID, true), "249()");
    TELLS(OnVehicleRide(1, 2), "161(1,2)");
    TELLS(OnVehicleLeave(1, 2), "162(1,2)");
    TELLS(OnEffectBegin(PlayerID, 2, 3), "314(100,2,3)");
    TELLS(OnEffectRefresh(PlayerID, 2, 3), "316(100,2,3)");
    TELLS(OnEffectEnd(PlayerID, 2, 3), "315(100,2,3)");
    // Effects on others are not told: 101 is not the player, whose id is 100.
    TELLS(OnEffectBegin(101, 2, 3), "");
    TELLS(OnSkillTransmission(1, 2, 3), "286(1,2,3)");
    // A break uses the event of the transmission itself, with -1 in front and zeros behind, and
    // hands on neither of its arguments.
    TELLS(OnSkillTransmissionBreak(1, 3), "286(-1,0,0)");
    // False turns the gain into a loss: the flag arrives as 0 and the 5 as -5.
    TELLS(OnExpUp(false, 5, 2, 3), "80(0,-5,2,3)");
    // The bridge puts a name in before the last argument: 32 together with type 6 gives Alpha, as
    // it does for a killer.
    TELLS(OnDieGuildHelp(1, 2, 3, 32, 6, 255, 7), "230(1,2,3,32,6,255,Alpha,7)");
}

TEST_F(NoticesTest, PickValuesOutOfRecords) {
    PDAddItem added;
    added.BoxPos = {2, 3};
    added.Item.ItemID = 4;
    added.Item.ItemGUID = 5;
    // The place and the ItemID are told; the GUID, 5, joins them in the deletion below.
    TELLS(OnItemAdd(added), "71(2,3,4)");
    TELLS(OnUpdateBoxPos(added.BoxPos), "70(2,3)");
    PDDeleteItemResult deleted;
    deleted.BoxPos = added.BoxPos;
    TELLS(OnItemDelete(deleted, added.Item), "72(2,3,4,5)");
    PDUpdateItem updated;
    updated.BoxPos = added.BoxPos;
    TELLS(OnItemUpdate(updated, added.Item), "76(2,3,4,false)");
    added.Item.StackCount = 5;
    // The box holds the new item and the argument of the call the old one: 5 now and 3 before make
    // a gain of 2, told as 77 ahead of 76. So the box has to be filled before the call, and must
    // not follow the change to 3 made afterwards.
    LogicModule<ItemLogic>().GetItemBox(2)->Update(3, added.Item);
    added.Item.StackCount = 3;
    updated.IsNewAdd = true;
    TELLS(OnItemUpdate(updated, added.Item), "77(2,3,2) 76(2,3,4,true)");
    PDSellItemBatchResult sold;
    sold.Result = 1;
    TELLS(OnSellItemBatch(sold), "73(1)");
    WishInfo wish;
    std::tie(wish.Bless, wish.Quality, wish.Star, wish.WishID) = std::tuple(1, 2, 3, 4);
    TELLS(OnWishInfoUpdate(wish, WishInfo()), "368(1,2,3,4)");
    // With the same record on both sides nothing has changed, and zeros are told instead of
    // silence.
    TELLS(OnWishInfoUpdate(wish, wish), "368(0,0,0,0)");

    CD cd;
    cd.Init(1, 2000, 0);
    // The time told is the 1500 given here and not the 2000 of Init. The last number is -1 for
    // this cooldown, while cooldown 5, which a skill uses, gives 8000.
    cd.Update(1500);
    TELLS(OnInitCD(cd), "121(1,1500,-1)");
    TELLS(OnUpdateCD(cd), "122(1,1500,-1)");
    TELLS(OnItemCDChange(cd), "131(1)");
    PDSpreadRune spread;
    spread.SlotPos = 3;
    TELLS(OnSpreadRune(spread), "143(3,true)");
    PDSkillSlotChange slot;
    slot.Slot = 3;
    slot.Skill.RealSkillID = 7;
    TELLS(OnSkillSlotChange(slot, SkillSlotInfo()), "123(3) 124(3,7,0)");
    PDUpdateRuneEnergy energy;
    std::tie(energy.RuneEnergyType, energy.RuneEnergyPercent, energy.AddType) = std::tuple(1, 30, 0);
    // First the state, 30 after 20, then the gain, 30 - 20 = 10, in front of the same two numbers.
    TELLS(OnRuneEnergyUpdate(20, energy), "142(1,20,30) 141(1,10,20,30)");
    PDBreakSkill broken;
    broken.CasterID = 2;
    broken.SkillID = 1;
    // The skill is told before the caster.
    TELLS(OnBreakSkill(broken), "145(1,2)");
    PDNpcServiceResult service;
    std::tie(service.ServiceType, service.CmdID, service.Result) = std::tuple(5, 1, 0);
    for (int i = 0; i < 4; ++i) service.ResultArg.Set(i, 11 + i);
    TELLS(OnServiceResult(service), "75(5,1,0,11,12,13,14) 107(11) 108(11)");
    // Event 75 comes in each of these cases; what follows depends on type and result. With result
    // 1, type 5 loses both 107 and 108, while type 10 keeps 110 and loses just 108.
    for (const auto& [type, result, more] : {std::tuple{5, 1, ""},
                                             {6, 0, ""},
                                             {7, 0, " 45(0)"},
                                             {8, 0, " 108(11)"},
                                             {9, 0, " 108(11)"},
                                             {10, 0, " 110() 108(11)"},
                                             {10, 1, " 110()"}}) {
        std::tie(service.ServiceType, service.Result) = std::tie(type, result);
        bridge->OnServiceResult(service);
        EXPECT_EQ(Events(), base::Format("75({0},1,{1},11,12,13,14){2}", type, result, more));
    }

    GUILD_MEMBER member;
    member.CharGUID = 1;
    member.CharName.SetString("Ann");
    member.Position = 2;
    TELLS(OnGuildNewMember(member), "210(1,Ann)");
    // The 2 is the Position in the record, for the 9 passed in does not come through; the 3 is the
    // last argument.
    TELLS(OnGuildChangePosition(member, 9, 3), "214(1,Ann,2,3)");
    TELLS(OnGuildMemberOffline(member), "216(1)");
    bridge->OnGuildMemberOnline(member);
    EXPECT_EQ(Read("arguments[2]:GetString()"), "215: Ann");
    CarnivalInfo carnival;
    // Scripts get the low 32 bits of this id: 0x100000007 becomes 7.
    carnival.CarnivalID = 0x100000007;
    TELLS(OnCarnivalUpdate(carnival), "41(7)");
    PDWisperUpdate wisper;
    wisper.Wisper.WisperID = 3;
    TELLS(OnWisperUpdate(wisper), "288(3)");
    PDAchieveUpdate achieved;
    std::tie(achieved.Info.AchieveID, achieved.Info.State) = std::tuple(4, 2);
    TELLS(OnAchieveUpdate(achieved), "193(4)");
}

TEST_F(NoticesTest, GiveCopiesOfRecordsThatScriptsCanRead) {
// The temporary lives until the whole comma expression ends, so it still exists while Copied reads
// the fields. That scripts keep a copy of their own is shown by the board at the end of the test.
#define COPIES(notice, Record, event) (bridge->notice(Record()), Copied<Record>(#notice, event))
    COPIES(OnJoinTeam, PDJoinInfo, 98);
    COPIES(TeamInviteSC, PDInviteInfo, 97);
    COPIES(RecruitListUpdate, TEAM_KEY, 93);
    COPIES(FriendRandList, PDRandFriendInfoListResult, 267);
    COPIES(OnCarnivalNotifyRecordMsg, PDKillBossRecordMsg, 235);
    COPIES(OnCarnivalNotify1v1RecordMsg, PDCarnival1v1RecordMsg, 349);
    COPIES(OnCarnivalNotify1v1AllRecordMsg, PDCarnival1v1AllRecordMsg, 351);
    COPIES(OnRetrieveUpdate, PDRetrieveUpdate, 336);
    COPIES(OnRecvChatMessage, PDChat, 32);
    COPIES(OnChatNofity, PDChatNotify, 232);
    PDBoard board;
    board.Words.SetString("hello");
    bridge->OnBoard(board);
    // Emptied before the reading: a script that shared this record would no longer find the words.
    board.CleanUp();
    EXPECT_EQ(Read("arguments[1].Words:GetString()"), "231: hello");
}

TEST_F(NoticesTest, TellWhatHasChangedOfAnObject) {
    // This record is kept and changed one field at a time. The logic compares a message with what
    // it holds already, so just the latest change is told. For HP the event gives id, before and
    // now: 15(100,100,60).
    PDLogicObjBaseInfo own = PlayerAt(PlayerID, {}).BaseInfo;
    own.Branch = 1;
    EXPECT_EQ(Tell(own), "117(1)");
    own.CurHP = 60;
    EXPECT_EQ(Tell(own), "15(100,100,60)");
    own.FormID = 3;
    EXPECT_EQ(Tell(own), "303(3,65535)");
    own.CombatStatus.Set(2, true);
    // Tell would empty the log by returning the events, and Read needs the number from it. So the
    // message is sent and handled by hand.
    server.Send(own);
    Logic().HeartBeat();
    EXPECT_EQ(Read("arguments[1].CombatStatus:Get(2)"), "129: false") << "as it was before";
    own.BehaviorFlag.Set(1, true);
    server.Send(own);
    Logic().HeartBeat();
    EXPECT_EQ(Read("arguments[1].BehaviorFlag:Get(1)"), "130: false");
    for (const bool fights : {true, false}) {
        own.BehaviorFlag.Set(0, fights);
        // The change of flags is told as well, with an object that has no fixed text, so just the
        // end is compared.
        EXPECT_TRUE(Tell(own).ends_with(fights ? " 302(true)" : " 302(false)"));
    }

    PDNewMonster boss = MonsterAt(201, {5, 0, 5}, 32);
    Tell(boss);
    Step(2);
    Hero().CombatLogic().SetTargetID(201);
    Heard("a target", "253(201,Alpha,10,100,100,true)");
    TELLS(OnLockObj(201), "258(201,Alpha,10,100,100,true)");
    PDDamageInfo hit;
    std::tie(hit.CasterID, hit.TargetID, hit.Dmg) = std::tuple(PlayerID, 201, 100);
    EXPECT_EQ(Tell(hit), "135()");
    boss.BaseInfo.CurHP = 0;
    // The hit above has not lowered the HP in the logic: 100 is still told as the value before,
    // and 0 as the one sent now.
    EXPECT_EQ(Tell(boss.BaseInfo), "14(201,100,0) 255()");

    PDPlayerDetail before, now;
    before.ObjID = now.ObjID = PlayerID;
    // Each property is ten times its index, so it can be found again: 271(90) comes from 9 and
    // 47(4,0,40) from 4. The events follow the bridge's own order, 3, 9, 5, 4, and not that of the
    // indices.
    for (const int index : {3, 4, 5, 9, 11, 16, 23}) now.Detail.ExtProp[index] = index * 10;
    now.Detail.CurrencyBox.Amount[2] = 50;
    TELLS(OnUpdatePlayerDetail(now, before, false),
          "19() 109(3,0,30) 271(90) 109(5,0,50) 47(4,0,40) 195() 275() 342() 16(2,0,50)");
    // With true as the last argument the single properties are not told, and the currency comes as
    // 17 instead of 16.
    TELLS(OnUpdatePlayerDetail(now, before, true), "23() 19() 17(2,0,50)");
    PDObjLevelUp level;
    level.ObjID = PlayerID;
    level.NewLevel = 11;
    TELLS(OnPlayerLevelUp(level, 10), "65(11,10)");

    PDPlayerDie death;
    death.DieInfo.RoleType = 0;
    death.DieInfo.Param = 0;
    death.DieInfo.Attacker = 77;
    std::tie(death.DieInfo.ReliveTime, death.DieInfo.ReliveCDTime) = std::tuple(5, 6);
    // A killer of type 0 is known by his id alone. The death is kept until his name arrives, so
    // 114 comes with the answer and carries the times 5 and 6 of the earlier message.
    EXPECT_EQ(Tell(death), "255()") << "the killer's name is asked for first";
    PDGetCharInfoResult killer;
    killer.CharGUID = 77;
    killer.CharName.SetString("Bob");
    EXPECT_EQ(Tell(killer), "114(0,Bob,7,5,6,0,0,77,0)");
    TELLS(OnPlayerDieResult(), "115()");
}

// On map 12 the player's effects have to raise the same events as on the first map, and those of
// others stay silent there too.
TEST_F(NoticesTest, TellOfThePlayersOwnBuffsOnMapsOfTheClientToo) {
    Enter({}, 12);
    TELLS(OnEffectBegin(PlayerID, 2, 3), "314(100,2,3)");
    TELLS(OnEffectRefresh(PlayerID, 2, 3), "316(100,2,3)");
    TELLS(OnEffectEnd(PlayerID, 2, 3), "315(100,2,3)");
    TELLS(OnEffectBegin(101, 2, 3), "");
}

TEST_F(NoticesTest, SayWhoHasKilledThePlayer) {
    PDGetCharInfoResult owner;
    owner.CharGUID = 3;
    owner.CharName.SetString("Cid");
    PDPlayerDie death;
    std::tie(death.DieInfo.ReliveTime, death.DieInfo.ReliveCDTime) = std::tuple(5, 6);
    // Type 6 takes the name by Attacker, 32 being Alpha, unless Param holds the GUID of an owner:
    // 3 gives Cid. Type 7 finds Trap in SpecialObj and tells 255 although Param was 3. The unknown
    // 99 and type 4 raise no 114.
    for (const auto& [type, attacker, param, events] : {std::tuple{6, 32, 255, " 114(6,Alpha,8,5,6,0,0,32,255)"},
                                                        {6, 32, 3, " 114(6,Cid,8,5,6,0,0,32,3)"},
                                                        {6, 99, 255, ""},
                                                        {7, 42, 3, " 114(7,Trap,8,5,6,0,0,42,255)"},
                                                        {4, 32, 255, ""}}) {
        std::tie(death.DieInfo.RoleType, death.DieInfo.Attacker, death.DieInfo.Param) = std::tie(type, attacker, param);
        bridge->OnPlayerDie(death);
        // Tell also returns the 255 of the call before it, since nothing has read the log in
        // between. The answer is sent for each row, even where no name is awaited.
        EXPECT_EQ(Tell(owner), std::string("255()") + events) << "type " << type;
    }
}

TEST_F(NoticesTest, CompareARecordWithWhatItWas) {
    PendRedPacketInfo pending;
    std::tie(pending.CharGUID, pending.Price, pending.Num) = std::tuple(7, 50, 2);
    TELLS(OnGuildPendRedPacketUpdate(1, pending, PendRedPacketInfo()), "344(1,7,50)");
    // Compared with itself, the record leaves zeros in place of giver and price, but the event is
    // still raised.
    TELLS(OnGuildPendRedPacketUpdate(1, pending, pending), "344(1,0,0)");
    RedPacketInfo given;
    std::tie(given.CharGUID, given.Price, given.Num) = std::tuple(7, 50, 2);
    RedPacketInfo shared = given;
    for (const auto& [guid, price] : {std::pair{8, 20}, {9, 30}}) {
        RedPacketMemberInfo taker;
        std::tie(taker.CharGUID, taker.Price) = std::tie(guid, price);
        // The takers are added in turn, and the update tells the last of them, 9 with 30. The flag
        // is true where the new record has takers; the emptied record gives false and zeros.
        shared.MemberList.Add(taker);
    }
    TELLS(OnGuildRedPacketUpdate(1, given, RedPacketInfo()), "345(1,false,7,50)");
    TELLS(OnGuildRedPacketUpdate(1, shared, given), "345(1,true,9,30)");
    TELLS(OnGuildRedPacketUpdate(1, shared, shared), "345(1,true,0,0)");
    TELLS(OnGuildRedPacketUpdate(1, RedPacketInfo(), shared), "345(1,false,0,0)");

    WisperPiece piece;
    piece.PieceID = 4;
    PDWisperPieceUpdate found;
    found.PieceInfo = piece;
    // Index 2 is told as 3, counted from one. Against an empty old piece, which lacks the PieceID,
    // 1 is told instead.
    found.PieceInfo.FlagList[2] = 9;
    TELLS(OnWisperPieceUpdate(found, piece), "290(4,3)");
    TELLS(OnWisperPieceUpdate(found, WisperPiece()), "290(4,1)");
    DailyQuest rewarded;
    std::tie(rewarded.QuestID, rewarded.State) = std::tuple(6, 2);
    // A quest that has just changed is told by its id; an unchanged one raises the bare 292.
    TELLS(OnDailyQuestUpdate(1, rewarded, DailyQuest()), "293(6)");
    TELLS(OnDailyQuestUpdate(1, rewarded, rewarded), "292()");

    PDDieRewardSpread runes;
    for (std::uint32_t rune = 1; rune <= 4; ++rune) {
        // Silent with none to three runes on each side. The fourth pair makes the event possible:
        // eight numbers, the old four before the new four.
        TELLS(OnDieRewardSpread(runes), "");
        runes.OldList.Add(rune);
        runes.NewList.Add(rune + 4);
    }
    TELLS(OnDieRewardSpread(runes), "171(1,2,3,4,5,6,7,8)");
    PDItemRewardNoticeResult reward;
    ItemRewardNotice item;
    std::tie(item.ItemID, item.ItemNum, item.DataType) = std::tuple(44, 1, 0);
    reward.ItemList.Add(item);
    reward.NoticeType = 5;
    // The number comes before the id, 1 and then 44. Type 3 tells zeros although the list is the
    // same.
    TELLS(OnRewardItemMessage(reward), "79(5,1,44)");
    reward.NoticeType = 3;
    TELLS(OnRewardItemMessage(reward), "79(3,0,0)");
    TELLS(OnItemBoxUpdate(200, true), "78(200,true,0)");

    // The value stored with the player counts as the one before, so 350 is told against 300, while
    // 300 against 300 is silent.
    LogicPlayer().GetPlayerDetail().Detail.BaseProp[PropertyType::FIGHTING] = 300;
    TELLS(OnUpdatePropertyNotice(2, PropertyType::FIGHTING, 350, 0), "66(300,350)");
    TELLS(OnUpdatePropertyNotice(2, PropertyType::FIGHTING, 300, 0), "");
    PDSelectCampResult camp;
    camp.Camp = 2;
    TELLS(OnSelectCampResult(camp), "105(2)");
    PDTeamUpdateRealTimeInfo mate;
    mate.CharGUID = 5000000001;
    TELLS(OnUpdateTeamRealInfo(mate), "95(5000000001)");
    TELLS(OnSkillSlotCDChange(13), "118(255,1,1)");
    TELLS(OnSkillSlotCDChange(12), "");
    PDGetSkillSlotResult slots;
    // Slot 7 now holds the skill whose template uses cooldown 5, so the message below is told for
    // the slot too. The 2000 comes from the message, the 8000 from the skill's row.
    slots.SkillSlot.SkillSlotList[7].SkillID = 1001;
    Tell(slots);
    PDCDInfo cooling;
    std::tie(cooling.ID, cooling.TotalTime) = std::tuple(5, 2000);
    EXPECT_EQ(Tell(cooling), "118(7,2000,8000) 121(5,2000,8000)");
    // The skill listed at 7 is told as slot 1 after the change to branch 1, with the same cooldown
    // behind it.
    TELLS(OnChangeBranch(1), "118(255,1,1) 118(1,2000,8000)");
    PDTeamInfoSC team;
    std::tie(team.Team.TeamID, team.Team.TeamType) = std::tuple(8, 0);
    team.Team.TeamKey.Init(TEAM_KEY::PvpMap, 3);
    // The rest of 84 has no fixed text, so just the start is compared. The key is then read
    // through arguments, which outlast the reading of the log.
    EXPECT_TRUE(Tell(team).starts_with("94(0) 84(0,"));
    EXPECT_EQ(scripts.RunText("return arguments[2]:GetValue()").at(0).Print(), "3");
}

TEST_F(NoticesTest, TellWhatOthersDo) {
    PDNewPlayer other = PlayerAt(101, {4, 0, 4});
    EXPECT_EQ(Tell(other), "22(101)");
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(4);
    other.ModelInfo.HorseList.HorseList[0].HorseID = 3;
    EXPECT_EQ(Tell(other.ModelInfo), "249()");
    PDMonsterModelInfo claim;
    std::tie(claim.ObjID, claim.OwnerGUID) = std::tuple(201, 101);
    EXPECT_EQ(Tell(claim), "423(201)");

    PDUseSkillResult cast;
    std::tie(cast.CasterID, cast.SkillID, cast.TargetID) = std::tuple(101, 1001, 201);
    // Somebody else's cast raises no event. The player's own is told with skill and target, and
    // makes him the attacker that the target remembers.
    TELLS(OnUseSkillResult(cast), "");
    cast.CasterID = PlayerID;
    TELLS(OnUseSkillResult(cast), "128(1001,201)");
    EXPECT_EQ(Client::FindChar(201)->CombatLogic().GetBeAttacker(), PlayerID);

    PDHurtBack blow;
    std::tie(blow.SrcID, blow.TargetID, blow.GotoType) = std::tuple(PlayerID, 201, 9);
    blow.Pos = {8, 5};
    bridge->OnHurtBack(blow);
    EXPECT_EQ(Client::FindChar(201)->GetActionType(), Client::ACTION_HURT);
    // No step lies between blow and grip, so the grip takes over before the throw has had time to
    // play. The monster has to be at its end, 8 and 5, all the same. No SrcID is given, and the
    // hold is over within the next ten steps.
    PDBeControl grip;
    std::tie(grip.TargetID, grip.Status, grip.ControlIndex) = std::tuple(201, PDBeControl::Begins, 0);
    bridge->OnBeControl(grip);
    EXPECT_EQ(Client::FindChar(201)->GetActionType(), Client::ACTION_BE_CONTROL);
    EXPECT_TRUE(IsNear(Client::FindChar(201)->GetPosition(true), {8, 0, 5})) << "where the blow has thrown it";
    Step(10);
    EXPECT_EQ(Client::FindChar(201)->GetActionType(), Client::ACTION_IDLE) << "nobody holds it";

    PDGotoPos leap;
    leap.ObjID = 101;
    leap.Pos = {9, 9};
    TELLS(OnObjGotoPos(leap), "273()");
    leap.ObjID = PlayerID;
    TELLS(OnObjGotoPos(leap), "273() 411()");
    bridge->OnPlayerKill(101);
    PDGetCharInfoResult victim;
    victim.CharGUID = 101;
    victim.CharName.SetString("Player101");
    // Read into a variable first, since the two sides of + may be evaluated in either order and
    // Tell empties the log as well. The sum accepts 116 before the answer or with it.
    const std::string atOnce = Events();
    EXPECT_EQ(atOnce + Tell(victim), "116(101,Player101)");
}

TEST_F(NoticesTest, WithdrawOffersFromWhoeverGoesElsewhere) {
    // The scripts take up the offers: 112 sets the thing to gather and 160 the vehicle, so the
    // player holds both ids when he goes.
    scripts.RunText("RegisterEvent(112, function() LuaInterfaces.QuestInterface.SetCollectObjID(301) end)"
                    "RegisterEvent(160, function() LuaInterfaces.HorseInterface.SetVehicleObjID(305) end)");
    PDEnterSceneNotify scene;
    // The low half of SceneID is the map, 0x0B being 11. The second scene has the same map and
    // differs by its line.
    scene.SceneID = 0x3000B;
    scene.SceneKey.MapID = 11;
    PDEnterSceneNotify line = scene;
    line.SceneID = 0x4000B;
    line.SceneKey.LineID = 2;
    const std::pair<const char*, std::function<void()>> ways[]{{"another map", [&] { Tell(scene); }},
                                                               {"another line", [&] { Tell(line); }},
                                                               {"a lost connection", [this] { Reconnect(); }}};
    // The Enter that closes a round leads to map 11, so the second way really changes just the
    // line, and the third starts from a settled scene.
    for (const auto& [way, go] : ways) {
        SCOPED_TRACE(way);
        PDNewSpecialObj herb;
        std::tie(herb.ObjID, herb.TemplatelID, herb.ModelID) = std::tuple(301, 41, TestModels::Wolf);
        herb.Pos = {3, 3};
        Tell(herb);
        PDNewMonster cart = MonsterAt(305, {3, 0, 3});
        cart.MonsterType = 5;
        Tell(cart);
        Step(30);
        ASSERT_EQ(std::pair(Hero().GetCollectObjID(), Hero().GetVehicleObjID()), std::pair(301u, 305u));
        // Clears the text for this round and listens once the offers stand, so earlier withdrawals
        // do not count. Looking for the words instead of comparing the whole lets them come in any
        // order, or more than once.
        scripts.RunText("left = '' for event, name in pairs({[113] = 'herb ', [159] = 'cart '}) do"
                        " RegisterEvent(event, function() left = left .. name end) end");
        go();
        const std::string left = scripts.RunText("return left").at(0).ToText();
        EXPECT_NE(left.find("herb"), std::string::npos);
        EXPECT_NE(left.find("cart"), std::string::npos);
        Enter({2.5f, 0, 2.5f}, 11);
    }
}

TEST_F(NoticesTest, TellOfThingsThatComeAndGo) {
    PDNewSpecialObj thing;
    std::tie(thing.ObjID, thing.TemplatelID, thing.ModelID) = std::tuple(301, 41, TestModels::Wolf);
    thing.Pos = {3, 3};
    Tell(thing);
    EXPECT_TRUE(base::Deref(Client::FindChar(301)).IsCollectObj());
    EXPECT_TRUE(Step(14).starts_with("112(301,41)")) << "the player stands within its reach";
    Hero().SetCollectObjID(301);
    Hero().SetDelayCollectTimer(TimeAPI::GetTime() + 10); // as while gathering
    Hero().CombatLogic().DoDie();
    EXPECT_NE(Step(14).find("113(301,41)"), std::string::npos) << "the dead gather nothing";
    Hero().CombatLogic().DoRelive();
    PDDeleteObj gone;
    gone.ObjID = 301;
    // The withdrawal, 113, has to come before 257, which tells that the object is gone.
    EXPECT_EQ(Tell(gone), "113(301,41) 257(301)");

    PDNewMonster vehicle = MonsterAt(305, {3, 0, 3});
    vehicle.MonsterType = 5;
    Tell(vehicle);
    EXPECT_NE(Step(14).find("160(305,31)"), std::string::npos);
    Hero().SetVehicleObjID(305);
    Hero().CombatLogic().DoDie();
    EXPECT_NE(Step(14).find("159(305,31)"), std::string::npos) << "the dead ride nothing";
    Hero().CombatLogic().DoRelive();
    gone.ObjID = 305;
    EXPECT_EQ(Tell(gone), "159(305,31) 257(305)");
    vehicle = MonsterAt(306, {3, 0, 3});
    vehicle.MonsterType = 5;
    Tell(vehicle);
    gone.ObjID = 306;
    // Nothing has made this one the player's vehicle and no Step was run, yet its offer is still
    // raised before 257; no 159 comes with it.
    EXPECT_EQ(Tell(gone), "160(306,31) 257(306)");

    // For row 42 the caster decides: 999 is not in the scene, so the thing stays unseen, while the
    // player's own appears.
    std::tie(thing.ObjID, thing.TemplatelID, thing.TopMasterID) = std::tuple(302, 42, 999);
    Tell(thing);
    EXPECT_FALSE(Client::FindChar(302)) << "its caster is out of sight";
    std::tie(thing.ObjID, thing.TopMasterID) = std::tuple(303, PlayerID);
    Tell(thing);
    Step(2);
    EXPECT_EQ(base::Deref(Client::FindChar(303)).GetModelID(), TestModels::Wolf);
    PDSpecialObjBaseInfo spent;
    // Status 3 takes the thing away with the same event as a deletion, though no PDDeleteObj is
    // sent.
    std::tie(spent.ObjID, spent.ModelID, spent.Status) = std::tuple(303, TestModels::Wolf, 3);
    EXPECT_EQ(Tell(spent), "257(303)");

    PDNewDisplayBox box;
    box.ObjID = 304;
    box.Pos = {20, 20};
    Tell(box);
    bridge->OnDisplayBoxPick(304);
    // The two counts bracket the flight: 50 steps have to stay within the three seconds, and 70 in
    // all have to exceed them.
    Step(50);
    EXPECT_TRUE(Client::FindChar(304)) << "it flies for three seconds";
    Step(20);
    EXPECT_FALSE(Client::FindChar(304));
}
