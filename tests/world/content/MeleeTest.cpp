// What the other tests try one by one, in one fight: skills, buffs and wills at random, and whatever may befall them.
// --gtest_filter=MeleeTest* --gtest_shuffle --gtest_repeat=100 plays others.

#include "base/Format.h"
#include "base/Random.h"
#include "base/Text.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "render/paths/GoPathConfig.h"
#include "support/game/RoleChecks.h"
#include "support/game/Trials.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleWeapon.h"
#include "world/qte/QTEBase.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleAttribute.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

using base::Random;
using base::Vec3;

namespace {

/// Those of --gtest_random_seed come again with --gtest_shuffle.
int FirstSeed() { return GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() * 100 : 0; }

/// Neighbours would begin alike.
void SeedWith(int number) { Random::Seed(static_cast<std::uint64_t>(number + 1) * 0x9E3779B97F4A7C15ull); }

// The list must not be empty, as there would be no element to return; Foe and Casts check for that
// first. It returns a reference into the list, and it uses up a random number, so an added or
// removed call changes what follows from the same seed.
template<class T>
const T& AnyOf(const std::vector<T>& list) {
    return list[static_cast<std::size_t>(Random::Range(0, static_cast<int>(list.size())))];
}

// Skills of a mixture are numbered upwards from 301, which keeps them clear of the blow with id 1
// and of the bosses' 2, 3, 7 and 8.
constexpr int FirstSkill = 301, Blow = 1, OtherBody = 9400;
// Numbered on from 901, beside the 900 that rows of the mixed skills use for their own buff, so
// both kinds fit in one table.
enum Buffs { Dazed = 901, Frozen, Drawn, Pushed, Bound };

// A fight with a player as caster, in which things happen at random. The constructor fills the
// tables that the acts draw on; a test then adds enemies and skills, lets Happens run acts, and
// either calms the fight to see what is left or keeps striking until the boss falls.
class Melee : public Fight {
public:
    // The function is a plain pointer, so an act cannot capture anything and has to reach its
    // state through the fight. The name goes into the trace of a failure.
    struct Act {
        const char* name;
        void (*happens)(Melee& fight);
    };
    static const std::vector<Act> Acts;

    /// On a hillside, unless its number is 0.
    explicit Melee(std::vector<ArenaClip> clips = {}, int ground = 0) : Fight(std::move(clips)) {
        // The same number shapes the ground and the frames, so a failing mixture can be played
        // again under the same conditions.
        if (ground > 0) {
            LayGround(ground);
            MakeFramesUneven(ground);
        }
        // Story 100 leads on to 101, which names no successor, so the story that an act starts
        // comes to an end and Calm can wait for it.
        AddToTable<StoryConfig>(R"({"StoryIdList": [{"id": 100, "storyType": 1, "storyTime": 1, "nextStoryID": 101},
            {"id": 101, "storyType": 12}]})");
        AddToTable<GoPathConfig>(R"({"dataList": [{"ID": 0}]})");
        // The duels below name 600 as their camera, so its template has to exist before one is
        // played.
        engine::Node::Create("Camera001", assets.Template(600, "rig", TestAssets::Soon));
        // Duels 1 and 4 are of the same class, but just the fourth sends Stage(97) when it ends.
        // That is the message by which the boss test learns that a final duel is over.
        for (int id = 1; const char* duel : {"QTEBoss1000", "QTEBoss1003", "QTEBoss1004", "QTEBoss1000"}) {
            // Doubled braces come out as single ones after formatting; {0}, {1} and {2} are the
            // id, the class and the end message.
            AddToTable<QTEConfig>(base::Format(R"j({{"data": {{"{0}": {{"class": "{1}ConfigItem", "scriptType": "{1}",
                "ID": {0}, "cameraID": 600, "endMsg": "{2}", "stepStartClip": "attack", "step1Clip": "attack",
                "step1SlowFactor": 0.5, "step1SlowTime": 1}}}}}})j",
                                               id, duel, id == 4 ? "Stage(97)" : ""));
            ++id;
        }
        AddBuff(Dazed, "BuffDaze", {2});
        AddBuff(Frozen, "BuffFrozen", {2});
        AddBuff(Drawn, "BuffCyclone", {1, 5, 3, 0, 0});
        AddBuff(Pushed, "BuffDragRole", {1, 0, 0, -2});
        AddBuff(Bound, "BuffBindTogether", {4});
        // The will that the player follows when an act lets him fight by himself.
        AddScript<AIConfigX>(100, "AIPlayerFight", Will());
        AddRoleRow({.row = R"("mModel": 9002)"}, OtherBody);
        // No cool-down, so that ExpectHits is not refused because the blow was used a moment ago.
        AddBlow(Blow, 0, 3);
        LineUp(true, {});
    }

    // The reach fills spellDistance alone, while attackRange stays 3. A blow with a reach of 50
    // may thus be begun from afar and still miss.
    static void AddBlow(int id, int coolDown, int reach) {
        AddSkill(id, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 360)",
                 base::Format(R"("coolDownTime": {0}, "spellDistance": {1})", coolDown, reach));
    }
    // Fields in `more` are merged with these distances and times, so a boss row states just what
    // is its own.
    static std::string Will(const std::string& more = {}) {
        return MergeFields(R"("findTargetDis": 30, "lostTargetDis": 40, "choseTargetDis": 5, "followDis": 2,
            "remoteFollowDis": 3, "randomSkillTimeMin": 1, "randomSkillTimeMax": 2)",
                           more);
    }

    // The cast is unchecked. It holds because the constructor lines up a player as the caster, and
    // it needs a caster that still exists.
    Player& Hero() const { return static_cast<Player&>(Caster()); }
    /// One of those that are left, or null.
    Role* Foe() const {
        // Leaves out those that are gone, dead or on the player's side. The last can happen
        // because a skill's preparation may move an enemy into the player's group.
        std::vector<Role*> left;
        for (const auto& foe : enemies)
            if (foe && !foe->IsDead() && !Hero().IsFriendly(*foe)) left.push_back(foe.Get());
        return left.empty() ? nullptr : AnyOf(left);
    }
    // The giver is from the other side: a foe for the player, the player for anybody else. Without
    // a living foe nobody gets a buff. Foe() is asked twice and may pick two different ones, but
    // the second cannot be null, since nothing happens in between.
    void Gets(Role* role, int buff) const {
        if (role && Foe()) Battle::AddBuff(BuffInfo(buff, role == &Hero() ? Foe()->Owner() : Hero().Owner()), {role});
    }
    // The height passed in is ignored and taken from the ground, which matters on a hillside.
    void Puts(Role& role, Vec3 place) const { role.SetPosition({place.x, GroundAt(place), place.z}); }
    void SetAsleep(bool on) {
        // Goes on only when the state changes, so two sleep acts in a row switch the foes' AI off
        // once.
        if (std::exchange(isAsleep_, on) == on) return;
        for (const auto& foe : enemies)
            if (foe) foe->AI().ActiveAI(!on);
    }
    /// One of `skills`, which may be refused.
    void Casts(Role* role) const {
        // Callers pass Foe() straight in, so null has to be accepted here.
        if (!role || skills.empty()) return;
        const auto& [id, onlyHis] = AnyOf(skills);
        // A skill for players goes to the player even if a foe was to cast it. The target is
        // chosen after this switch, so he does not aim at himself.
        if (onlyHis) role = &Hero();
        if (!role->IsDead()) Use(*role, id, role == &Hero() ? Foe() : &Hero());
    }
    void Throws(Role* role) const {
        if (!role) return;
        // A harm of 1 keeps the throw from deciding the fight. The upper end of Range is not
        // included, so hitType runs from 0 to 5.
        const HarmInfo::Ptr blow = HarmInfo::CreatBlank();
        blow->harm = 1;
        blow->hitType = static_cast<HitType>(Random::Range(0, 6));
        blow->hitDis = blow->hitHeight = 2;
        Battle::Harm(blow, {role});
    }
    /// What the player does to all that he can reach, unless something else has him.
    void Strikes() {
        // Counts just the beats on which he is dead and revives him on the ninth, about two
        // seconds after the first at 0.25 a beat. The comma keeps both actions under the one
        // condition. The next line asks again, so a revived player can strike on the same beat.
        if (Hero().IsDead() && ++beatsDead_ > 8) beatsDead_ = 0, Hero().Resurrection();
        if (Hero().IsDead() || Hero().QTE()->IsQting() || Man::Story()->IsRuning()) return;
        // Refilled on each beat, so that a slow loss does not bring him down while he beats a
        // boss.
        Hero().Attribute().SetHP(HP);
        // Goes through a list made for this loop, as a strike may kill a role. A share of 0.01 is
        // small enough that a boss passes its HP thresholds one after another and does not leap
        // over them.
        for (const auto& role : RoleManager::RoleList(Man::Roles()->Roles()))
            if (role && role->IsTargetAvailable() && !Hero().IsFriendly(*role)) Strike(&Hero(), *role, HP * 0.01f);
    }
    /// Any of the acts, one after another. Tells which.
    std::string Happens(float seconds) {
        std::string told;
        // With time above 0 and a caster at least one act happens. The shortest pause is 0.05, so
        // Happens(0.01) means exactly one, while 12 seconds hold eight or more. It stops early if
        // the caster is gone.
        for (float pause; seconds > 0 && caster; seconds -= pause) {
            const Act& act = AnyOf(acts);
            // Noted before it happens, so the list keeps the order in which the acts began.
            told += std::string(told.empty() ? "" : ", ") + act.name;
            act.happens(*this);
            Step(pause = Random::Range(0.05f, 1.5f));
        }
        return told;
    }
    /// Whatever has begun ends, and the player stands.
    void Calm() {
        // Foes are woken first, so that they can finish what they are doing.
        SetAsleep(false);
        EXPECT_TRUE(StepUntil([] { return !Man::Story()->IsRuning(); }));
        // Duels get a longer wait of 40, and he is revived after them, because a duel may still
        // decide whether he lives.
        EXPECT_TRUE(StepUntil([&] { return !Hero().QTE()->IsQting(); }, 40));
        if (Hero().IsDead()) Hero().Resurrection();
        Hero().SetAutoGame(false);
        Hero().RecoverOldBody();
        // Taken after he has his old body back. The references can become empty while time passes,
        // hence the null check in isBusy and in the loops.
        const auto everybody = Man::Roles()->Roles();
        const auto isBusy = [](const base::Ref<Role>& role) {
            return role && role->Skill() && !role->Skill()->RunningSkills().empty();
        };
        // The result is ignored on purpose: those still casting after 30 seconds are stopped just
        // below.
        StepUntil([&] { return std::ranges::none_of(everybody, isBusy); }, 30);
        for (const auto& role : everybody)
            if (isBusy(role)) role->Skill()->StopAllSkill(); // some last for ever
        // Lets effects, bombs and bodies that outlive their skill run out before the arena is
        // compared with what it held at the start.
        Step(8);
        if (Hero().IsDead()) Hero().Resurrection(); // a late bomb
        for (const auto& role : everybody)
            if (role && !role->IsDead()) role->AI().StartIdle();
        Step(0.5f);
    }
    // Proves that neither role was left in a state where it cannot strike or be harmed. The target
    // is put 2 in front of the striker, inside the blow's 3. HP is refilled and harms is emptied,
    // so that this one blow is what gets measured. It may differ from Attack by 6% either way.
    void ExpectHits(Role& striker, Role& target) {
        Puts(target, striker.Position() + striker.Body().Forward() * 2);
        target.Attribute().SetHP(HP);
        harms.clear();
        EXPECT_TRUE(Use(striker, Blow, &target)) << SetCounters(striker);
        Step(1.5f);
        EXPECT_NEAR(HarmOn(&target), Attack, Attack * 0.06f) << SetCounters(target);
    }

    std::vector<std::pair<int, bool>> skills; // and whether only the player has it
    // A copy, so that a test can narrow it down, as the boss test does with two acts.
    std::vector<Act> acts = Acts;             // that happen
    // While this is false the duel act does nothing, though it can still be drawn.
    bool mayDuel = true;                      // the others die in that

private:
    // What SetAsleep last asked for. A foe that is added later is not touched by it.
    bool isAsleep_ = false;
    // Reset when Strikes revives him, but not when an act does, so the next death may then be a
    // shorter one.
    int beatsDead_ = 0;
};

// Draws are even, so an act that is listed twice comes twice as often; that is why casting has a
// second entry for either side. Adding, removing or moving an entry changes what a given seed
// plays. Foe() may be null in these, which Casts, Throws and Gets accept.
const std::vector<Melee::Act> Melee::Acts = {
    {"he casts", [](Melee& f) { f.Casts(&f.Hero()); }},
    {"he casts again", [](Melee& f) { f.Casts(&f.Hero()); }},
    {"a foe casts", [](Melee& f) { f.Casts(f.Foe()); }},
    {"another foe casts", [](Melee& f) { f.Casts(f.Foe()); }},
    {"he is thrown", [](Melee& f) { f.Throws(&f.Hero()); }},
    {"a foe is thrown", [](Melee& f) { f.Throws(f.Foe()); }},
    {"he is frozen", [](Melee& f) { f.Gets(&f.Hero(), Frozen); }},
    {"a foe is frozen", [](Melee& f) { f.Gets(f.Foe(), Frozen); }},
    {"a foe is dazed", [](Melee& f) { f.Gets(f.Foe(), Dazed); }},
    {"a foe is drawn", [](Melee& f) { f.Gets(f.Foe(), Drawn); }},
    {"a foe is pushed", [](Melee& f) { f.Gets(f.Foe(), Pushed); }},
    {"a foe is bound", [](Melee& f) { f.Gets(f.Foe(), Bound); }},
    {"he dies", [](Melee& f) { f.Hero().IsDead() ? f.Hero().Resurrection() : f.Hero().Die(); }},
    {"he is revived", [](Melee& f) { f.Hero().Resurrection(); }},
    {"he changes his weapon", [](Melee& f) { f.Hero().Weapons().ChangeWeapon(); }},
    {"he is transformed", [](Melee& f) { f.Hero().ChangeToOtherRole(OtherBody); }},
    {"he has his body back", [](Melee& f) { f.Hero().RecoverOldBody(); }},
    {"he fights by himself", [](Melee& f) { f.Hero().SetAutoGame(true); }},
    {"he is steered", [](Melee& f) { f.Hero().SetAutoGame(false); }},
    {"he goes away",
     [](Melee& f) {
         // About 21 from the middle, which is still less than the findTargetDis of 30.
         f.Puts(f.Hero(), {15, 0, 15});
     }},
    {"he comes back",
     [](Melee& f) {
         f.Puts(f.Hero(), {0, 0, 3});
     }},
    {"a story", [](Melee&) { Man::Event().Send("Story(100)"); }},
    {"they sleep", [](Melee& f) { f.SetAsleep(true); }},
    {"they wake", [](Melee& f) { f.SetAsleep(false); }},
    {"a duel", [](Melee& f) {
         // The upper end is left out, so duels 1 to 3 are played. Duel 4 is kept for the bosses:
         // its end message would make the boss test believe that the fight was won.
         if (Role* foe = f.mayDuel ? f.Foe() : nullptr) f.Hero().QTE()->PlayQte(Random::Range(1, 4), foe);
     }}};

} // namespace

TEST(MeleeTest, EverybodyFightsOnAfterAnyMixtureOfSkills) {
    // These end whom they strike, or last until their boss lands.
    static const std::set<std::string> Others{
        "SkillAnYingLongZhao",  "SkillBossStone",        "SkillZiBao",
        "SkillDestruct",        "SkillShaoshe",          "SkillVehicleAreaConvert",
        "SkillVehicleZhuanHua", "SkillTiankongRushBomb", "SkillSkyBomber"};
    // Skills are mixed within one file, because two files may use the same id for different rows.
    std::map<std::string, std::vector<const SkillCase*>> byFile; // whose rows name the same ones of other tables
    for (const auto& [file, row] : Tried().skills)
        if (file.find("content") != std::string::npos && row.variant.empty() && !Others.contains(row.script))
            byFile[file].push_back(&row);
    // AnyOf needs a vector. Coming from a map, the files are in order of name, so a number picks
    // the same one again.
    const std::vector<std::pair<std::string, std::vector<const SkillCase*>>> files(byFile.begin(), byFile.end());
    // With shuffle the seeds begin 100 apart, so a random seed of 7 plays mixtures 700 to 724 and
    // the next one starts at 800.
    const int seed = FirstSeed();
    for (int mixture = seed; mixture < seed + 25; ++mixture) {
        SeedWith(mixture);
        const auto& rows = AnyOf(files).second;
        std::vector<const SkillCase*> mixed;
        std::vector<ArenaClip> clips;
        Names stays{"roles"};
        std::string what;
        // The same skill may come up more than once; it then gets a second id of its own.
        while (mixed.size() < 4) {
            const SkillCase& row = *mixed.emplace_back(AnyOf(rows));
            // Gathered before the fight is made, since its constructor takes the clips.
            clips.insert(clips.end(), row.clips.begin(), row.clips.end());
            // What a skill may leave behind, whether it ended by itself or was broken off, is
            // allowed for the whole mixture.
            for (const Names& names : {row.stays, row.staysAfterBreak})
                stays.insert(stays.end(), names.begin(), names.end());
            what += row.script + " ";
        }
        // Even numbers play on flat ground, odd ones on a hillside shaped by their number.
        Melee fight(clips, mixture % 2 == 0 ? 0 : mixture);
        // Seeded anew, so that the acts do not depend on how many numbers the choice of skills and
        // the building of the arena have used up.
        SeedWith(mixture);
        for (const Vec3 place : {Vec3{0, 0, 2}, {0, 0, -3}, {-6, 0, 3}, {6, 0, 3}})
            fight.enemies.push_back(&fight.AddMonster(place));
        // The enemies are there already, because a preparation may reach for one by its index.
        for (const SkillCase* row : mixed) {
            if (row->prepare) row->prepare(fight);
            // Read before the skill is added, so the ids run from 301 to 304.
            const int id = FirstSkill + static_cast<int>(fight.skills.size());
            fight.skills.emplace_back(id, row->byPlayer);
            Fight::AddSkill(id, row->script, row->row, row->base);
        }
        fight.Hero().AI().StartIdle();
        for (const auto& foe : fight.enemies) foe->AI().StartIdle();
        fight.Step(0.5f);
        // Drops what the preparation reported, such as rows added twice, so that just the errors
        // of the fight count later.
        fight.TakeErrors();
        // The state that LeftBehind compares with, so it has to come after the half second in
        // which everybody settles.
        fight.Remember();
        SCOPED_TRACE(base::Format("{0}: {1}", mixture, what));
        // The fight itself runs inside this expression. Later failures then show the list of acts;
        // one during the acts has just the number and the scripts to go by.
        SCOPED_TRACE(fight.Happens(12));
        fight.Calm();
        Names left = fight.LeftBehind();
        std::erase_if(left, [&](const std::string& name) { return std::ranges::count(stays, name) > 0; });
        EXPECT_EQ(left, Names());
        Names errors = fight.TakeErrors();
        std::erase_if(errors,
                      [](const std::string& error) { return error.ends_with("is there twice"); }); // their props
        EXPECT_EQ(errors, Names());
        // A corner away from where the foes started, so that others are less likely to join in the
        // two blows. If no foe is left alive, this last check is skipped.
        fight.Puts(fight.Hero(), {-12, 0, -12});
        if (Role* foe = fight.Foe()) {
            fight.ExpectHits(fight.Hero(), *foe);
            fight.ExpectHits(*foe, fight.Hero());
        }
    }
}

namespace {

// One boss script with the fields that it needs beyond the common will. The skills text goes into
// the monster's own SkillID list, and is empty where the script's row names them itself.
struct Boss {
    const char* script;
    const char* row;
    const char* skills = "2, 3, 7, 8";
    bool endsInDuel = false;
};
// The ids in these rows have to match what the test sets up: skills 1, 2, 3, 7 and 8, roles 51 and
// 52. Thresholds are shares of HP, so 0.5 is passed at half.
const Boss Bosses[]{
    {"AIHPBomber", R"("explodeHP": [0.7, 0.3], "explodeSkill": [7])"},
    {"AIMoFaShenDianStone", R"("explodeHP": [0.6, 0.1], "skills": [7, 8])"},
    {"AIFlyMonster", R"("monsterNum": 1, "distance": 3, "radius": 1, "flyidleAction": "fly", "flyWaitSkillID": 7,
        "flyToTargetSkillID": 8, "skillIDs": [2], "eventHP": [0.5])"},
    {"AIJiaoHuan",
     R"("attackID": [1], "normalFirstStageSkills": [2], "normalSecondStageSkills": [3], "middleSkillID": 7,
        "lastSkillID": 8, "useMiddleSkillHPPecent": 0.5, "useLastSkillHPPecent": 0.1, "middleQTEID": [1, 1],
        "endQTEID": [4, 4])",
     "7, 8", true},
    {"AIScorpion", R"("attackID": [1], "normalFirstStageSkills": [2], "normalSecondStageSkills": [3, 7],
        "useLastSkillHPPecent": 0.1, "endQTEID": [4, 4])",
     "", true},
    {"AIBossGuLuSi", R"("stateHP": [0.8, 0.5, 0.2], "aniName": ["attack", "fly", "attack"], "comaTime": [2, 2, 2],
        "furnaceAction": "attack", "skills1": [2], "skills2": [3], "skills3": [7], "skills4": [8])"},
    {"AIKenruis", R"("stage1Skills": [7], "stage1SkillMinDis": [4], "stage1AutoBack": [true], "stage1HP": 0.8,
        "stage1EndQTE": 100, "stage2ChangeSkill": 2, "stage2SuccessSKill": 3, "stage2FailSkill": 8,
        "stage2AddHPPecent": 0.1, "stage2HP1": 0.6, "connectRoleID1": 51, "stage2HP2": 0.3, "connectRoleID2": 52,
        "stage3ChangeSkill": 8)"},
    {"AIBossFightBlueDragon", R"("fightAction": ["attack"], "groundSkills": [1], "moNengSkill": [2, 3],
        "percent70SkySkill": 7, "percent30SkySkill": 8, "skySkillCD": 4, "QTE": [1, 1, 1, 1, 1, 1],
        "flyAction": ["attack", "fly"], "transitionSkill": [7, 8])",
     ""}};

} // namespace

TEST(MeleeTest, EachBossIsBeatenWhateverHappens) {
    // Must agree with the Stage(97) that the constructor gives to duel 4.
    constexpr int Last = 97;
    const int seed = FirstSeed();
    // Forty turns over eight bosses give each of them five fights with different acts.
    for (int turn = seed; turn < seed + 40; ++turn) {
        const Boss& boss = Bosses[turn % std::size(Bosses)];
        Melee fight({{.name = "fly", .loop = true}});
        SeedWith(turn); // each fight begins with a seed of its own
        // The std::string makes this compare the letters; two plain pointers would be compared by
        // address.
        fight.mayDuel = boss.script != std::string("AIKenruis");
        // Skills 2 and 3 are for close by, while 7 and 8 have a spellDistance of 50 and can be
        // begun from nearly anywhere in the arena.
        for (const int id : {2, 3, 7, 8}) Melee::AddBlow(id, 3, id < 7 ? 2 : 50);
        Fight::AddScript<AIConfigX>(5, boss.script, Melee::Will(boss.row));
        for (const int end : {51, 52}) // of the chains
            Man::Roles()
                ->CreatRole(fight.AddRoleRow({}, end), {0, 0, 9}, {}, true)
                ->SetStateValueStrict(true, {RoleStateValue::Invincible, RoleStateValue::IgnorFight});
        // The listener holds this by reference, so it has to be deregistered before the turn ends.
        // It is kept in a variable because Deregister needs the same handle.
        bool hasEnded = false;
        const EventManager::OnEventHandle listener = [&](EventDefine, const base::VariantList& stage) {
            hasEnded |= stage.at(0).ToInt32() == Last;
        };
        Man::Event().Register(EventDefine::Stage, listener);
        fight.enemies = {
            &fight.AddMonster({}, base::Format(R"("AIRule": 5, "AttackID": [1], "SkillID": [{0}])", boss.skills))};
        fight.Step(0.1f);
        // Sent after a first short step, so that the boss is there to hear it.
        Man::Event().Send(EventDefine::Boss_Stage_Active, {2});
        SCOPED_TRACE(base::Format("{0}: {1}", turn, boss.script));
        // Two draws, which may give the same act twice.
        fight.acts = {AnyOf(Melee::Acts), AnyOf(Melee::Acts)}; // more would mend what one of them does
        std::string acts;
        // A boss counts as beaten when the final stage is announced, when it is gone from the
        // arena, or when it is dead.
        const auto isBeaten = [&] { return hasEnded || !fight.enemies[0] || fight.enemies[0]->IsDead(); };
        // At 0.25 a beat this allows 400 seconds. Disturbances come in the first 50, at a chance
        // of 1 in 20 per beat, so about ten of them.
        for (int beat = 0; beat < 1600 && !isBeaten(); ++beat) {
            if (beat < 200 && Random::Value() < 0.05f) acts += fight.Happens(0.01f) + ", ";
            // From here on nothing interferes: the foes are awake and the player is back near the
            // middle, so an earlier sleep or a walk away cannot keep the boss from being beaten.
            if (beat == 200) fight.SetAsleep(false), fight.Hero().SetPosition({0, 0, 3});
            fight.Strikes();
            fight.Step(0.25f);
        }
        // The boss is dereferenced just when the check fails, and then it still exists, as a
        // missing one counts as beaten.
        EXPECT_TRUE(isBeaten()) << acts << SetCounters(*fight.enemies[0]);
        Man::Event().Deregister(EventDefine::Stage, listener);
    }
}
