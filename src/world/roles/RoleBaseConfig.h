/*
 * Describes the rows from which roles and the animations of players are set up, and the tables
 * that hold them. A row lists its members once more in Fields, which hands them one by one to a
 * visitor together with the names they are stored under. Some members go with marks that tell the
 * visitor how to treat them. Roles are found by mStaticID alone; player animations take two steps,
 * first the map's controller type and then the job.
 */
#pragma once

#include "resources/tables/ConfigResourceFinder.h"
#include "resources/tables/LocalMapConfig.h"

/// What a role is made from.
struct RoleLocalData {
    int mStaticID = 0;
    std::string mDefultName, TitleName;
    float UIScale = 0;
    std::string IconId;
    // RoleManager::CreatRole casts this to RoleType and makes a role for NPC and MONSTER alone;
    // other values give it null.
    int mRoleType = 0; // a RoleType
    std::string mHeaderPhoto;
    int mModel = 0;
    float Scale = 0; // 0 leaves the model's own
    int AnimatorRule = 0, DieRule = 0, BornRule = 0, AIRule = 0;
    // MoveSpeed goes into RoleModeData::orignMoveSpeed through SetData, so a change of body can
    // bring another speed.
    float AttackSpeed = 0, MoveSpeed = 0;
    int FootEffect = 0;
    int bornMaterial = 0; // an overlay that it wears from the start
    int HurtType = 0;
    bool BornBaTi = false, IsTarget = false, ShowHP = false, ShowName = false;
    std::vector<int> bornBuffID, AttackID, SkillID;
    int RushSkillID = 0, RollID = 0;
    bool IsBoss = false, IsStatic = false;
    // Both lists are copied into RoleModeData, so later changes to that copy leave the shared row
    // as it is.
    std::vector<int> HurtSoundNormal, HurtSoundFly;
    int ChuJueID = 0;
    std::vector<int> QTECheckID;
    std::uint32_t InitAttrID = 0;
    int InitLevel = 0; // 0: that of the map; below: attributes that no level scales
    std::string NpcTalkMsg;
    int dropRuneID = 0;
    int targetPriority = 0;
    int moveMod = 0;                            // 2: its clips move it
    std::vector<int> bindEffectID, bindPosType; // effects on its body, and their points
    // Such a role is passed over by RoleManager::ActiveMonsterRender and isn't hidden when it
    // wakes during a story either.
    bool showStory = false;                     // it stays in sight during stories
    std::string campType;
    float cutDis = 0;

    template<class V>
    void Fields(V& v) {
        // A visitor learns of a member only through its line here, so a new member needs one too.
        // The string is independent of the C++ name: renaming the member alone doesn't change what
        // the visitor is told.
        v("mStaticID", mStaticID);
        v("mDefultName", mDefultName);
        v("TitleName", TitleName);
        v("UIScale", UIScale);
        v("IconId", IconId);
        v("mRoleType", mRoleType);
        v("mHeaderPhoto", mHeaderPhoto);
        // The third argument means that a visitor must accept calls with a mark as well as calls
        // with name and value alone.
        v("mModel", mModel, ResourceMark);
        v("Scale", Scale);
        v("AnimatorRule", AnimatorRule);
        v("DieRule", DieRule);
        v("BornRule", BornRule);
        v("AIRule", AIRule);
        v("AttackSpeed", AttackSpeed);
        v("MoveSpeed", MoveSpeed);
        v("FootEffect", FootEffect);
        v("bornMaterial", bornMaterial, ResourceMark);
        v("HurtType", HurtType);
        v("BornBaTi", BornBaTi);
        v("IsTarget", IsTarget);
        v("ShowHP", ShowHP);
        v("ShowName", ShowName);
        // The vectors of this row go with StoredArray, and the scalars don't.
        v("bornBuffID", bornBuffID, base::StoredArray());
        v("AttackID", AttackID, base::StoredArray());
        v("SkillID", SkillID, base::StoredArray());
        v("RushSkillID", RushSkillID);
        v("RollID", RollID);
        v("IsBoss", IsBoss);
        v("IsStatic", IsStatic);
        v("HurtSoundNormal", HurtSoundNormal, base::StoredArray());
        v("HurtSoundFly", HurtSoundFly, base::StoredArray());
        v("ChuJueID", ChuJueID);
        v("QTECheckID", QTECheckID, base::StoredArray());
        v("InitAttrID", InitAttrID);
        v("InitLevel", InitLevel);
        v("NpcTalkMsg", NpcTalkMsg);
        v("dropRuneID", dropRuneID);
        v("targetPriority", targetPriority);
        v("moveMod", moveMod);
        v("bindEffectID", bindEffectID, base::StoredArray());
        v("bindPosType", bindPosType, base::StoredArray());
        v("showStory", showStory);
        v("campType", campType);
        v("cutDis", cutDis);
    }
};

/// The role table.
class RoleBaseConfig : public LocalListConfig<RoleBaseConfig, RoleLocalData, &RoleLocalData::mStaticID> {
public:
    // Returns a reference to the table's own container, so a caller that needs the rows beyond a
    // change of the table has to copy them.
    const auto& GetAllData() const { return data; }
    bool Contains(int key) const { return HaveData(key); }
};

/// The animations of one job on one kind of map.
struct PlayerMapInfo {
    int mapID = 0;
    int playerType = 0; // the job
    // RoleManager::GetPlayerControlerID returns this value, with 0 standing for a missing map or
    // row.
    int controllerID = 0;
    std::vector<int> qteControllerID, bossQTEID;

    template<class V>
    void Fields(V& v) {
        v("mapID", mapID);
        v("playerType", playerType);
        v("controllerID", controllerID, ResourceMark);
        // Two marks at once, so the visitor is called with four arguments here.
        v("qteControllerID", qteControllerID, base::StoredArray(), ResourceArrayMark);
        v("bossQTEID", bossQTEID, base::StoredArray());
    }
};

// Rows that share a controller type lie in one vector, and GetData searches it for the job. Load
// has an empty body, so calling it leaves data as it is.
class PlayerMapConfig : public CLocalConfig<PlayerMapConfig> {
public:
    /// Null when there is none.
    base::Shared<PlayerMapInfo> GetData(int controllerType, int playerType) const;
    static std::string GetPath();
    void Load() override {}

    std::unordered_map<int, std::vector<base::Shared<PlayerMapInfo>>> data; // by the map's controller type

    template<class V>
    void Fields(V& v) {
        // The base's fields go first, so the visitor meets data after them.
        ILocalConfig::Fields(v);
        v("data", data);
    }
};
