/*
 * Throws random acts into a fight in the crypt and looks for what outlasts them. The constructor
 * adds rows to the sample's tables before Install, so that the stories, buffs, duels, minds and
 * casts exist which the acts call by number. The test plays one fight undisturbed and keeps
 * snapshots: Calm from pauses in the fight, Rest from the victory and from home. Then it plays
 * chains of acts, ends those still open and lets PlayToTheEnd take such snapshots again and return
 * the differences as lines. Acts and game draw from generators seeded by seed and chain.
 */
#include "base/Format.h"
#include "base/Random.h"
#include "base/Text.h"
#include "client/Rest.h"
#include "client/SampleTest.h"
#include "common/framework/EventManager.h"
#include "guide/WizardOperationBase.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/WorldAccess.h"
#include "support/base/Seed.h"
#include "support/game/Fight.h"
#include "support/game/Traces.h"
#include "world/ai/AiStateMachine.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RolePartner.h"

namespace {

using sample::Realm;
using sample::Station;

/// Beginnings of differences between two fights that count for nothing.
constexpr const char* OfTheFight[] = {
    "Main/Canvas/MiddleUI/HudPanel/Health", "role at", "role's health", "camera at", "camera's angle", "skill 3"};

constexpr int Skeleton = 11, Archer = 12, Warden = 13, Mule = 14, Pet = 15;
// The numbers serve twice: as z coordinates of places in the two rooms and as the base of ids,
// such as 14000 for the first cast of a monster in the guard room. They must stay far enough apart
// that the rows of one room don't run into the other's: duels take 14 to 17 and 34 to 37.
constexpr int GuardRoom = 14, ThroneRoom = 34; // how far north
constexpr const char* Duels[] = {"QTEBoss1000", "QTEBoss1001", "QTEBoss1003", "QTEBoss1004"};

// A skill or a mind to be added to the tables. The script names both its scriptType and, with Data
// behind it, its class; the row holds the remaining fields without the braces around them.
struct Cast {
    const char* script;
    std::string row; // "PLACE" is one in the room
};
std::string Stages(int stages, int hits, const char* more) { return Fight::Stages(stages, hits, more); }

const Cast CastsOfMonsters[] = {
    {"SkillZuanDi", R"("zuandiAction": "attack", "zuanchuAction": "attack", "totalTime": 1, "positions": ["PLACE"])"},
    {"SkillSkyBlink",
     R"("blinkAni": "attack", "blinkEffect": 3001, "blinkStartTime": 0.3, "dispearTime": 0.5, "blinkPos": ["PLACE"])"},
    {"SkillJiaoHuanShan", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90, "harm": 5,
        "firstAnimation": "attack", "slowAreaEffect": 3003, "slowAreaStayTime": 1, "blinkAnimation": "attack",
        "blinkTime": 0.5, "blinkStayTime": 0.5, "blinkEffect": 3001, "blinkToTargetDis": 1)"},
    {"SkillFlame", R"("LiftUpClipName": "attack", "LiftUpEffectID": 3003, "IdleClipName": "idle", "IdleTime": 0.2,
        "FlameEffectID": 3003, "WaitFlameTime": 0.2, "FlameDistance": 3, "RotateSpeed": 360, "MinFlameTime": 0.6,
        "MaxFlameTime": 2, "FindRadius": 6, "FindAngle": 60, "HarmInterval": 0.5)"},
    {"SkillSkyCallMonster",
     R"("animation": "attack", "callRoleID": 11, "callEffectID": 3001, "callPos": [{"_x": 1}, {"_x": -1}])"},
    {"SkillKuangNuChongZhuang", Stages(1, 1, R"("totalTime": 2, "length": 4, "harmCount": 4, "attackRange": [1],
        "dragRoleBuffID": 204, "hitBackTime": 0.2)")},
    {"SkillNuHouZhenJi",
     Stages(3, 3, R"("hitTimes": 3, "fireTime": [0.4, 0.4, 0.4], "areaID": 2, "cycloneBuffID": 203)")},
    {"SkillHeJi", Stages(2, 2, R"("fireTimes": [0.2, 0.4, 0.4, 0.6], "harmRadius": 1, "waitTime": 0.5, "buffID": 1)")},
    {"SkillFuHuo", Stages(1, 1, R"("radius": 8, "HPper": 0.5, "delayTime": 0.3, "cureEffectID": 3003)")},
    {"SkillZiBao", Stages(1, 1, R"("radius": 3, "explodeEffectID": 3001, "waitEffectID": 3003, "waitTime": 1)")},
    {"SkillZhouShu", Stages(1, 1, R"("bulletID": 1, "firePointOffset": {"_y": 0.5}, "monsterID": 11, "distance": -2,
        "lifeTime": 3, "effectID": 3003)")},
    {"SkillMonsterZhaoHuan", Stages(1, 1, R"("callID": 11, "callPos": ["PLACE"], "callAngle": [{}])")},
    {"SkillSWLZTiaoYue", Stages(5, 1, R"("animationName": ["attack", "attack", "run", "run", "attack"],
        "jumpHeight": 2, "areaID": 21, "buffID": 1, "warningEffectID": 3001)")},
    {"SkillSWLZHeiAnZhuanHua", Stages(1, 1, R"("animationName": ["xuanyun"], "stayTime": 2, "stayPoint": "PLACE",
        "runSpeed": 10, "line": 23, "overEffect": 3001, "connectRoleID": 11)")},
    {"SkillSiWangQiShi", Stages(1, 1, R"("totalTime": 2, "fireTime": 0.3, "monsterNums": 3, "monsterId": 11,
        "distance": 2, "delayTime": 0.1, "deceleBuffID": 205)")},
    {"SkillHuoYanLuJing", Stages(3, 2, R"("tpPoint": ["PLACE"], "rushPoint": ["PLACE"], "flashEffectIDs": [3001, 3001],
        "disappearTime": 0.5, "rushStart": 0.1, "rushEnd": 0.6, "roadEffectID": 3003, "width": 4, "totalTime": 2,
        "harmTime": 1)")},
    {"SkillWeiJingTiaoYue", Stages(2, 2, R"("speed": 20, "effectID": 3001, "areaID": 21, "harmBuff": [1],
        "friendlyBuff": [0], "harmAreaID": 2)")},
    {"SkillSWLZRunThenRush", Stages(4, 2, R"("rushMaxTime": 1, "rotateTargetSpeed": 90, "runAni": "run", "runSpeed": 10,
        "targetPos": "PLACE")")},
    {"SkillStrongCollision", R"("aniName": "attack", "aniStrong": "run", "aniAttack": "attack", "warningTime": 0.5,
        "chargeDisdent": 6, "chargeSpeed": 10, "hurt": 5)"},
    {"SkillArsonfeast", R"("ContinusTime": 2.3, "MoveSpeed": 5, "moveAnimName": "run", "idleAnimName": "idle",
        "effectID": 3003, "loseDist": 1, "findRadius": 2, "findAngle": 90, "harmInterval": 0.5)"},
    {"SkillJumpToPoint", Stages(4, 1, R"("targetPos": "PLACE", "height": 2)")},
    {"SkillZhongYa",
     R"("readAni": "attack", "startAni": "attack", "loopAni": "run", "endAni": "attack", "rushLength": 3,
        "areaID": 2)"},
    {"SkillFuHuaZhiYuan", Stages(3, 1, R"("totalTimes": 2, "fireTime": 0.2, "ActionT": 0.5, "pentuEffectID": 3001,
        "areaRadius": 1, "bloodEffectID": 3003, "horizontalSpeed": 4, "gravity": 10, "yujingEffectID": 3003,
        "boomEffectID": 3001, "zuandiAction": "attack", "zuanchuAction": "attack", "totalTime": 0.5,
        "positions": ["PLACE", "PLACE"])")},
    {"SkillRushForward", R"("rushAnimation": "attack", "harmRange": 1, "rushLength": 4, "startRushTime": 0.1,
        "endRushTime": 0.7, "buffAddTime": 0.5, "buffID": 103)"},
    {"SkillZhongFuTouZhi", Stages(1, 1, R"("effectID": 3003, "luodiEffectID": 3001, "flyTime": 0.5,
        "aniLength": [0.8, 0.6], "shakeTime": 0.1, "moveLength": 5, "moveWidth": 2, "fireTime": [0.2, 0.3],
        "effectAni": ["out", "back"])")},
    {"SkillSplit", Stages(1, 1, R"("boomeffectID": 3001, "collapsarAreaID": 2, "boomdelayTimer": 0.3, "bulletID": 24,
        "bulletdelayTimer": 0.1, "bulletCount": 2, "monsterID": 11, "areaRadius": 6, "totalTimer": 3,
        "neweffectID": 3003)")},
};
// These get groups of their own, one above those of the monsters: 15 for the guard room and 35 for
// the throne room.
const Cast CastsOfThePlayer[] = {
    {"SkillWangZheFuShen", Stages(1, 1, R"("totalTime": 3, "monsterId": 11, "effectID": 3001, "buffID": 103)")},
    {"SkillGuiYingDaJiJinGu", Stages(1, 1, R"("rushAction": "attack", "backAction": "attack", "rushEffectTime": 0.3,
        "backEffectTime": 0.3, "endRushTime": 0.5, "endBackTime": 0.5, "maxLength": 5, "rushLength": 2,
        "stopTime": 0.1, "rushTimes": 2, "effectLifeTime": 0.4, "harmTimes": 2, "radius": 3, "chuanciEffectID": 3003,
        "jinguEffectID": 3003, "jinguTime": 3)")},
    {"SkillGaoNengSheJi", Stages(4, 3, R"("rushDistance": 3, "rushStartTime": 0.1, "rushEndTime": 0.5,
        "rushFireTime": 0.6, "hitTime": [0.3, 0.6], "shotEffectID": 3001,
        "shotEffectOffset": [[0, 0, 0], [0, 0, 0], [0, 0, 0]], "shotEffectRot": [[0, 0, 0], [0, 0, 0], [0, 0, 0]])")},
    {"SkillSiWangZhiMen", Stages(1, 2, R"("spellAni": "attack", "hitTime": 0.3, "areaHitId": 2, "exportAreaHitId": 2,
        "hitPosOffset": [0, 0, 2], "startTime": 0.1, "totalTime": 0.4, "timeScale": 0.5)")},
    {"SkillQiangDunMengJi", Stages(2, 2, R"("fireTime": [0.4, 0.4], "dragBuffID": 204, "dragEffectID": 3001,
        "attackEffectID": 3001, "areaID": 2, "areaBuffID": 1)")},
    {"SkillShanXianTuXi", Stages(1, 2, R"("rushStartTime": 0.1, "rushEndTime": 0.5, "rushLength": 3, "harmCount": 1,
        "attackRange": [2])")},
    {"SkillDaFengChe", Stages(1, 1, R"("spellTime": 1.9, "harmRate": 0.5)")},
    {"SkillJuShiFuShen", Stages(2, 1, R"("totalTime": 3, "monsterId": 11, "buffID": [103], "areaRadius": 3,
        "effectFuShiID": 3003, "hitTimeCount": 0.4, "areaHitRadius": 3, "camDistance": 5, "camSpeed": 1)")},
    {"SkillWeiJinTiaoYueR1", Stages(1, 1, R"("startMoveTime": 0.2, "endMoveTime": 0.6, "volcanoEffect": 3001,
        "volcanoFireRate": 0.5, "volcanoFireTime": 1.5, "bulletID": 22, "bulletFireRange": 10)")},
    {"SkillWHLZhiLiR2", Stages(3, 2, R"("debuffID": 1, "weaponEffectID": 3003, "bindEffectID": 3003,
        "firstBulletID": 2, "lastBulletID": 2)")},
};

// Has to stand before Minds, which is built from it when the program starts; within a file the
// order of definition decides. Rows that add fields go on with a comma, as this one ends without.
const std::string Fighting = R"("findTargetDis": 25, "lostTargetDis": 30, "choseTargetDis": 4, "followDis": 2,
    "remoteFollowDis": 5, "remoteFollowTimeMin": 0.2, "remoteFollowTimeMax": 0.6, "randomAttackTimeMin": 1,
    "randomAttackTimeMax": 2)";
const Cast Minds[] = {
    {"AIEnemyWithOneRushSkill", Fighting + R"(, "attackID": 2101, "rushSkillID": 1205, "rushMinDis": 3)"},
    {"AIHPEnemyJZ", Fighting + R"(, "triggerHP": [0.7], "msg": ["0"], "waitTime": [1], "skills": [2301])"},
    {"AITower", Fighting},
    {"AIBomber", Fighting + R"(, "keepDis": 6, "explodeDis": 1, "explodeSkill": 2301, "yuanSkill": 2201)"},
    {"AIRandomPatrolSkill", R"("idleTime": [1, 1], "Radius": [2, 3], "skillTime": [4, 4], "skillTriggerRate": 1,
        "skillID": 2301)"},
    {"AINPCRelax", R"("clipName": "xuanyun")"},
};
// The minds take the ids from here in the order of the list: 31 to 36. TheyThinkAnew counts in the
// same way, so both have to begin at this number.
constexpr int FirstMind = 31;

// A buff with its values, which go into valueArray as they stand, so they have to be a list of
// numbers parted by commas.
struct Charm {
    const char* script;
    const char* values; // the first is its life
};
constexpr Charm Charms[] = {
    {"BuffHuaQian", "2"},
    {"BuffAutoDie", "3"},
    {"BuffShouBeiStrong", "5, 2, 1, 0.5"},
    {"BuffFuWenShouBeiStrong", "2, 3, 2, 0.5, 1, 3, 1, 0"},
    {"BuffLieYanZhiLi", "3, 130, 1"},
    {"BuffGetHurtExplode", "3, 3, 50, 500, 1, 10, 20, 30"},
    {"BuffLateExplode", "2, 0.05, 3"},
    {"BuffFanShang", "3, 0.5, 10"},
    {"BuffAttackXiXue", "3, 0.25"},
    {"BuffIgnoreHarm", "2, 3"},
    {"BuffSkillHarm", "2, 0.03, 0.1, 1"},
};
// Keeps clear of the buffs 201 to 206 that the constructor writes out by hand. The eleven charms
// take 211 to 221, and each number serves as buff id and as type.
constexpr int FirstCharm = 211;

/// Whatever falls into the middle of the fight in the crypt, and of each other: the player wins and is led home, and
/// once all is at rest the level is as without it.
class OverlapsTest : public SampleTest {
public:
    /// It begins and ends at random moments. Without an end it ends by itself.
    struct Act {
        const char* name;
        void (*begin)(OverlapsTest& test);
        void (*end)(OverlapsTest& test) = nullptr;
    };
    static const Act Acts[];

protected:
    OverlapsTest() : SampleTest(Station::Home, true) {
        // Beginnings and ends that the sample has no use for.
        Change("Local/StoryConfig.json", R"({"StoryIdList": [)", R"({"StoryIdList": [
            {"id": 11, "storyType": "GLOBAL", "storyTime": 0.2, "nextStoryID": 12},
            {"id": 12, "storyType": "DIALOGUE", "dialogueType": "NARRATOR", "int_0": 1, "storyTime": 3, "nextStoryID": 13},
            {"id": 13, "storyType": "END"},)");
        // The new rows go right behind the opening of the list, and the opening is repeated, so
        // the old rows stay and a later Change finds the same place again. The type ties a buff to
        // its script in the next table: 201 has type 21, which is BuffFrozen there.
        Change("Local/BuffDataConfig.json", R"({"data": {)", R"({"data": {
            "201": {"id": 201, "name": "Frozen", "type": 21, "negativeEffectType": 1, "valueArray": [2]},
            "202": {"id": 202, "name": "Chilled", "type": 22, "negativeEffectType": 1, "valueArray": [3, 1, 0.5]},
            "203": {"id": 203, "name": "Drawn", "type": 23, "negativeEffectType": 1, "valueArray": [2, 3, 10, 0, 14]},
            "204": {"id": 204, "name": "Pushed", "type": 24, "negativeEffectType": 1, "valueArray": [1, 0, 0, -2]},
            "205": {"id": 205, "name": "Cold", "type": 25, "negativeEffectType": 1, "valueArray": [3, 0.1, 2, 2]},
            "206": {"id": 206, "name": "Bound", "type": 26, "negativeEffectType": 1, "valueArray": [4]},)");
        Change("Local/BuffLocalConfig.json", R"({"dataList": [)", R"({"dataList": [
            {"buffTypeID": 21, "scriptType": "BuffFrozen"}, {"buffTypeID": 22, "scriptType": "BuffLateFrozen"},
            {"buffTypeID": 23, "scriptType": "BuffCyclone"}, {"buffTypeID": 24, "scriptType": "BuffDragRole"},
            {"buffTypeID": 25, "scriptType": "BuffJuShiBingShuang"}, {"buffTypeID": 26, "scriptType": "BuffBindTogether"},)");
        Change("Local/MagicObjectConfig.json", R"({"data": {)", R"({"data": {
            "21": {"class": "MagicEnterExitAreaData", "id": 21, "scriptType": "MagicEnterExitArea",
                   "areaEffectID": 3003, "useRadius": true, "radiusuCorrect": 2, "lifeTime": 2, "areaTime": 2},
            "22": {"class": "MagicTraceBulletData", "id": 22, "scriptType": "MagicTraceBullet", "bulletEffectID": 3003,
                   "lifeTime": 2, "speed": 10, "angleRotateScale": 50},
            "23": {"class": "MagicLineData", "id": 23, "scriptType": "MagicLine", "connectCostTime": 0.2,
                   "lineEffect": 3003},
            "24": {"class": "MagicParabolaData", "id": 24, "scriptType": "MagicParabola", "lifeTime": 3,
                   "moveSpeed": 20, "bulletID": 3003},)");
        Change("Local/CheckpointConfig.json", R"("checkpoints": [)", R"("checkpoints": [
            {"class": "CheckpointTriggerActionConfigItem", "ID": 4, "cpType": "CheckpointTriggerAction",
             "control": true, "doneActive": {"actives": [{"delay": 3}]}},)");
        std::string minds;
        // The id is raised inside the argument list, yet Format gets it once and puts the same
        // number in both places of {0}. The script fills {1} twice: AITower becomes the class
        // AITowerData with id 33.
        for (int mind = FirstMind; const auto& [script, row] : Minds)
            minds += base::Format(R"("{0}": {{"class": "{1}Data", "id": {0}, "scriptType": "{1}", {2}}},)", mind++,
                                  script, row);
        Change("Local/AIConfigX.json", R"({"data": {)", R"({"data": {)" + minds);
        std::string buffs, scripts;
        int id = FirstCharm;
        for (const auto& [script, values] : Charms) {
            // Both rows of a charm need the same id, so it is raised in the second one, after the
            // first has used it. BuffAutoDie, the second charm, gets 212 in both.
            buffs += base::Format(R"("{0}": {{"id": {0}, "type": {0}, "negativeEffectType": 2, "valueArray": [{1}]}},)",
                                  id, values);
            scripts += base::Format(R"({{"buffTypeID": {0}, "scriptType": "{1}", "bindLoopEffect": [3003],
                "bindType": [0], "bindPosOffset": [{{}}], "bindAngleOffset": [{{}}]}},)",
                                    id++, script);
        }
        Change("Local/BuffDataConfig.json", R"({"data": {)", R"({"data": {)" + buffs);
        Change("Local/BuffLocalConfig.json", R"({"dataList": [)", R"({"dataList": [)" + scripts);
        Change("Local/RoleBaseConfig.json", R"({"dataList": [)", R"({"dataList": [
            {"mStaticID": 14, "mDefultName": "mule", "mRoleType": 3, "mModel": 1011, "AttackSpeed": 1, "MoveSpeed": 3,
             "InitLevel": -1, "InitAttrID": 11, "DieRule": 1},
            {"mStaticID": 15, "mDefultName": "pet", "mRoleType": 3, "mModel": 1011, "AttackSpeed": 1, "MoveSpeed": 3,
             "InitLevel": -1, "InitAttrID": 11, "DieRule": 1, "AIRule": 11, "AttackID": [2101]},)");
        Change("Local/RoleBaseConfig.json", R"("DieRule": 1, "AIRule": 11,)",
               R"("DieRule": 1, "AIRule": 11, "ChuJueID": 1,)");
        std::string duels;
        for (std::size_t script = 0; script < std::size(Duels); ++script)
            for (const int place : {GuardRoom, ThroneRoom}) {
                // The words in capitals are filled in below. The id is replaced together with the
                // quotes around its name, so that cameraID stays untouched. The second duel in the
                // guard room gets id 15, begins at z 14 and leaves the boss at z 17.
                std::string row =
                    R"("ID": {"class": "SCRIPTConfigItem", "ID": ID, "scriptType": "SCRIPT", "cameraID": 3004,
                    "startCenterPos": {"_x": 10, "_z": FROM}, "stepStartClip": "attack",
                    "step1Clip": "heavy_blow", "step1SlowFactor": 0.3, "step1SlowTime": 1,
                    "step2Clip": "heavy_blow", "step2SlowFactor": 0.3, "step2SlowTime": 1,
                    "step3Clip": "heavy_blow", "step3SlowFactor": 0.3, "step3SlowTime": 1,
                    "endRolePosition": {"_x": 10, "_z": FROM}, "endBossPosition": {"_x": 10, "_z": TO}},)";
                row = base::Replace(row, "\"ID\": {", "\"" + std::to_string(place + script) + "\": {");
                row = base::Replace(row, "\"ID\": ID", "\"ID\": " + std::to_string(place + script));
                row = base::Replace(row, "SCRIPT", Duels[script]);
                row = base::Replace(row, "FROM", std::to_string(place));
                duels += base::Replace(row, "TO", std::to_string(place + 3));
            }
        Change("Local/QTEConfig.json", R"({"data": {)", R"({"data": {)" + duels);
        // The group tells both who casts and where: 14 and 34 are for the monsters, 15 and 35 for
        // the player. It also becomes the z of each PLACE, so his places lie one unit farther
        // north.
        for (const int place : {GuardRoom, ThroneRoom}) {
            AddCasts(place, CastsOfMonsters);
            AddCasts(place + 1, CastsOfThePlayer);
        }
        // An even seed plays on the level. The hills go into the source of the map, so they have
        // to be laid before Install.
        if (Seed() % 2 != 0) LayHills();
        Install();
        Server().isStill = true;
    }

    /// Lays them between the places where events put somebody.
    void LayHills() const {
        // Each row of the map gets one character of this text instead of its dots. The text has to
        // reach as far as the map has rows, since substr throws once the row lies beyond its end.
        constexpr std::string_view Heights =
            "0000000000000000/////44444////00000///////666660"; // of each row, from the north
        const base::Path file = base::Path(root / "source") / "Maps/3-Crypt/Ground.map";
        std::string map;
        for (std::size_t row = 0; const std::string& line : base::SplitLines(base::ReadFile(file).value()))
            map += base::Replace(line, ".", std::string(Heights.substr(row++, 1))) + "\n";
        base::WriteFile(file, map);
        Change("Tables/Client/Scene.txt", "5.5\t0\t3.5", "5.5\t1.8\t3.5");
    }

    // Index 3 of group 14 gives 14003. A group has room for a thousand casts before it runs into
    // the next one.
    static int CastID(int group, std::size_t index) { return group * 1000 + static_cast<int>(index); }
    // Writes two rows for each cast under one id: the general part goes to baseData, the fields of
    // the script to data. UseAny computes the same id again from group and index, so the order of
    // the list is all that links them.
    void AddCasts(int group, std::span<const Cast> casts) const {
        std::string scripts, bases;
        for (std::size_t i = 0; i < casts.size(); ++i) {
            const std::string id = std::to_string(CastID(group, i)), name = casts[i].script;
            // Just the head goes through Format. The row of the cast may have single braces of its
            // own, which Format would take for placeholders, so it is joined on behind.
            scripts += base::Format(R"("{0}": {{"class": "{1}Data", "id": {0}, "scriptType": "{1}", )", id, name) +
                       base::Replace(casts[i].row, R"("PLACE")", base::Format(R"({{"_x": 10, "_z": {0}}})", group)) +
                       "},";
            bases += base::Format(R"("{0}": {{"id": {0}, "name": "{1}", "targetType": "Target", "hasAnimation": true,
                "useType": "Once", "spellDistance": 20, "spellAngle": 180, "hitEffectID": 3001,
                "attValue": [0.3, 0.3, 0.3, 0.3, 0.3]}},)",
                                  id, name);
        }
        Change("Local/SkillConfig.json", R"({"baseData": {)", R"({"baseData": {)" + bases);
        Change("Local/SkillConfig.json", "\n \"data\": {", "\n \"data\": {" + scripts);
    }
    // Does nothing when the caster or the target is missing, so callers may pass what Enemy
    // returns. The room follows from where the caster stands, so that the places in the row lie on
    // his side of the door: at z 30 with group 1 and index 2 it is cast 35002.
    void UseAny(Role* role, std::span<const Cast> casts, int group, Role* target) {
        if (!role || !target) return;
        const int index = base::Random::Range(0, static_cast<int>(casts.size()));
        const int id =
            CastID((role->Position().z > 25 ? ThroneRoom : GuardRoom) + group, static_cast<std::size_t>(index));
        if (Fight::Use(*role, id, target)) chosen += std::string(" ") + casts[static_cast<std::size_t>(index)].script;
    }
    // Whom is the rest of the argument list with its leading comma. With ",11,12,13" and the third
    // charm the message is AddBuff(0,213,11,12,13); with an empty text the list ends after the
    // buff.
    void Enchant(const char* whom) {
        const int index = base::Random::Range(0, static_cast<int>(std::size(Charms)));
        Send(base::Format("AddBuff(0,{0}{1})", FirstCharm + index, whom));
        chosen += std::string(" ") + Charms[index].script;
    }
    /// The server tells that he has nothing on, or his own clothes again.
    void Wear(bool clothes) {
        ClientLogic::PDPlayerModelInfo looks;
        looks.CopyFrom(ClientLogic::LogicPlayer().GetModelInfo());
        // His clothes are kept when he takes them off, so Wear(false) has to come before
        // Wear(true). A second Wear(false) in between would keep the empty list; the chain
        // prevents it, as it doesn't begin an act that is still open.
        if (!clothes) clothes_ = looks.ModelList;
        looks.ModelList = clothes ? clothes_ : ClientLogic::EquipModelList();
        ++looks.ModelVersion;
        for (const int sent : {0, 5, 6}) looks.UpdateFlag.Set(sent, true);
        Hear(looks);
    }

    static void Send(const std::string& message) { EventManager::Instance().Send(message); }
    static void HearStory() { Send("Story(11)"); }
    static void Duel() {
        const Role* enemy = Enemy();
        if (!enemy) return;
        const int place = enemy->Position().z > 25 ? ThroneRoom : GuardRoom; // a door is between them
        const int row = place + base::Random::Range(0, static_cast<int>(std::size(Duels)));
        Send(base::Format("PlayQTE(0,{0},{1},{1},{1})", enemy->StaticID(), row));
    }
    static void SwitchThem(int command) {
        for (const int kind : {11, 12, 13}) Send(base::Format("AI({0},{1})", kind, command));
    }
    static void Throw(Role& role, HitType how = HitType::Hit_Fly) {
        const HarmInfo::Ptr blow = HarmInfo::CreatBlank();
        blow->harm = 1;
        blow->hitType = how;
        blow->hitDis = blow->hitHeight = 3;
        Battle::Harm(blow, {&role});
    }
    static void Ride() {
        // The mule stands where he stands and joins his side before the message binds the two by
        // their kinds, 0 and 14.
        if (Role* mule = Man::Roles()->CreatRole(Mule, Self().Position(), {}, true)) mule->SetGroup(GroupType::Player);
        Send("BindRoleToRole(0,14,1,0)");
    }
    static void GetDown() {
        Send("BindRoleToRole(0,14,0,0)");
        // Takes away every mule there is. Rides and OneRides both end this way, so the end of one
        // also takes the mule of the other.
        for (const auto& mule : Man::Roles()->FindRolesByStaticID(Mule)) mule->Destroy();
    }
    void GoTo(sample::Map map, int line = 1) {
        Server().SendAllTo(map, line);
        Arrive(map);
    }
    static void Guide(WizardOperationType type, const char* value) { WizardOperationBase(type, value).DoAction(); }
    /// As a lost connection does, and a restart.
    static void EndGuide() { Guide(WizardOperationType::ControlTimeContinue, "1"); }
    static void Revive() { RunScript("LuaInterfaces.ReliveInterface.LocalRelive()"); }
    static MainPlayer& Self() { return base::Deref(Man::Roles()->Current()); }
    // The closest foe that can be a target, or null. Messages name foes by kind, though, so an act
    // that sends its StaticID may reach another one of the same kind.
    static Role* Enemy() {
        Role* closest = nullptr;
        for (const auto& role : Man::Roles()->Roles())
            if (role->IsTargetAvailable() && !Self().IsFriendly(*role) &&
                (!closest || GroundGap(Self().Position(), *role) < GroundGap(Self().Position(), *closest)))
                closest = role.Get();
        return closest;
    }

    using Lines = std::vector<std::string>;
    /// What lasts on each kind of role while nobody fights, and on the world. The main player is kind 0.
    struct Calm {
        // Of several roles of one kind the last one looked at stays, as they share the key.
        std::map<int, Traces> roles;
        Traces world;

        std::vector<std::string> ChangesFrom(const Calm& usual) const {
            std::vector<std::string> lines;
            const auto compare = [&](const std::string& what, const Traces& now, const Traces& before) {
                // Kinds the usual fight hasn't shown are passed over, but the name of a trace has
                // to be known there, since at() throws otherwise. Differences up to 0.001 count as
                // none.
                for (const auto& [name, value] : now)
                    if (std::abs(before.at(name) - value) > 1e-3f)
                        lines.push_back(base::Format("{0}{1}: {2}, now {3}", what, name, before.at(name), value));
            };
            for (const auto& [kind, traces] : roles)
                if (usual.roles.contains(kind))
                    compare("role " + std::to_string(kind) + ", ", traces, usual.roles.at(kind));
            compare("", world, usual.world);
            return lines;
        }
    };
    /// The fight rests for a while: nobody finds the player.
    Calm Look() {
        // Counts how long he has been dead and revives him after 3 s. It adds a frame with each
        // call, so it must be asked once in a step; both waits below share it and go on with the
        // same count.
        auto isBusy = [this, lies = 0.0f]() mutable {
            lies = Self().IsDead() ? lies + frameLength : 0;
            if (lies > 3) Revive();
            return Man::Story()->IsRuning() || Self().QTE()->IsQting() || Self().IsDead() ||
                   sample::Hands::See("TalkPanel");
        };
        StepUntil([&] { return !isBusy() || HasWon(); }, 30);
        // Both switches are turned back at the end, so that the fight goes on after the look.
        world.Player().Habits().fights = false;
        Self().SetStatValueControl(true);
        float rest = 0;
        StepUntil(
            [&] {
                // Any disturbance sets the rest back to zero: 10 s of quiet and then a story mean
                // another 11 s from the story's end.
                rest = isBusy() ? 0 : rest + frameLength; // a burn may bring the warden's event on
                return rest > 11;                         // his fury lasts 10 s
            },
            60);
        Calm calm;
        for (const auto& role : Man::Roles()->Roles()) {
            if (role->IsDead()) continue;
            // Traces of the body are added to those of the role. Where both have a name, the first
            // value stays, as merge doesn't replace.
            Traces& traces = calm.roles[role->StaticID()] = TracesOf(*role);
            traces.merge(TracesOfBody(*role));
            if (!role->IsMainPlayer()) // these also tell how wounded it is
                for (const char* name : {"role listeners", "value handlers", "attributes"}) traces.erase(name);
        }
        // A skill whose waiting time doesn't end, or that stays blocked, shows as a smaller number
        // here.
        const RoleSkill& skills = *Self().Skill();
        calm.world["ready skills"] = static_cast<float>(
            std::ranges::count_if(skills.NormalSkills(), [&](int id) { return skills.IsSpellAvalible(id); }));
        const Traces all = TracesOfWorld();
        for (const char* name : {"time scale", "zoom", "input", "touch checks"})
            calm.world[name] = all.at(name); // the others depend on who is there
        Self().SetStatValueControl(false);
        world.Player().Habits().fights = true;
        return calm;
    }
    /// Who is near and doesn't strike at him for a long while.
    Lines FindIdlers() {
        std::vector<base::Ref<Role>> near;
        for (const auto& role : Man::Roles()->Roles())
            if (role->IsTargetAvailable() && !Self().IsFriendly(*role) && GroundGap(Self().Position(), *role) < 10)
                near.push_back(role);
        world.Player().Habits().fights = false;
        StepUntil(
            [&] {
                // Full health in each step keeps him alive, so that the foes have somebody to
                // strike at while he doesn't strike back.
                if (!Self().IsDead()) Self().Attribute().SetHP(Self().Attribute().GetMaxHP());
                // One strike is enough to clear a foe. Those that are gone or dead meanwhile don't
                // count as idle either.
                std::erase_if(near, [](const auto& role) {
                    return !role || role->IsDead() || dynamic_cast<const Spell*>(role->Behavior().CurrentState());
                });
                return near.empty();
            },
            40);
        world.Player().Habits().fights = true;
        // Others may be in the way.
        std::erase_if(near, [](const auto& role) { return role->Behavior().template IsState<RunToTarget>(); });
        Lines idlers;
        for (const auto& role : near)
            idlers.push_back(base::Format("idle: {0} at {1}, {2}", role->StaticID(), role->Position(),
                                          role->AI().StateMachine().CurrentStateName()));
        if (!idlers.empty()) idlers.push_back(Crowd());
        return idlers;
    }
    // What a chain is measured by: the calm moments of a fight, its end in the crypt and the
    // return home.
    struct Undisturbed {
        Calm calm;
        Rest victory, home;
    };
    Undisturbed PlayUndisturbed() {
        Begin(1);
        Undisturbed usual;
        for (const int last : {Archer, Warden}) {
            EXPECT_TRUE(StepUntil([&] { return Man::Roles()->FindRoleByStaticID(last); }, 60));
            Calm calm = Look();
            // Newer values win and kinds that are gone stay known, since merge adds what the new
            // look lacks. If skeletons live at the first look and not at the second, their traces
            // from the first remain.
            calm.roles.merge(usual.calm.roles);
            usual.calm = calm;
            EXPECT_EQ(FindIdlers(), Lines());
        }
        EXPECT_TRUE(StepUntil([&] { return HasWon(); }, 120)) << base::Join(told, "\n");
        usual.victory = LookAtRest();
        if (GoHome()) usual.home = LookAtRest();
        return usual;
    }
    /// What is otherwise than without the acts.
    Lines PlayToTheEnd(const Undisturbed& usual) {
        Lines changes;
        // Differences that begin with one of the names in OfTheFight are dropped, since two fights
        // may well end at other places and with other health.
        const auto add = [&](const std::string& when, const Lines& found) {
            for (const std::string& change : found)
                if (std::ranges::none_of(OfTheFight, [&](const char* name) { return change.starts_with(name); }))
                    changes.push_back(when + ": " + change);
        };
        // The look and the search for idlers let the game run on, so victory is asked anew after
        // each.
        if (!HasWon()) {
            const Calm calm = Look();
            if (!HasWon()) add("then", calm.ChangesFrom(usual.calm)); // a burn may end the last foe meanwhile
            if (!HasWon()) add("then", FindIdlers());
        }
        for (int fall = 0; fall < 5 && !HasWon(); ++fall) { // he may lose a fight, too
            StepUntil([&] { return HasWon() || Self().IsDead(); }, 120);
            // The comma makes both calls depend on the condition. He is given 3 s on the ground
            // before he is revived.
            if (Self().IsDead()) Play(3), Revive();
        }
        if (!HasWon()) {
            changes.push_back("no victory" + Crowd() + "\n" + base::Join(told, "\n"));
            return changes;
        }
        // The crypt has to be looked at before GoHome takes him out of it, as PlayUndisturbed did.
        add("at the victory", LookAtRest().ChangesFrom(usual.victory));
        if (GoHome()) add("at home", LookAtRest().ChangesFrom(usual.home));
        return changes;
    }
    bool GoHome() {
        // Begin had switched this off, so that he stays in the crypt until the look at the victory
        // is done.
        world.Player().Habits().leaves = true;
        if (!Reaches(Station::Home)) return false;
        Arrive(sample::Meadow);
        RunScript("Screen.CloseAll() Hud:Open()");
        return true;
    }
    Rest LookAtRest() {
        if (Self().IsDead()) Play(3), Revive();
        Self().Attribute().SetHP(Self().Attribute().GetMaxHP()); // a burn may outlast the fight
        world.Player().Habits().fights = false;                  // he lets go of the stick
        Play(6);
        return Rest::Look();
    }
    /// Who is there, and in which state.
    static std::string Crowd() {
        std::string who;
        for (const auto& role : Man::Roles()->Roles()) {
            who += base::Format("\n{0} at {1}, {2} HP, {3}:", role->StaticID(), role->Position(), role->HP(),
                                role->Behavior().CurrentState() ? role->Behavior().CurrentStateType()->ShortName()
                                                                : "none");
            for (const auto& [name, value] : TracesOf(*role))
                if (value != 0) who += base::Format(" {0} {1}", name, value);
        }
        return who;
    }
    bool HasWon() const { return std::ranges::find(told, "Victory") != told.end(); }
    void Begin(int seed) {
        Restart();
        BeginAnew(sample::Crypt);
        // Seeded after the start of the game and before the way to the crypt, so whatever the
        // start may have drawn doesn't shift the numbers of the fight.
        base::Random::Seed(static_cast<std::uint64_t>(seed));
        world.Player().Habits().leaves = false;
        ASSERT_TRUE(Reaches(Station::Crypt));
    }

    std::string chosen; // by the last act

private:
    using T = OverlapsTest;

    // Raised with each change and not reset between the chains, so each change of line goes to a
    // number this act hasn't used yet; the first is 2.
    int line_ = 1;
    ClientLogic::EquipModelList clothes_; // while he has none on
};

// Acts are drawn by index, so an added or moved entry changes the chains of a given seed. Numbers
// in the messages refer to rows of the tables: 201 to 206 are buffs the constructor adds, and 11,
// 12 and 13 are Skeleton, Archer and Warden. Where a begin needs a foe and finds none, the act
// passes without effect.
const OverlapsTest::Act OverlapsTest::Acts[] = {
    {"HearsAStory", [](T&) { HearStory(); }, [](T&) { RunScript("LuaInterfaces.QuestInterface.JumpStory()"); }},
    {"WatchesAStory", [](T&) { HearStory(); }},
    {"Duels", [](T&) { Duel(); }},
    {"WoundsAnEnemy", // and may finish it off then
     [](T&) {
         if (Role* enemy = Enemy()) enemy->Attribute().SetHP(enemy->Attribute().GetMaxHP() * 0.05f);
     }},
    {"IsDazed", [](T&) { Send("AddBuff(0,1)"); }},
    {"IsFrozen", [](T&) { Send("AddBuff(0,201)"); }},
    {"IsFrozenLate", [](T&) { Send("AddBuff(0,202)"); }},
    {"IsDrawnAway", [](T&) { Send("AddBuff(0,203)"); }},
    {"IsPushed", [](T&) { Send("AddBuff(0,204)"); }},
    {"IsChilled", [](T&) { Send("AddBuff(0,205)"); }},
    {"DazesAll", [](T&) { Send("AddBuff(0,1,11,12,13)"); }},
    {"FreezesAllLate", [](T&) { Send("AddBuff(0,202,11,12,13)"); }},
    {"DrawsAllAway", [](T&) { Send("AddBuff(0,203,11,12,13)"); }},
    {"PushesAll", [](T&) { Send("AddBuff(0,204,11,12,13)"); }},
    {"BindsAll", [](T&) { Send("AddBuff(0,206,11,12,13)"); }},
    {"IsEnchanted", [](T& t) { t.Enchant(""); }},
    {"AllAreEnchanted", [](T& t) { t.Enchant(",11,12,13"); }},
    {"TheySleep", [](T&) { Guide(WizardOperationType::PauseAI, "0"); },
     [](T&) { Guide(WizardOperationType::PauseAI, "1"); }},
    {"TimeStops", [](T&) { Guide(WizardOperationType::ControlTimeContinue, "0"); },
     [](T&) { Guide(WizardOperationType::ControlTimeContinue, "1"); }},
    {"TimeSlows", [](T&) { Send("TimeScale(2,0.3)"); }},
    {"TimeStaysSlow", [](T&) { Send("TimeScale(0,0.5)"); },
     [](T&) { Send("TimeScale(0.1,0.9)"); }}, // one without an end would keep its priority
    {"WatchesAGate", [](T&) { Send("Stage(4,Active)"); }, [](T&) { Send("Stage(4,Disactive)"); }},
    {"Transforms", [](T&) { Self().ChangeToOtherRole(Skeleton); }, [](T&) { Self().RecoverOldBody(); }},
    {"Rides", [](T&) { Ride(); }, [](T&) { GetDown(); }},
    {"LosesHisMount", [](T&) { Ride(); },
     [](T&) {
         // Here the mule dies under him without the message that unbinds them, unlike the end of
         // Rides.
         for (const auto& mule : Man::Roles()->FindRolesByStaticID(Mule)) mule->Die();
     }},
    {"Dies", [](T&) { Self().Die(); }, [](T&) { Revive(); }},
    {"HidesHisWeapon", [](T&) { Send("HideRoleWeapon(0,0)"); }, [](T&) { Send("HideRoleWeapon(0,1)"); }},
    {"OpensTheBag", [](T&) { RunScript("Bag:Open()"); }, [](T&) { RunScript("Bag:Close()"); }},
    {"FightsByHimself", [](T&) { RunScript("LuaInterfaces.BaseInterface.SetAutoCobmatType(2)"); },
     [](T&) { RunScript("LuaInterfaces.BaseInterface.StopAutoCombat()"); }},
    {"MoreCome",
     [](T&) {
         if (Enemy()) Send(base::Format("CreatMonsterRoundRole({0},11,4,2)", Enemy()->StaticID()));
     }},
    {"Leaves", [](T& t) { t.GoTo(sample::Meadow), t.GoTo(sample::Crypt); }},
    {"ChangesLine", [](T& t) { t.GoTo(sample::Crypt, ++t.line_); }},
    {"LosesTheConnection",
     [](T& t) {
         EndGuide();
         t.world.Game()->DropConnections();
         t.Arrive(sample::Crypt);
     }},
    {"RestartsTheScripts",
     [](T& t) {
         EndGuide();
         RunScript("LuaInterfaces.SystemInterface.ReStartMgr(true, true)");
         t.Arrive(sample::Crypt);
     }},
    {"TheyAreSwitchedOff", [](T&) { SwitchThem(-1); }, [](T&) { SwitchThem(-2); }},
    {"IsSwitchedOff", [](T&) { Send("AI(0,-1)"); }, [](T&) { Send("AI(0,-2)"); }},
    {"TheyGetANewWill",
     [](T&) {
         // Walks over a copy of the list, since stopping and starting a mind may remove roles from
         // the real one. The entries are references that can become empty, so each is checked
         // before use and once more after Stop.
         for (const auto& role : RoleManager::RoleList(Man::Roles()->Roles())) {
             if (!role || role->IsDead() || role->IsMainPlayer()) continue;
             role->AI().Stop();
             if (role) role->AI().Play(role->Data().AI());
         }
     }},
    {"OneIsRaised",
     [](T&) {
         const auto& roles = Man::Roles()->Roles();
         const auto fallen =
             std::ranges::find_if(roles, [](const auto& role) { return role->IsDead() && !role->IsMainPlayer(); });
         if (fallen == roles.end()) return;
         // A copy of its own, because fallen points into the list of roles, which raising this one
         // may change.
         const base::Ref<Role> role = *fallen;
         role->Resurrection();
         if (role) role->Attribute().SetHP(role->Attribute().GetMaxHP());
         Send("AI(11,11)"), Send("AI(12,12)"); // it may have died with another mind
     }},
    {"ChangesWeapon", [](T&) { Client::Command().ChangeWeapon(); }},
    {"IsThrown", [](T&) { Throw(Self()); }},
    {"ThrowsAll",
     [](T&) {
         for (const auto& role : RoleManager::RoleList(Man::Roles()->Roles()))
             if (role && !role->IsMainPlayer()) Throw(*role);
     }},
    {"IsKnockedDown", [](T&) { Throw(Self(), HitType::Hit_Down); }},
    {"TheyTalk", [](T&) { Send("Mission_Chat(1,0)"); }},
    {"Casts", [](T& t) { t.UseAny(&Self(), CastsOfThePlayer, 1, Enemy()); }},
    {"OneCasts", [](T& t) { t.UseAny(Enemy(), CastsOfMonsters, 0, &Self()); }},
    {"AllCast",
     [](T& t) {
         // Each foe draws a cast of its own, and a copy of the list is walked because casts may
         // call or remove roles.
         for (const auto& role : RoleManager::RoleList(Man::Roles()->Roles()))
             if (role && role->IsTargetAvailable() && !Self().IsFriendly(*role))
                 t.UseAny(role.Get(), CastsOfMonsters, 0, &Self());
     }},
    {"HasAPet", [](T&) { Self().Partner().CreatChild(Pet, Self().Position(), {}, true); },
     [](T&) {
         for (const auto& pet : Man::Roles()->FindRolesByStaticID(Pet)) pet->Die();
     }},
    {"OneRides",
     [](T&) {
         const Role* enemy = Enemy();
         if (!enemy) return;
         Man::Roles()->CreatRole(Mule, enemy->Position(), {}, true);
         Send(base::Format("BindRoleToRole({0},14,1,0)", enemy->StaticID()));
     },
     [](T&) { GetDown(); }},
    {"ChangesClothes", [](T& t) { t.Wear(false); }, [](T& t) { t.Wear(true); }},
    {"TheyThinkAnew",
     [](T& t) {
         // One draw for both kinds, so that skeletons and archers think alike. The end gives them
         // back the minds 11 and 12.
         const int mind = base::Random::Range(0, static_cast<int>(std::size(Minds)));
         for (const int kind : {Skeleton, Archer}) Send(base::Format("AI({0},{1})", kind, FirstMind + mind));
         t.chosen += std::string(" ") + Minds[mind].script;
     },
     [](T&) { Send("AI(11,11)"), Send("AI(12,12)"); }},
    {"TheyChangeSides", [](T&) { Send("ChangeGroup(11,1)"), Send("ChangeGroup(12,1)"); },
     [](T&) { Send("ChangeGroup(11,2)"), Send("ChangeGroup(12,2)"); }},
    {"Pauses",
     [](T& t) {
         engine::Frame::SetPaused(true);
         t.Step();
         engine::Frame::SetPaused(false);
     }},
};

/// A plain run plays the same chains each time, on the level. With --gtest_filter=Overlaps* --gtest_shuffle
/// --gtest_repeat=100 they are others each time, also on hills. With --gtest_shuffle --gtest_random_seed=7 those of
/// seed 7 come again.
TEST_F(OverlapsTest, AnyChainOfThemEndsInVictory) {
    const int seed = Seed();
    // Played once, before the chains, and with 1 for its random numbers whatever the seed of the
    // run is, so that the measure doesn't depend on the numbers of a chain.
    const Undisturbed usual = PlayUndisturbed();
    for (int chain = 0; chain < 4; ++chain) {
        // Chains of different seeds don't share a number: seed 2 uses 9 to 12 and seed 3 uses 13
        // to 16. The choice of acts has its own generator, so it doesn't use up numbers of the
        // game's.
        std::mt19937 chance(static_cast<unsigned>(1 + seed * 4 + chain));
        const auto draw = [&](std::size_t range) { return chance() % range; };
        Begin(1 + seed * 4 + chain);
        std::string acts;
        std::vector<const Act*> open;
        const auto end = [&](std::size_t index) {
            // The act is taken by reference from the fixed table, so erasing the pointer leaves it
            // valid. It is off the list before its end runs and can be begun again by a later
            // link.
            const Act& act = *open[index];
            open.erase(open.begin() + static_cast<std::ptrdiff_t>(index));
            acts += std::string(", ends ") + act.name;
            act.end(*this);
        };
        // Three chains in four wait for the first foe; the others throw their acts into the way
        // there.
        if (draw(4) > 0) StepUntil([] { return Enemy(); }, 20);
        // One limit for the whole chain, so some chains are dense and others loose: with 5 the
        // pauses last up to 0.4 s, with 60 up to 5.9 s.
        const std::size_t pause = 5 + draw(56); // at most, in tenths of a second
        for (int link = 0; link < 12; ++link) {
            Play(0.1f * static_cast<float>(draw(pause)));
            if (HasWon()) break;
            acts += base::Format(" {0:0.0}", engine::Time::Now());
            if (!open.empty() && draw(2) == 0) {
                end(draw(open.size()));
                continue;
            }
            const Act& act = Acts[draw(std::size(Acts))];
            if (std::ranges::count(open, &act)) continue;
            acts += std::string(", ") + act.name;
            // The name is noted before the act begins, so that a fatal failure in it shows the act
            // that caused it.
            ASSERT_NO_FATAL_FAILURE(act.begin(*this)) << "seed " << seed << ", chain " << chain << ":" << acts;
            // What the act has drawn is known after its begin. The exchange empties it, so that
            // the next act doesn't show it again.
            acts += std::exchange(chosen, {});
            if (act.end) open.push_back(&act);
        }
        while (!open.empty()) end(draw(open.size()));
        // Every act with an end has been ended by now; what differs from here on has outlasted it.
        EXPECT_EQ(PlayToTheEnd(usual), Lines()) << "seed " << seed << ", chain " << chain << ":" << acts;
    }
}

} // namespace
