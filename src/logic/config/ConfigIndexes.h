#pragma once

#include "logic/config/LogicClientConfig.h"
#include "logic/config/StringChecker.h"

#include <array>
#include <unordered_set>

namespace ClientLogic {

inline constexpr std::uint32_t invalidId = 0xFFFFFFFF;

/// What the builders of the store fill, and its look-ups read. Only the store's own source files include this. What one
/// builder fills alone stands in a struct, which it starts by emptying.
struct LogicClientConfig::Indexes {
    template<class K, class V>
    using Hash = std::unordered_map<K, V>;
    template<class V>
    using ByText = std::unordered_map<std::string, V, base::detail::KeyHash<std::string>, std::equal_to<>>;

    /// Two numbers as one key.
    static std::uint64_t Pair(std::int32_t first, std::int32_t second) {
        return static_cast<std::uint32_t>(first) | std::uint64_t{static_cast<std::uint32_t>(second)} << 32;
    }
    static std::uint16_t BytePair(std::uint8_t low, std::uint8_t high) {
        return static_cast<std::uint16_t>(low | high << 8);
    }
    /// The value of a key, or null.
    template<class M, class K>
    static const typename M::mapped_type* Find(const M& map, const K& key) {
        const auto found = map.find(key);
        return found == map.end() ? nullptr : &found->second;
    }
    /// The value of a key, or what stands for none.
    template<class M, class K>
    static typename M::mapped_type Get(const M& map, const K& key, typename M::mapped_type none = {}) {
        const auto* value = Find(map, key);
        return value ? *value : none;
    }
    /// Files each row under two of its columns; of several rows with the same pair the last one stays.
    static bool LoadPairs(const TablePtr& table, const char* first, const char* second,
                          Hash<std::uint64_t, RowPtr>& index) {
        if (!table) return false;
        index.clear();
        for (const RowPtr& row : table->AllData()) index[Pair(row->GetInt(first, -1), row->GetInt(second, -1))] = row;
        return true;
    }

    struct Items {
        Hash<std::int32_t, IDList> m_CdIDToItemID;
        Hash<std::uint32_t, IntList> m_CdIDByItemID;
        Hash<std::uint64_t, std::uint32_t> m_ItemGroupList; // series and quality
        IDList m_ExtpropCostItemList, m_SpiritMaterialList, m_SpiritExtpropMaterialList;
    } items;

    struct StarUp {
        Hash<std::uint64_t, RowPtr> rows; // quality and star
        std::array<std::uint8_t, 7> maxStar{};

        bool Load(const TablePtr& table);
        RowPtr Find(std::uint8_t quality, std::uint8_t star) const { return Get(rows, Pair(quality, star)); }
        std::uint8_t MaxStar(std::uint8_t quality) const { return quality < maxStar.size() ? maxStar[quality] : 0; }
    };
    StarUp m_EquipStarupList, m_HorseEquipStarupList;
    Hash<std::uint64_t, RowPtr> m_EquipRandPropConfList; // id and role
    Hash<std::uint64_t, RowPtr> m_EquipSuitList;         // slot and level
    Hash<std::uint64_t, RowPtr> m_SuitIntensifyList;     // level and number of pieces

    /// By group and quality. A row's place in its list is its star.
    struct StarLists {
        Hash<std::int32_t, Hash<std::int32_t, RowList>> groups;

        void Load(const TablePtr& table);
        const RowList* Find(std::int32_t group, std::uint8_t quality) const;
        RowPtr Find(std::int32_t group, std::uint8_t quality, std::uint8_t star) const;
    };
    struct Horses {
        StarLists m_HorseStarUpList;                                    // of fashions too
        std::array<Hash<std::uint64_t, RowList>, 5> m_HorseQualityList; // by type; group and quality
        std::array<RowPtr, 5> m_HorseSkillList;                         // the first of a type with a passive skill
    } horses;
    StarLists m_WishStarUpList;
    struct Fashions {
        Hash<std::uint8_t, Map<std::int32_t, std::shared_ptr<FashionInfo>>> m_FashionItemList; // by job
        Hash<std::int32_t, Map<std::int32_t, RowPtr>> m_FashionLevelList;
    } fashions;

    struct Spirits {
        Hash<std::int32_t, Map<std::int32_t, RowPtr>> m_SpiritList; // type, level
        Hash<std::uint64_t, std::int32_t> m_SpiritUnlockList;       // type and number of slots: the level
    } spirits;
    Hash<std::int32_t, Map<std::int32_t, Map<std::uint8_t, RowPtr>>> m_PropertyShowList; // group, property, quality
    Map<std::int32_t, float> m_FightingFactorList;
    struct Shops {
        Hash<std::int32_t, RowPtr> m_ShopConfList;
        Hash<std::int32_t, RowList> m_ShopItemConfList;
        Hash<std::uint8_t, RowList> m_RandShopConfList;
        std::vector<std::uint8_t> m_RandShopList;
    } shops;

    Hash<std::uint64_t, RowPtr> m_GuildBuildList;                      // type and level
    Map<std::int32_t, Hash<std::int32_t, RowPtr>> m_GuildPropConfList; // group, level
    Hash<std::uint64_t, RowPtr> m_PlayerList;                          // role and branch
    std::array<RowList, 7> m_DailyQuestList;                           // by day
    struct Levels {
        Hash<std::int32_t, std::int32_t> m_CampTitleList;                 // the honour that a title needs
        Hash<std::uint64_t, std::int32_t> m_EquipBoxStarRandPropConfList; // level and box: a random property
        std::int32_t m_MaxExchangeAccCostIndex = 0, m_MaxExchangeGoldCostIndex = 0;
    } levels;

    Hash<std::uint8_t, std::int32_t> m_FestivalIdList;
    struct RankReward {
        std::int32_t lastRanking;
        RowPtr row;
    };
    std::array<std::vector<RankReward>, 8> m_RankRewardList; // by type of ranking

    struct Skills {
        Hash<std::uint32_t, RowPtr> m_SkillTemplateConfListBySkillID;
        Hash<std::int32_t, IDList> m_SkillTemplateSkillList;
        Hash<std::uint32_t, std::uint32_t> m_PreSkillCollection, m_NextSkillCollection, m_FirstSkillCollection;
        Hash<std::int32_t, std::int32_t> m_RuneItemID2SkillID;
        Hash<std::uint32_t, SkillSlotPosConf> m_SkillSlotPosConfList;
        std::unordered_set<std::uint32_t> m_AllSkillInit;
        Hash<std::int32_t, Map<std::int32_t, IDList>> m_InitUsualSkillByJob; // job, branch
        // Job, branch and position.
        Hash<std::uint64_t, IDList> m_InitSkillByJobBranchPos, m_RuneSkillIDByJobBranchPos, m_RuneIDByJobBranchPos;
        IDList m_CommonSkillList;
        Hash<std::uint32_t, std::int32_t> m_SkillActionList;
    } skills;
    Hash<std::int32_t, IntList> m_CDIDSkillTemplateList;
    Hash<std::int32_t, IDList> m_CDIDBySkillIDList; // answers given before
    struct Effects {
        Hash<std::int32_t, std::uint16_t> m_EffectIDList;
        Hash<std::uint16_t, RowPtr> m_EffectConfList;
    } effects;

    struct Quests {
        Hash<std::int32_t, std::uint16_t> m_DesignIDList;
        Hash<std::int32_t, QuestList> m_NpcCanAccepQuest, m_NpcCanSubmitQuest, m_QuestByMonsterList,
            m_QuestBySpecialObjList;
        Hash<std::uint16_t, IntList> m_KillMonsterByQuestList;
    } quests;
    Hash<std::int32_t, RowList> m_NpcFunctionGroup;

    struct Paths {
        Hash<std::int32_t, RowPtr> m_PathConfList;
        Hash<std::uint64_t, RowPtr> m_PathList; // type and source
    } paths;
    struct Transmissions {
        Hash<std::int32_t, RowList> m_TransmissionMapList, m_TransmissionDoorTargetMapList;
        Hash<std::uint64_t, RowList> m_TransmissionDoorList, m_TransmissionAreaConfList; // source and target
    } transmissions;
    std::array<std::array<std::int32_t, MAX_CAMP>, MAX_CAMP> m_CampRelation{};
    Hash<std::int32_t, RowList> m_RandCopyMapConfList;

    struct GameErrors {
        ByText<RowPtr> m_GameErrorConfList;
        Hash<std::int32_t, RowPtr> m_GameErrorConfListByID;
    } gameErrors;
    std::array<bool, CHECK_NUM> hasWordRules{}; // of this store, by list
    Map<std::string, std::string> m_ReplaceNameList;
    ByText<RowPtr> m_UIResConfList;
    Hash<std::uint16_t, RowPtr> m_ClientRoleTemplateConfList; // role and sex
    Hash<std::int32_t, Map<std::int32_t, DBCPtr>> m_AnimatorState;
    Hash<std::uint16_t, PvpLevelConfig> m_PvpLevelConfigList; // rank and level
};

} // namespace ClientLogic
