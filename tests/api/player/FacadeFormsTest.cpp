/*
 * Checks that the scripts can reach the operations listed for the facades and that each accepts
 * its listed argument forms. The table kForms is the expectation, and a Lua function defined by
 * the fixture reads its strings, builds sample arguments and makes the calls. It answers with one
 * line of text for each fault, so an empty string means that a facade keeps to its table. What an
 * operation returns is not examined, and errors about anything but the arguments are accepted. The
 * calls run in one world without a reset between them, so the effects of one stay for the next.
 */
#include "support/game/TempStorage.h"
#include "support/game/TestWorld.h"

namespace {

/// The operations of each facade as "Name:form|form", a form being one letter for each argument: n number, b boolean,
/// s string, t table, f function, u uint64, l int64, v Vector3, c Color, o an object of the engine or the logic.
/// Stage comes last, since its operations leave the world.
constexpr std::pair<const char*, const char*> kForms[] = {
    {"Property", R"(
        GetMainPlayerRole: GetMainPlayerRoleBranchIndex: GetMainPlayerFormID: GetMainPlayerFight:
        GetMainPlayerSituation: GetMainPlayerBranch: GetCamp: GetWeaponType: GetRealCampID: GetExchangeGoldCount:
        GetExchangeAccCount: IsMainPlayerMove: GetMainPlayerBehaviorFlag:n GetMainPlayerSex: GetMainPlayerVipLevel:
        GetMainPlayerModelId: GetMainPlayerGUID: GetMainPlayerUniqueID: GetMainPlayerLevel: GetMainPlayerName:
        GetMainPlayerOrgName: GetMainPlayerSceneID: GetMainPlayerBaseProperty:n|nb GetMainPlayerExtProperty:n
        GetMainPlayerCurrency:n IsSelfOpenVip: GetFixVipLevel: GetLotteryNum: GetWorldLevel: OnSelectCampRequest:n
        SetCampResID:nn SetVIPResID:n GetMainPlayerPOsition:t CanUseSkill:n GetMainPlayerModelFight:n
        GetMainPlayerPVPExp: GetMainPlayerPVPLevelUpExp:|nn GetMainPlayerPVPLevelUpAward:n|nn GetIsmainplayer:n
        GetPlayerTeamID:un IsPlayerTeamLeader:un GetPlayerPropertyByGUID:nt GetMonsterRelationInfo:n
        GetPropertyInfoName:n)"},
    {"Base", R"(
        GetTick: GetTime: GetDaily:|n|nn GetDailyTime:|n|nn GetWeek:nn GetAppointTime:nnn GetSecondsByTime:nnnnnn
        GetMonsterTemplateID:n GetObjCurHP:n GetObjMaxHP:n GetObjStoreHP:n GetObjMaxStoreHP:n GetObjRealHP:n
        GetObjRealMaxHP:n GetObjWorldID:u GetObjLocalWorldID:u GetCurrentWorldID: GetLocalWorldID: IsCorssServer:
        IsPlayerCrossServer:u IsGM: GetCharModelNum: GetCharModelIndex:nt GetCharModel:nt CharDelete_Request:u
        JudgeOtherPlayerMonster:o|u JudgeIsTeamMonsyer:u JudgeIsCampMonster:u JudgeIsGuildMonster:u GetSex:u
        RequestCharName:uf GetOtherPlayerInfo:uf|ufn GetOtherPlayerName: PDOtherPlayerInfoResult2Lua:ot
        ClientSkillSlotList2Lua:ont RequestTargetBaseInfo:uf|ufl PlayerBaseInfo2Lua:ot GetChatNotify:ot
        LoadStageMap:n ChangeMap:nb IsServerMap: WorldFindPath:n SetAutoCobmatType:n SetAutoQuestID:n
        IsAutoCombatType: SetAutoCombatByArea: StopAutoCombat: ReselectTarget: IsMainPlayerMoveEnd:
        MainPlayerMoveEnd: IsControlFadeIn: IsStuck: RequestMainPlayerLockObj:n HaveChar:n DistIsNear:vvn
        RecoverCamera: FrozenCamera:vv GetCanvasScale: GetBattery: SetImageSprite:os ClientDataFlag_Request:nb
        ClientDataGetFlag:n ClientDataGetCustom:n ClientScriptRequest:n|nn|nnn|nnnn|nnnnn IS_VALID_BOOL:b
        IS_VALID_CHAR:n IS_VALID_BYTE:n IS_VALID_SHORT:n IS_VALID_USHORT:n IS_VALID_INT:n IS_VALID_UINT:n
        IS_VALID_LONG:l IS_VALID_ULONG:u IS_VALID_FLOAT:n SetPlayerPrefsInt:snb GetPlayerPrefsInt:snb
        SetPlayerPrefsFloat:snb GetPlayerPrefsFloat:snb SetPlayerPrefsString:ssb GetPlayerPrefsString:ssb
        DeletePlayerPrefsKey:sb DeletePlayerPrefsAll: SetGuidInt:sn GetGuidInt:sn SetCharInt:sn GetCharInt:s|sn
        GetServerOption:ss GetCharNameSize: GetGuildNameSize: GetGuildBulletinSize: GetGuildRecruitBulletinSize:
        ForceConverIntToULong:n ForceConverIntToLong:n ForceConverIntToUInt:n ForceConverIntToInt:n
        ForceConverUIntToULong:n ForceConverUIntToLong:n ForceConverUIntToUInt:n ForceConverUIntToInt:n
        ForceConverULongToULong:u ForceConverULongToLong:u ForceConverULongToUInt:u ForceConverULongToInt:u
        ForceConverLongToULong:l ForceConverLongToLong:l ForceConverLongToUInt:l ForceConverLongToInt:l
        ForceConverShortToULong:n ForceConverShortToLong:n ForceConverShortToUInt:n ForceConverShortToInt:n
        ForceConverUShortToULong:n ForceConverUShortToLong:n ForceConverUShortToUInt:n ForceConverUShortToInt:n
        ForceConverByteToULong:n ForceConverByteToLong:n ForceConverByteToUInt:n ForceConverByteToInt:n)"},
    {"Relive", R"(
        LocalRelive: CostRelive: ReliveReturn: ReliveLeave: IsMainPlayerDie: LeaveCopyMap:n)"},
    {"Character", R"(
        GetBranch:n GetLevel:n GetRace:n PlayAction:nn StopAction:nn CreatSoul:nn DetroySoul:nn GetPosition:nnnn
        SetPosition:nv)"},
    {"Achieve", R"(
        GetCurrentTitleID: GetEndTimeByTitleID:n HaveRealTitle:n GetCampID: TitleListQuery_OnRequest:
        SetNowAchieveTitle_OnRequest:n GetAchieveProgress:nnt SubmitAchieve_OnRequest:n)"},
    {"Currency", R"(
        GetAmount:n)"},
    {"Item", R"(
        GetItemNum:n|nn GetItemCount:n|nn GetAllBagItemCount:n GetDefaultBoxType:n GetDItem:nn|nnu
        GetItemStack:nn|nnu GetItemID:nn|nnu GetItemIcon:nn|nnu GetItemGUID:nn|nnu GetItemStarLevel:nn|nnu
        GetStarExp:nn|nnu HaveItemSkill:nn|nnu GetItemSkill:nnt|nntu GetEquipName:nn|nnu GetBoxMaxNum:n
        GetBoxIdleNum:n GetIsValidIdx:nnn GetBoxSlotNum:n GetEquipItemBoxIndexByItemGUID:nu
        GetItemBoxIndexByItemID:nn GetCurrentyBagSlotTime: GetRewardByNoticeType:nt GetNoticeItem:nt GetPveReward:t
        GetPVPReward:t GetActivtyReward:t GetChargeReward:t IsItemCD:n GetItemIDListByCDID:nt GetCdIDByItemID:nt
        IsMatchConfig:nn|nnn|nnnn|nnnnn|nnnnnn|nnnnnnn|nnnnnnnn IsMatchItem:nnn|nnnn|nnnnn FindItem:nnt|nnnt|nnnnt
        GetItemIDByType:nnn ItemIsCanUse:n SpecialItemIsCanUse:o SellItem:nn SellItemByCount:nn BuyBagSlot:n
        BuyGamb:n GetGambReward:nn BuyFund:n GetFundReward:n ChangeWishState:nn WishWear:nn OpenWishSlot:n
        JihuoWisperPices:n JihuoWisper:n WishFortune: ActiveCelerity:nn FlushRandShop:n SuitSoltLevelUp:nnn
        UseItem:nnn OnGetItemUse_Request:nnn|nn OnGetUseSelectItem_Request:nnnn SwapItem:nnnn SellItemBatch:t
        OnItemSort_Request:n OnItemLottery_Request:nb GetLotteryBox:t GetLotteryInfo:ot GetShopPurchaseHistory:n
        GetRandShop:nt GetLastRandShopTime:n RandShopTimeRequest:n GetSuitSlot:nt GetSuitActiveLevel:
        GetSuitIntensifyConfig:nn GetEquipSlotConfig:nn GetBoxLevel:nn GetBoxExp:nn GetBoxStar:nn GetBoxStage:nn
        GetBoxMixStar:nn ConvertMixStar:nn ConvertMixStarToStar:n ConvertMixStarToStage:n Levelup:nn LevelupAll:nt
        Expup:nnnnb EquipStarUpAll_Request:ntnt Startup:n BoxExpUp_Request:nnnnb BoxStarUpAll_Request:tt
        RandProp:nnn SaveRandProp:nn EquipBoxRandProp:nnn SaveEquipBoxRandProp:nn UnlockEquipBoxRandProp:nn
        TranExtProp:nnnn GetSpiritLevel:n GetSpiritExp:n GetSpiritLimitNum:n GetSpiritProperty:nntt|ntt
        GetSpiritTotalProperty:tt GetSpiritGemProperty:ntt GetMainPlayerRoleItemProperty:ntt GetSpiritHeartItemID:n
        GetSpiritHeartIsActive:n GetSpiritHeartExtPropSize:n GetSpiritHeartProperty:nt|not
        GetSpiritHeartSaveProperty:nt GetSpiritHeartFight:n SpiritLevelup:nn SpiritLevelUpAll_OnRequest:t
        SpiritHeartActive:n SpiritHeartInset:nn SpiritHeartResetExt:nn SpiritHeartSaveExt:n SpiritHeartUnlockExt:n
        GetItemBaseProp:nt|nnt|nntu GetRawItemBaseProp:nnt|nntu GetItemCommonProp:nnt|nntu
        GetItemBaseExtProp:nnt|nntu GetItemExtProp:nnt GetItemExtPropSize:nn GetItemLockerProp:nnt|nntu
        GetOtherProp:nn|nnu GetBoxLevelProp:nnt GetBoxLevelPropByLevel:nnt GetBoxStarProp:nnt
        GetBoxStarPropByMixStar:nnt GetItemPropIDLst:nnt OutputTmpProp:t OutputBaseTmpProp:t GetAttributeFight:nn
        GetBoxFight:nn GetBoxExtFighting:nn GetBoxSpiFighting:nn GetNpcExtPropFight: GetCongigFighting:os
        GetLuaTableFighting:t GetBoxMaxExtFighting:nn GetBoxSpiHeartMaxFighting:n
        GetFighting:nn|nnn|nnb|nnbu|nnnb|nnnbu GetFighting_BaseProp:nn|nnn|nnb|nnnu|nnnb|nnnbu
        GetFighting_ExtProp:nnu|nn GetItemPropFactor:nnn GetBoxItemPropFactor:nn|nnu GetItemSkillFight:nn
        GetEnhanceLevel: GetStarUpSetLevel: AddItemToRecommendListFromBag:t AddItemToRecommendList:nno
        SortRecommendList:o)"},
    {"Horse", R"(
        GetHorseBoxInfo:nt GetHorseSpiritInfo:nnt GetAllHorseInfo:nt GetHorseInfo:nt IsHorseUnlock:n TransferHorse:n
        UnTransferHorse:n UninstallHorse:n HorseUnlock:n HorseSlotUse:nn HorseStarUp:nnnnn HorseQualityUp:nn
        AddExpPetTime:nn InstallHorse:n VehicleRide_Request:n VehicleLeave_Request: SetVehicleObjID:n New:
        __tostring:o)"},
    {"Fashion", R"(
        HaveFashion:n HaveEffect:nn HaveUseEffect:nn GetWearFashion:n GetFashionStar:n FashionOpt_Request:nn|nnn)"},
    {"Mall", R"(
        GetMallItemList:t GetMallID:o GetMallItemID:o GetMallItemNum:o GetMallItemPrice:o ShopBuy:nnnnnn
        GetShopItemConf:nt)"},
    {"Skill", R"(
        UseAttack:n ClearDelayRecordSkillInfo: UseSkill:n UseTempSkill: AskSkillLevelUp:n AskSkillOneKeyLevelUp:n
        AskAvticeRune:n AskRuneLevelUp:n AskRuneUpStar:n AskRuneQualityUp:n AskRuneCoreLevelUp: SkillBranckLevelUp:n
        SkillLevelUp:n SkillLevelUpAll:nnnnnnnn RuneLevelUp:n RuneLevelUpAll:nnnnnnn RuneStarUp:n RuneQualityUp:n
        GetCommonSkills:t GetRuneIDByRuneItemID:n GetCurrentRuneSkillIDByBranchPos:nnt GetRuneIDByJobBranchPos:nnnt
        GetRuneSkillIDByJobBranchPos:nnnt GetCurrentSkillList:t GetCurrentJobBranchSkill:nt CleanUpRuneDataList:
        GetRuneInfo:nt GetSkillInfo:nnt|nt GetSkillTemplateConfBySkillID:n IsInitSkill:nn IsRuneSkill:n
        GetSkillIDBySlot:n GetSkillDesc:n GetRuneStarItems:nnnt GetRuneStarMoney:nnnt GetSkillFightValue:n|nb
        GetAllRuneSkillFightValue: GetSkillCD:nt GetCDTotalTime:n GetCDID:n GetCD:n GetCDLeftTime:n IsSkillCD:n
        GetSlotSkillID:n ChangeWeapon: GetRuneMasterFightValue:n)"},
    {"RuneSlot", R"(
        GetRuneSlotInfo:nt GetMainPlayerBranch: IsOpenRuneSlot:n SelectRuneSkill:nnn Get_SKILL_NORMAL_SLOT_2_POS:n
        Get_SKILL_POS_2_SLOT:n EquipRune_OnRequest:nnn UnequipRune_OnRequest:nn IsEquipRune:nn IsSlotEquipRune:n
        GetEquipSlot:nn GetEquipRuneID:nt GetEquipRuneIDByPos:nt GetSlotSkillsCurrentBranch:t GetRuneSettingInfo:nt
        ResetRuneSkill:n GetRuneEnergyPercent:n New: __tostring:o)"},
    {"WorldMap", R"(
        GetMainPlayerPos: GetMainPlayerDirection: GetPlayerAreaID: GetMapObjPos:nt FindPath:nf|nnnf
        SetPrePathInfo:nf|nfn SetAllPath:nf|nfn SetPrePath_Trans:nnf|nnfb|nnfbn|nnfbnn GetPathList:t GetCharPos:n)"},
    {"Scene", R"(
        IsLoadingMap: Transmission_Request:n PathTransmission_Request:n Finsh_CopyMap_Request: LeaveScene_Request:
        SetCustomClientViewRadius:n LastPublicScene_Request: IsSingleServerMap: GetCurrentMapID:
        GetParentCurrentMapID: EnterCopyMap:n GetWorldMapTransmission:o GetNearPlayerList:t RouteMgrCleanUp:)"},
    {"Quest", R"(
        GetQuestSize: GetDoingQest:n AutoQuest:|n GetQuestDesc:n GetQuestInfo:nt GetDaysQuestDayTimes:n
        GetRepeatQuestInfo:nt IsDone:n QuestGetFlag:nn GetQuestStatus:n GetQuestDoingAccpetTime:n IsPaymentQuest:n
        GetQuestCurrent:n GetQuestTarget:n GetQuestTransPath:n RequestQuestReward:n OnClickNextChat: JumpAllChat:
        OnCollectFinshed:n FinshQuest:n|nb AccpetRepeatQuest:n AbandonQuest_OnRequest:n SetCollectObjID:n
        ShowQuestDialog:b SetDelayCollectTimer:n JumpStory: AcceptQuest:n ReSetDialog:ns GetSelectQuestID:
        JugeCanTransfer:n)"},
    {"PVP", R"(
        StartMatchCarnival:n InviteOthers:n CancelMatch: UpdateTeamInfo: ActiveSceneObj:nb PlaySceneObj:ns
        ClientScript_Request: SetShaderColor:nc Carnival1V1Rank_Request:b Carnival1V1Challenge_Request:lbb
        TeamMatchJoinCarnival_Request:n)"},
    {"Npc", R"(
        SendNpcServiceCmd:nn|nnn|nnnn|nnnnn|nnnnnn|nnnnnnn|nnnnnnns SendNpcServiceCmdEx:nnllllls
        GetVirtualItemExtProp:nnt VirtualItemExtPropSize: CleanNpcServiceDataBox: GetSpiritHeartFight: GetNPCPos:nt)"},
    {"Stage", R"(
        New: __tostring:o ChangeStage:nb CharLogout: Stop: InReconnect:n GetName:)"},
};

// Joins the test world, whose script state makes the calls, with the Lua function refused. The
// constructor must define that function before a test asks for anything, since Refused calls it by
// its global name. To cover a new operation, add its name and forms to kForms; this class needs a
// change when a form needs a new letter, which must then get a maker in the Lua table make, or the
// lookup make[kind] yields nil and the call of it fails.
class FacadeForms : public testing::Test, protected TestWorld {
protected:
    // Defines refused as a global so that later chunks can find it, while make and isRefusal are
    // locals of this chunk that live on as its upvalues. The makers build new values for each
    // call, so a table that one operation fills is not handed to the next. The boolean sample is
    // false, which still takes its place in the argument list, where nil would leave a hole and
    // make the length that unpack relies on uncertain.
    FacadeForms() {
        // A pattern splits the text at white space into names and forms, so line breaks in kForms
        // have no meaning. The bar appended to the forms lets one pattern find the last form as
        // well as the others, and an empty form is a call without arguments: "GetDaily:|n|nn"
        // leads to GetDaily(), GetDaily(1) and GetDaily(1, 1). A missing operation has its forms
        // replaced by 'o', which skips the calls, since there is nothing to call. The lookup runs
        // under pcall because reading an unknown name may itself raise an error.
        scripts.RunText(R"lua(
            local make = {
                n = function() return 1 end,
                b = function() return false end,
                s = function() return 'a' end,
                t = function() return {} end,
                f = function() return function() end end,
                u = function() return uint64.New(1) end,
                l = function() return int64.New(1) end,
                v = function() return Vector3.New(1, 0, 1) end,
                c = function() return Color.New(1, 1, 1, 1) end,
            }
            local function isRefusal(failure)
                return failure:find('no overload') or failure:find('invalid arguments') or failure:find('bad argument')
            end
            -- A line for each operation that is missing and each form that is refused; any other failure is the
            -- operation's answer to the values. Forms that need an object are not called.
            function refused(facade, operations)
                local lines = {}
                for name, forms in operations:gmatch('([%w_]+):(%S*)') do
                    local found, operation = pcall(function() return LuaInterfaces[facade .. 'Interface'][name] end)
                    if not found or not operation then
                        table.insert(lines, name .. ' is missing')
                        forms = 'o'
                    end
                    for form in (forms .. '|'):gmatch('(%a*)|') do
                        if not form:find('o') then
                            local arguments = {}
                            for kind in form:gmatch('.') do table.insert(arguments, make[kind]()) end
                            local ok, failure = pcall(operation, unpack(arguments))
                            if not ok and isRefusal(tostring(failure)) then
                                table.insert(lines, name .. ':' .. form .. ' ' .. tostring(failure))
                            end
                        end
                    end
                end
                return table.concat(lines, '\n')
            end)lua");
    }

    // Returns the lines that the Lua function refused collects, joined by line breaks, or an empty
    // string when there is nothing to report. Both parameters are pasted into a chunk of Lua: the
    // facade stands between single quotes and the operations between long brackets, which lets
    // them span lines. So the facade must contain no quote and the operations no "]]". The facade
    // is given without its ending, since the script appends "Interface" to it: "Base" leads to
    // LuaInterfaces.BaseInterface.
    std::string Refused(const std::string& facade, const std::string& operations) {
        return scripts.RunText("return refused('" + facade + "', [[" + operations + "]])").at(0).ToText();
    }

    // As a member it is constructed after the base TestWorld but before the constructor's body
    // runs, and it is destroyed before TestWorld is.
    TempStorage storage;
};

} // namespace

// The two expectations before the loop test the check itself, with one call that must be refused
// and one name that must be missing. Without them a change in the wording of the binding's errors
// could go unnoticed: isRefusal would match nothing, refused would return empty strings, and the
// loop would pass whatever the operations take.
TEST_F(FacadeForms, EveryOperationTakesEachOfItsForms) {
    // The character has to be in the world before the calls are made. After a login alone some
    // operations have no main player to ask, as AnswerWithoutAMainPlayer in PlayerFacadesTest
    // shows, where GetMainPlayerName ends in an error.
    Login();
    StopListening();
    Enter();
    // GetWeek takes two numbers, so a single table must be refused. The call raises an error, its
    // text matches one of the three patterns in isRefusal, and a line such as "GetWeek:t" followed
    // by the error comes back.
    EXPECT_NE(Refused("Base", "GetWeek:t"), "");
    // Takes the other way to a line: the lookup yields no operation, "NoSuchOperation is missing"
    // is noted, and the empty form after the colon is not called.
    EXPECT_NE(Refused("Base", "NoSuchOperation:"), "");
    // Each facade has its own expectation, so one that fails does not keep the later ones from
    // being checked, and the failure shows the facade's name beside the faulty lines. The order of
    // kForms matters here, because the operations really run: Stage has ChangeStage, CharLogout
    // and Stop, and facades placed after it would be called without the world that Enter prepared.
    for (const auto& [facade, operations] : kForms) EXPECT_EQ(Refused(facade, operations), "") << facade;
}
