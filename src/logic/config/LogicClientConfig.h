#pragma once

#include "logic/config/ConfigRecords.h"
#include "logic/config/ConfigTable.h"
#include "logic/config/SourceTable.h"

#include <array>
#include <bitset>
#include <functional>

namespace ClientLogic {

class FashionInfo;
class KeyNameCollection;
struct KeyNameValues;

/// The configuration tables of the game, and the look-ups that are derived from them. Packed tables are filed as bytes
/// and converted when somebody first asks for one; a derived look-up is built when it is first used.
///
/// A missing table, row or entry is never an error. Rows, lists and maps that are missing come back as null, ids as the
/// invalid id of their type. Rows and tables may be kept (see ConfigTable.h); the lists and maps belong to the store.
class LogicClientConfig {
public:
    /// The look-ups, numbered. Several of them may share one builder.
    enum class GET_FUNC : std::uint8_t {
        GetCDIDSkillTemplateList = 0,
        GetSkillTemplateSkillList = 1,
        GetEffectID = 2,
        GetSkillSlotPosConf = 3,
        GetPvpLevelConfig = 4,
        GetEffectConf = 5,
        FirstPreSkillID = 6,
        GetPreSkill = 7,
        GetNextSkill = 8,
        GetSpiritExtpropMaterialList = 9,
        GetSpiritLevelupMaterial = 10,
        GetExtpropCostItemList = 11,
        GetItemIDByQuality = 12,
        GetRuneIDByRuneItemID = 13,
        GetItemIDByType = 14,
        GetEquipRandPropConf = 15,
        GetEquipStarRandPropConf = 16,
        GetSkillTemplateConfBySkillID = 17,
        GetAnimatorStateInfo = 18,
        GetProperShowListByQuality = 19,
        GetProperShowList = 20,
        GetProperShowConf = 21,
        GetSpiritUnlockLevel = 22,
        GetSpiritList = 23,
        PropListFighting = 24,
        GetGuildBuild = 25,
        GetClientRoleTemplateConf = 26,
        GetShopItemConf = 27,
        GetShopConf = 28,
        GetRandShopList = 29,
        GetRandShopConf = 30,
        GetFashionLevelList = 31,
        GetFashionItemByJob = 32,
        GetNpcCanAcceptQuestList = 33,
        GetNpcCanSubmitQuestList = 34,
        GetQuestGroupList = 35,
        GetQuestListByKillMonsterTemplateID = 36,
        GetKillMonsterByQuestList = 37,
        GetMonsterByQuestList = 38,
        GetSpecialObjByQuestList = 39,
        GetQuestListByMonsterTemplateID = 40,
        GetQuestListBySpecialObjID = 41,
        GetQuestByDesignID = 42,
        GetCampRelation = 43,
        GetGuildPropIDList = 44,
        GetPlayerConfig = 45,
        GetGuildPropConfig = 46,
        GetSuitIntensifyConfig = 47,
        GetEquipSuitConfig = 48,
        GetNpcServiceGroup = 49,
        GetTransmissionByMapID = 50,
        GetTransmissionDoorByAreaID = 51,
        GetTransmissionDoorTargetMapByMapID = 52,
        GetTransmissionDoorByMapID = 53,
        GetPathConfigListByType = 54,
        GetPathConfig = 55,
        GetPathConf = 56,
        HaveInitSkill = 57,
        GetInitSkillByJobBranchPos = 58,
        GetInitUsualSkillByJob = 59,
        GetNormalRuneSkillByJob = 60,
        GetRuneIDByJobBranchPos = 61,
        GetRuneSkillIDByJobBranchPos = 62,
        GetCommonSkills = 63,
        GetRandRewardList = 64,
        GetRandCopyMapList = 65,
        GetHorseMaxStar = 66,
        GetItemHorseQualityConfList = 67,
        GetHorseMaxQuality = 68,
        GetHorseStarUpConf = 69,
        GetDailyGoalConfList = 70,
        GetWishStarUpConf = 71,
        GetFestivalCarnivalId = 72,
        GetItemHorseBaseConfig = 73,
        GetMaxExchangeGoldCostCount = 74,
        GetMaxExchangeAccCostCount = 75,
        GetCampTitleUpLimit = 76,
        GetUIResConf = 77,
        GetCdIDByItemID = 78,
        GetItemIDListByCdID = 79,
        GetGameErrorConf = 80,
        GetDailyQuestList = 81,
        GetHorseEquipStarupMaxStar = 82,
        GetEquipStarupMaxStar = 83,
        GetHorseEquipStarupConf = 84,
        GetEquipStarupConf = 85,
        GetCDTimeByItemID = 86,
        GetAllHPItem = 87,
        GetReplaceName = 88,
        GetLoadStringCheckerNameTB = 89,
        GetLoadStringCheckerContentTB = 90,
        NUM = 91
    };

    template<class K, class V>
    using Map = base::OrderedMap<K, V>;
    using IDList = std::vector<std::uint32_t>;
    using IntList = std::vector<std::int32_t>;
    using QuestList = std::vector<std::uint16_t>;

    static constexpr int MAX_CAMP = 32;

    /// The store in use. Whoever outlives a CleanUp may keep the old one.
    static const std::shared_ptr<LogicClientConfig>& Instance();
    /// Replaces the store by an empty one.
    static void CleanUp();

    LogicClientConfig();
    ~LogicClientConfig();
    LogicClientConfig(const LogicClientConfig&) = delete;
    LogicClientConfig& operator=(const LogicClientConfig&) = delete;

    // The value pools. They have to be there before the first row is read.
    void SetStringData(std::vector<std::string> list);
    void SetIntData(std::vector<std::int32_t> list);
    std::int32_t GetInt(std::int32_t index, std::int32_t defaultValue) const;
    ConfigText GetString(std::int32_t index) const;
    /// The place of a value in its pool, where it is added if need be.
    std::int32_t TryAddIntData(std::int32_t value);
    std::int32_t TryAddStringData(ConfigText value);
    void ClearTempData();

    // Tables, by name or by the name's hash.
    /// Files the packed bytes of a table; the first table of a name stays. Without bytes the table is reported missing.
    void AddSourceTable(const std::string& name, std::string data);
    /// Told of each table whose file is missing, too large or damaged: its name, and what is wrong. The table then
    /// counts as missing. The boot sets it.
    std::function<void(const std::string& name, const std::string& problem)> HandleTableError;
    /// Reads a packed table that is not filed: the index of the others. Null for anything else.
    TablePtr ReadTable(std::string_view data);
    /// Takes the object that such a file held. Null for anything but a table.
    TablePtr AdoptTable(const base::Variant& root) const;
    TablePtr GetTable(std::string_view name);
    TablePtr GetTable(std::int32_t type);
    TablePtr GetConfigTable(std::string_view configName) { return GetTable(configName); }
    RowPtr GetRow(std::string_view tableName, std::int32_t key);
    SourceTable* GetSourceTable(std::string_view name);
    SourceTable* GetSourceTable(std::int32_t type);
    /// Converts a packed table ahead of its first use.
    void ConvertSourceTable(std::string_view name);
    void ConvertSourceTable(std::int32_t type);
    void RemoveTable(std::string_view name);
    /// Brings intKeyName and stringKeyName up to date with the packed tables.
    void InitIntKey();

    static std::int32_t LocalStringConvert(std::string_view text);
    /// Gives the ids of columns, and of text keys that a table turns into numbers. It is set before the first table.
    std::function<std::int32_t(std::string_view)> HandleConvertStringKey = LocalStringConvert;

    std::vector<std::int32_t> intKeyName; // the known tables: ids and names, side by side
    std::vector<std::string> stringKeyName;
    Map<std::string, TablePtr> tableCollection; // null: there is no such table
    bool IsRemoveTable = true;                  // drop tables that only feed a look-up

    // Building the derived look-ups.
    /// Builds what a look-up reads, unless that was done before.
    void TryInitGetFunc(GET_FUNC func);
    /// Builds every look-up now. Without `allowGameInit` those that have content keep it.
    void OnHandleAllTable(bool allowGameInit);

    // Development: tables from text files below a folder.
    /// Reads all tables and builds every look-up.
    void Init(const std::string& path);
    std::optional<Map<std::string, TablePtr>> LoadAllTable(const std::string& relativePath);
    std::array<TablePtr, 2> LoadConstTable(const std::string& relativePath);
    /// `convert` turns text keys into numbers; `leftOut` names columns that the table does without.
    TablePtr LoadTable(const std::string& tableName, const std::string& tablePath, bool allowRepeatKey,
                       const KeyNameCollection* names, const std::string& lineKey,
                       const std::function<std::int32_t(std::string_view)>& convert,
                       const std::vector<std::string>& leftOut);
    bool IsReadPack = true;
    TablePtr MainTable; // the table of tables
    Map<std::string, std::vector<Common::ConfigBase::ValueInfo>> TableColList;

    /// What chat shows after the length of a voice message; none when it is empty.
    std::optional<std::string> VoiceString() const;
    void SetVoiceString(std::string text) { m_VoiceString = std::move(text); }

    // Items.
    RowPtr GetItemConfig(std::uint32_t itemId);
    const IDList* GetItemIDListByCdID(std::int32_t cdId);
    const IntList* GetCdIDByItemID(std::uint32_t itemId);
    /// The item of the same series in another quality.
    std::uint32_t GetItemIDByQuality(std::uint32_t itemId, std::uint8_t quality);
    const IDList& GetExtpropCostItemList();
    const IDList& GetSpiritLevelupMaterial();
    const IDList& GetSpiritExtpropMaterialList();
    /// 255 stands for any type. Goes through all items.
    RowList GetItemListByType(std::uint8_t type, std::uint8_t subType1, std::uint8_t subType2);
    /// The first item of the types; 255 stands for any subtype, but as the type for itself.
    std::uint32_t GetItemIDByType(std::uint8_t type, std::uint8_t subType1, std::uint8_t subType2);
    /// The model that an item shows at a point of the body; at -1 its first one.
    std::int32_t GetVisualItemModel(std::uint32_t itemId, std::int32_t armPoint);
    std::int32_t GetRuneIDByRuneItemID(std::int32_t itemId);
    RowPtr GetLotteryConf(std::int32_t id);
    TablePtr GetGambTB() { return GetTable("Gamb"); }
    TablePtr GetItemRuleTB() { return GetTable("ItemRule"); }
    TablePtr GetCurrencyTB() { return GetTable("Currency"); }

    // Equipment.
    RowPtr GetEquipStarupConf(std::uint8_t quality, std::uint8_t star);
    RowPtr GetHorseEquipStarupConf(std::uint8_t quality, std::uint8_t star);
    std::uint8_t GetEquipStarupMaxStar(std::uint8_t quality);
    std::uint8_t GetHorseEquipStarupMaxStar(std::uint8_t quality);
    RowPtr GetEquipRandPropConf(std::int32_t id, std::uint8_t role);
    RowPtr GetEquipStarRandPropConf(std::int32_t starLevel, std::int32_t boxIndex, std::uint8_t role);
    RowPtr GetEquipSuitConfig(std::int32_t slot, std::int32_t level);
    RowPtr GetSuitIntensifyConfig(std::int32_t level, std::int32_t num);
    TablePtr GetHorseEquipStarupTB() { return GetTable("HorseEquipStarUp"); }
    TablePtr GetEquipRandPropTB() { return GetTable("EquipRandProp"); }
    TablePtr GetEquipSuitTB() { return GetTable("Suit"); }
    TablePtr GetSuitIntensifyTB() { return GetTable("SuitIntensify"); }

    // Mounts, fashion and wishes.
    RowPtr GetHorseStarUpConf(std::int32_t group, std::uint8_t quality, std::uint8_t star);
    RowPtr GetHorseStarUpConf(std::int32_t horseId, std::uint8_t star);
    std::int32_t GetHorseMaxStar(std::int32_t group, std::uint8_t quality);
    std::int32_t GetHorseMaxStar(std::int32_t horseId);
    std::int32_t GetHorseMaxQuality(std::int32_t horseId);
    const RowList* GetItemHorseQualityConfList(std::int32_t group, std::uint8_t horseType, std::uint8_t quality);
    RowPtr GetItemHorseBaseConfig(std::uint8_t horseType);
    std::int32_t GetItemHorseGroupID(std::int32_t horseId);
    std::uint8_t GetItemHorseQuality(std::int32_t horseId);
    /// By fashion id.
    const Map<std::int32_t, std::shared_ptr<FashionInfo>>* GetFashionItemByJob(std::uint8_t job);
    /// By level.
    const Map<std::int32_t, RowPtr>* GetFashionLevelList(std::int32_t fashionId);
    RowPtr GetWishStarUpConf(std::int32_t group, std::uint8_t quality, std::uint8_t star);
    RowPtr GetWishStarUpConf(std::int32_t wishId, std::uint8_t star);
    TablePtr GetItemHorseTB() { return GetTable("ItemHorse"); }
    TablePtr GetItemFashionTB() { return GetTable("ItemFashion"); }
    TablePtr GetItemFashionIntensifyTB() { return GetTable("ItemFashionIntensify"); }
    TablePtr GetItemFashionStarUpTB() { return GetTable("ItemFashionStarUp"); }
    TablePtr GetWishTB() { return GetTable("Wish"); }
    TablePtr GetWishStarUpTB() { return GetTable("WishStarUp"); }
    TablePtr GetItemHorseStarUpTB(ConfigText key);

    // Spirits, property display, fighting power and shops.
    /// By level.
    const Map<std::int32_t, RowPtr>* GetSpiritList(std::int32_t type);
    RowPtr GetSpiritConf(std::int32_t type, std::int32_t level);
    std::int32_t GetSpiritUnlockLevel(std::int32_t type, std::int32_t num);
    RowPtr GetProperShowConf(std::int32_t group, std::uint8_t quality, std::int32_t propId);
    /// By quality.
    const Map<std::uint8_t, RowPtr>* GetProperShowList(std::int32_t group, std::int32_t propId);
    /// By property; none when there is no such group.
    std::optional<Map<std::int32_t, RowPtr>> GetProperShowListByQuality(std::int32_t group, std::int32_t quality);
    /// The fighting power of property values.
    std::int32_t PropListFighting(const Map<std::int32_t, std::int32_t>& props);
    RowPtr GetShopConf(std::int32_t id);
    const RowList* GetShopItemConf(std::int32_t itemId);
    const RowList* GetRandShopConf(std::uint8_t shopType);
    RowPtr GetFirstRandShopConf(std::uint8_t shopType);
    const std::vector<std::uint8_t>& GetRandShopList();
    TablePtr GetSpiritTB() { return GetTable("Spirit"); }
    TablePtr GetSpiritHeartTB() { return GetTable("SpiritHeart"); }
    TablePtr GetPropertyShowTB() { return GetTable("PropertyShow"); }
    TablePtr GetShopTB() { return GetTable("Shop"); }
    TablePtr GetRandShopTB() { return GetTable("RandShop"); }

    // Guild, levels, players.
    RowPtr GetGuildBuild(std::uint16_t buildType, std::uint16_t level);
    RowPtr GetGuildPropConfig(std::int32_t group, std::int32_t level);
    IntList GetGuildPropIDList();
    RowPtr GetLevelConfig(std::uint32_t level);
    /// The honour that a camp title needs; -1 for an unknown title.
    std::int32_t GetCampTitleUpLimit(std::int32_t titleId);
    std::int32_t GetMaxExchangeAccCostCount();
    std::int32_t GetMaxExchangeGoldCostCount();
    RowPtr GetPlayerConfig(std::int32_t role, std::int32_t branch);
    RowPtr GetVipDataByVipLevel(std::int32_t vipLevel);
    TablePtr GetGuildPropTB() { return GetTable("GuildProp"); }
    TablePtr GetGuildPowerTB() { return GetTable("GuildPower"); }
    TablePtr GetLevelTB() { return GetTable("Level"); }
    TablePtr GetPlayerTB() { return GetTable("Player"); }
    TablePtr GetDailyGrowTB() { return GetTable("DailyGrow"); }
    TablePtr GetVipTB() { return GetTable("Vip"); }
    TablePtr GetSignTB() { return GetTable("Sign"); }
    TablePtr GetChargeTB() { return GetTable("Charge"); }
    TablePtr GetTitleTB() { return GetTable("Title"); }

    // Activities.
    std::int32_t GetFestivalCarnivalId(std::uint8_t festivalType);
    RowPtr GetCarnivalConf(std::int32_t carnivalId);
    RowPtr GetRetrieveConf(std::int32_t retrieveId);
    /// What a place in a ranking earns.
    RowPtr GetRandRewardList(std::int32_t rankType, std::int32_t ranking);
    TablePtr GetCarnivalTB() { return GetTable("Carnival"); }
    TablePtr GetDailyGoal() { return GetTable("DailyGoal"); }
    TablePtr GetRetrieveTB() { return GetTable("Retrieve"); }

    // Skills.
    RowPtr GetSkillConf(std::uint32_t skillId);
    RowPtr GetSkillTemplateConf(std::int32_t templateId);
    RowPtr GetSkillTemplateConfBySkillID(std::uint32_t skillId);
    const IDList* GetSkillTemplateSkillList(std::int32_t templateId);
    std::uint32_t GetPreSkill(std::uint32_t skillId, std::uint32_t defaultId);
    std::uint32_t GetNextSkill(std::uint32_t skillId, std::uint32_t defaultId);
    /// The first skill of the chain that a skill belongs to, as noted when the tables were read.
    std::uint32_t FirstPreSkillID(std::uint32_t skillId);
    /// The first skill of the chain, found by going back from skill to skill.
    std::uint32_t FirstPreSkill(std::uint32_t skillId);
    /// The skill to use when the player asks for one after another.
    std::uint32_t LoadUseSkillID(std::uint32_t skillId, std::uint32_t lastSkillId);
    static std::uint8_t SKILL_POS_TO_SLOT_POS(std::int32_t branch, std::int32_t pos);
    const SkillSlotPosConf* GetSkillSlotPosConf(std::uint32_t skillId);
    std::int32_t GetSkillActionBySkillID(std::uint32_t skillId);
    const IDList& GetCommonSkills();
    bool HaveInitSkill(std::uint32_t skillId);
    /// By branch.
    const Map<std::int32_t, IDList>* GetInitUsualSkillByJob(std::int32_t job);
    const IDList* GetInitSkillByJobBranchPos(std::int32_t job, std::uint8_t branch, std::uint8_t pos);
    const IDList* GetRuneSkillIDByJobBranchPos(std::int32_t job, std::uint8_t branch, std::uint8_t pos);
    const IDList* GetRuneIDByJobBranchPos(std::int32_t job, std::uint8_t branch, std::uint8_t pos);
    const IntList* GetCDIDSkillTemplateList(std::int32_t cdId);
    const IDList* GetCDIDSkillList(std::int32_t cdId);
    std::int32_t GetCDIDBySkillID(std::uint32_t skillId);
    TablePtr GetSkillTB() { return GetTable("Skill"); }
    TablePtr GetSkillTB2() { return GetTable("Skill2"); }

    // Effects.
    std::uint16_t GetEffectID(std::int32_t effectTableId);
    RowPtr GetEffectConf(std::uint16_t effectId);
    TablePtr GetEffectTB() { return GetTable("Effect"); }
    TablePtr GetEffectTB2() { return GetTable("Effect2"); }

    // Quests and the services of NPCs.
    std::uint16_t GetQuestByDesignID(std::int32_t designId);
    const QuestList* GetNpcCanAcceptQuestList(std::int32_t npcTemplateId);
    const QuestList* GetNpcCanSubmitQuestList(std::int32_t npcTemplateId);
    const QuestList* GetQuestListByMonsterTemplateID(std::int32_t monsterId);
    const QuestList* GetQuestListBySpecialObjID(std::int32_t specialTemplateId);
    /// The monsters that a quest asks to kill.
    const IntList* GetKillMonsterByQuestList(std::uint16_t questId);
    /// The growth tasks of a day, 0 to 6.
    const RowList* GetDailyQuestList(std::int32_t day);
    const RowList* GetNpcServiceGroup(std::int32_t npcGroupId);
    QuestList DailyQuestList; // quests that come back every day; filled with the other quest look-ups
    TablePtr GetQuestTB() { return GetTable("Quest"); }
    TablePtr GetNpcServiceTB() { return GetTable("NPCService"); }

    // Paths, transmissions, camps and maps.
    RowPtr GetPathConf(std::int32_t pathId);
    RowPtr GetPathConfig(std::int32_t type, std::int32_t sourceId);
    RowPtr PathConfigByMonsterTemplate(std::int32_t templateId) { return GetPathConfig(1, templateId); }
    RowPtr PathConfigBySpecialObjTemplate(std::int32_t templateId) { return GetPathConfig(3, templateId); }
    RowPtr PathConfigByScenario(std::int32_t scenarioId) { return GetPathConfig(4, scenarioId); }
    const RowList* GetTransmissionByMapID(std::int32_t srcMapId);
    const RowList* GetTransmissionDoorTargetMapByMapID(std::int32_t destMapId);
    const RowList* GetTransmissionDoorByMapID(std::int32_t srcMapId, std::int32_t destMapId);
    const RowList* GetTransmissionDoorByAreaID(std::int32_t srcAreaId, std::int32_t destAreaId);
    RowPtr GetTransmissionAreaConfig(std::int32_t srcAreaId, std::int32_t destAreaId, std::int32_t campId);
    /// An empty list admits every camp.
    static bool TransmissionCheckCamp(const DBCList& campList, std::int32_t campId);
    CAMP_RELATION_TYPE GetCampRelation(std::int32_t campId1, std::int32_t campId2);
    /// The map whose ground a map uses.
    std::uint16_t GetParentMapID(std::uint16_t mapId);
    const RowList* GetRandCopyMapList(std::int32_t id);
    RowPtr GetRandCopyMapConf(std::int32_t id, std::uint16_t level, std::uint16_t campId);
    RowPtr GetMonsterConf(std::int32_t templateId);
    RowPtr GetSpecialObjConf(std::int32_t templateId);
    TablePtr GetPathTB() { return GetTable("Path"); }
    TablePtr GetTransmissionTB() { return GetTable("Transmission"); }
    TablePtr GetCampTB() { return GetTable("Camp"); }
    TablePtr GetSceneTB() { return GetTable("Scene"); }
    TablePtr GetRandCopyMap() { return GetTable("RandCopyMap"); }
    TablePtr GetMonsterTB() { return GetTable("Monster"); }
    TablePtr GetRobotTB() { return GetTable("Robot"); }
    TablePtr GetSpecialObjTB() { return GetTable("SpecialObj"); }
    TablePtr GetCollectObjTB() { return GetTable("CollectObj"); }
    TablePtr GetAreaTriggerTB() { return GetTable("AreaTrigger"); }
    TablePtr GetMoveActionTB() { return GetTable("MoveAction"); }

    // Error texts, word rules, names and what else is looked up by name.
    RowPtr GetGameErrorConf(std::string_view key);
    RowPtr GetGameErrorConf(std::int32_t key);
    /// Hands the word filter its rules, once.
    void InitCheckerString();
    /// Replaces the prefix of a name that the table lists, by the given text or else by the table's.
    std::string ReplaceName(std::string_view name, ConfigText replaceStr);
    /// The way back.
    std::string ReplaceNameValue(std::string_view name, ConfigText replaceStr);
    RowPtr GetUIResConf(std::string_view name);
    RowPtr GetClientRoleTemplateConf(std::uint8_t roleType, std::uint8_t sex);
    RowPtr GetClientRoleTemplateConf(std::uint8_t role);
    /// By the hash of the state's name.
    const Map<std::int32_t, DBCPtr>* GetAnimatorStateInfo(std::int32_t id);
    const PvpLevelConfig* GetPvpLevelConfig(std::uint8_t pvpRank, std::uint8_t pvpLevel);
    TablePtr GetReplaceNameTB() { return GetTable("ReplaceName"); }
    TablePtr GetUIResTB() { return GetTable("UIRes"); }
    TablePtr GetPvpLevelTB() { return GetTable("PvpLevel"); }

private:
    struct Builder;
    struct Indexes; // what the builders fill; see ConfigIndexes.h
    static const std::vector<Builder>& Builders();

    /// As many rows as the table has keys, which is all that some look-ups take in.
    static std::span<const RowPtr> CountedRows(const TablePtr& table);
    TablePtr FileTable(SourceTable& source);
    void ReportTable(const std::string& name, const std::string& problem) const;

    void Build(std::size_t builder);
    // The builders. False: their main table isn't there. Those that lack a table run again once another has been filed.
    bool OnLoadSkillTemplate();
    bool OnLoadSkill();
    bool OnLoadEffect();
    bool OnLoadStringCheckerNameTB();
    bool OnLoadStringCheckerContentTB();
    bool OnLoadNpcService();
    bool OnLoadPath();
    bool OnLoadTransmission();
    bool OnLoadCamp();
    bool OnLoadQuest();
    bool OnLoadGameError();
    bool OnLoadFashion();
    bool OnLoadShop();
    bool OnLoadItem();
    bool OnLoadEquipStarup();
    bool OnLoadHorseEquipStarup();
    bool OnLoadPvpLevelConfig();
    bool OnLoadClientRoleTemplate();
    bool OnLoadAnimatorState();
    bool OnLoadSpirit();
    bool OnLoadPropertyShow();
    bool OnLoadFighting();
    bool OnLoadGuildBuild();
    bool OnLoadUIRes();
    bool OnLoadRandCopyMap();
    bool OnLoadRank();
    bool OnLoadHorse();
    bool OnLoadEquipRandProp();
    bool OnLoadLevel();
    bool OnLoadDailyGrow();
    bool OnLoadGuildProp();
    bool OnLoadPlayer();
    bool OnLoadSuitIntensify();
    bool OnLoadEquipSuit();
    bool OnLoadFestivalCarnival();
    bool OnLoadWishStarUp();
    bool OnLoadReplaceName();
    void LoadParseSkill(const RowPtr& row);
    bool LoadWordRules(int checkType, std::string_view tableName);
    static std::uint64_t DoorKey(std::int32_t srcMapId, std::int32_t destMapId);
    static bool IsCamp(std::int32_t id) { return id >= 0 && id < MAX_CAMP; }

    std::shared_ptr<Common::ConfigBase::ConfigPools> m_Pools;
    // Values to places in the pools, while these grow.
    std::unordered_map<std::int32_t, std::int32_t> m_IntDataIndex;
    std::unordered_map<std::string, std::int32_t, base::detail::KeyHash<std::string>, std::equal_to<>>
        m_StringDataIndex;
    std::string m_VoiceString;
    Map<std::int32_t, SourceTable> m_SourceTableCollection;
    std::unordered_map<std::int32_t, TablePtr> tableCollectionIntKey;
    std::bitset<64> m_Tried, m_Built, m_Running, m_Lacking; // by builder
    bool IsAllowInitGameTable = true;
    std::unique_ptr<Indexes> m_Index;
};

inline LogicClientConfig& Config() { return *LogicClientConfig::Instance(); }

} // namespace ClientLogic
