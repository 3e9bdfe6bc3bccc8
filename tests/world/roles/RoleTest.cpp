/*
 * Checks the life of a role: how its strength comes from tables, how it is born, dies and returns
 * from the pool, and how body, weapon and clothes change while models are still loading. The
 * fixture builds an arena and reaches the roles through the role manager; its Listen helpers write
 * event names into one string, from which Heard tells both the number and the order of events. A
 * model added as Late stays away until Deliver is called, so a test decides what happens while a
 * load is under way. The last test stands apart and reads rows of a text table.
 */
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "logic/objects/ClientPlayer.h"
#include "support/game/Arena.h"
#include "support/game/RoleChecks.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleWeapon.h"
#include "world/roles/AttributeConfig.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RolePartner.h"
#include "world/roles/RoleValueHandleCenter.h"
#include "world/scene/OldSceneLogic.h"
#include "world/scene/ScenesManager.h"
#include "world/targeting/TargetCollector.h"

using base::Ref;
using base::Vec3;
using Value = RoleStateValue;

namespace {

class RoleTest : public testing::Test, public base::Tracked {
protected:
    void Listen(Role& role, EventNotify type, const char* name) {
        role.AddEvent(type, [this, name](EventNotify, Role&, const RoleEventParam*) { heard += name; });
    }
    void Listen(GlobleMSGType type, const char* name) {
        Man::Message().Register(type, [this, name](const base::ObjectRef&, MSGArgs&) { heard += name; });
    }
    // Empties the string as it is read, so each check sees only what has happened since the one
    // before.
    std::string Heard() { return std::exchange(heard, {}); }
    // Ignores the role and the value handed in, so a result depends only on the kinds, order and
    // priorities of the handlers.
    static HandleValue Gives(float value) {
        return [value](Role&, float, float, std::span<const base::Variant>) { return value; };
    }

    // Declared before arena and so destroyed after it: a listener that fires while the arena is
    // torn down still has a string to write to.
    std::string heard;
    Arena arena;
    RoleManager& roles = *Man::Roles();
};

} // namespace

TEST_F(RoleTest, AMonsterHasTheStrengthOfItsLevelOrOfItsMap) {
    AddToTable<AttributeConfig>(R"({"m_Data": {"7": {"ComAttrs": [0, 70]}, "112": {"ComAttrs": [0, 500, 0, 40]},
                                               "105": {"ComAttrs": [0, 200, 0, 20]}}})");
    AddToTable<MonsterLevelAttrConfig>(R"({
        "mMonsterLevelAttrList": [{"level": 12, "attrID": 112}, {"level": 5, "attrID": 105}],
        "mMonsterAttrRefixList": [{"attrID": 8, "attrRefixs": [2, 1, 0.5, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1]}]})");
    arena.SpawnPlayer();
    Man::Scene()->mapInfo.MapLevel = 5;
    // Attribute 8 has no row of its own, so the row of the level is multiplied by its refixes,
    // which start at entry 1: level 12 leads to row 112, giving 500 * 2 = 1000 and 40 * 0.5 = 20.
    // An InitLevel of 0 takes the map's level 5 and so row 105: 200 * 2 = 400 and 20 * 0.5 = 10.
    // Attribute 7 has its own row, which gives 70 whatever the level, and 0 for the entry its list
    // lacks. A level of -1 becomes 0.
    for (const auto& [row, level, hp, third] : {std::tuple{R"("InitLevel": 12, "InitAttrID": 8)", 12, 1000.0f, 20.0f},
                                                {R"("InitLevel": 0, "InitAttrID": 8)", 5, 400.0f, 10.0f},
                                                {R"("InitLevel": 12, "InitAttrID": 7)", 12, 70.0f, 0.0f},
                                                {R"("InitLevel": 3, "InitAttrID": 7)", 3, 70.0f, 0.0f},
                                                {R"("InitLevel": -1, "InitAttrID": 7)", 0, 70.0f, 0.0f}}) {
        const Role& monster = arena.SpawnMonster({0, 0, 9}, {.row = row});
        EXPECT_EQ(monster.Level(), level) << row;
        EXPECT_FLOAT_EQ(monster.HP(), hp) << row;
        EXPECT_FLOAT_EQ(monster.Attribute().GetAllAttrByIndex(3), third) << row;
    }
}

TEST_F(RoleTest, IsMadeFromItsRowDiesAndComesBackFromThePool) {
    AddToTable<AttributeConfig>(R"({"m_Data": {"7": {"ComAttrs": [0, 1000, 0, 0, 0, 0.2]}}})");
    arena.AddRoleRow({.row = R"("InitAttrID": 7)"}, 1001);
    Role* role = roles.CreatRole(1001, false);
    ASSERT_TRUE(dynamic_cast<Monster*>(role));
    const std::uint32_t id = role->ID();
    EXPECT_EQ(roles.FindRole(id), role);
    Listen(*role, EventNotify::UpdateBody, "UpdateBody ");
    Listen(*role, EventNotify::ModelChange, "ModelChange ");
    Listen(*role, EventNotify::Awake, "Awake");
    Listen(*role, EventNotify::Death, "Death ");
    Listen(GlobleMSGType::RoleBorn, "RoleBorn ");
    Listen(GlobleMSGType::RoleDie, "RoleDie");
    role->Awake();
    role->Awake();
    EXPECT_EQ(Heard(), "UpdateBody ModelChange RoleBorn Awake");
    EXPECT_EQ(role->Group(), GroupType::BadGuy);
    EXPECT_GE(id, 0xF0000000);
    // The entry of 0.2 raises the 1000 by a fifth: 1000 * 1.2.
    EXPECT_FLOAT_EQ(role->HP(), 1200);

    role->ValueCenter().AddValueHandle(RoleValueType::LastHarm, ValueHandleType::PecentChange, Gives(1.2f));
    role->ValueCenter().AddValueHandle(RoleValueType::LastHarm, ValueHandleType::AddChange, Gives(10));
    // The percentage goes first: 100 * 1.2 + 10 = 130, while adding first would give 110 * 1.2 =
    // 132.
    EXPECT_FLOAT_EQ(role->ValueCenter().GetHandledValue(RoleValueType::LastHarm, 100), 130);

    // The role dies in the middle of a state, so its next life would show a counter that the state
    // had failed to take back.
    role->Behavior().Start<HitDown>(HitDown::CreatParam(1, Vec3::Forward));
    role->Die();
    role->Die();
    EXPECT_EQ(role->HP(), 0);
    EXPECT_EQ(Heard(), "Death RoleDie");
    // The Ref empties although the object lives on in the pool, which is why the plain pointer can
    // still be compared below.
    const Ref<Role> old = role;
    role->Destroy();
    EXPECT_FALSE(old);
    EXPECT_FALSE(roles.FindRole(id));
    EXPECT_TRUE(TargetCollector::Instance().Targets().empty());

    ASSERT_EQ(roles.CreatRole(1001, true), role);
    // The listener of RoleBorn is registered with the message centre, not with the role, and so
    // survives the destruction.
    EXPECT_EQ(Heard(), "RoleBorn ") << "the listeners of its last life are gone";
    arena.Step();
    // A new id for the new life keeps the old id from finding a role that merely uses the same
    // object.
    EXPECT_NE(role->ID(), id);
    EXPECT_FALSE(role->IsDead());
    EXPECT_FLOAT_EQ(role->HP(), 1200);
    EXPECT_EQ(SetCounters(*role), "");
    EXPECT_FLOAT_EQ(role->ValueCenter().GetHandledValue(RoleValueType::LastHarm, 100), 100);
}

TEST_F(RoleTest, OnlyMonstersAndNpcsComeFromTheTable) {
    EXPECT_FALSE(roles.CreatRole(arena.AddRoleRow({.row = R"("mRoleType": 1)"}), true));
    Role* npc = roles.CreatRole(arena.AddRoleRow({.row = R"("mRoleType": 2)"}), true);
    ASSERT_TRUE(dynamic_cast<Npc*>(npc));
    EXPECT_FALSE(npc->IsTargetAvailable());
}

TEST_F(RoleTest, CountersNeverGoBelowZero) {
    Monster& role = arena.SpawnMonster();
    // Must not count to -1: then the two rises and one fall below would end at 0 and the state
    // would read as off. Held at 0, the count runs 0, 1, 2, 1.
    role.SetStateValue(Value::BaTi, false);
    role.SetStateValue(Value::BaTi, true);
    role.SetStateValue(Value::BaTi, true);
    role.SetStateValue(Value::BaTi, false);
    EXPECT_TRUE(role.GetStateValue(Value::BaTi));
    role.SetStateValue(Value::BaTi, false);
    EXPECT_FALSE(role.GetStateValue(Value::BaTi));
}

TEST_F(RoleTest, AttributesAddTheirFlowAndRates) {
    RoleAttribute& values = arena.SpawnMonster().Attribute();
    values.SetFlowAttr(EnumComAttr_ATTACK, 20);
    values.SetBaseAttr(EnumComAttr_ATTACK_RATE, 0.5f);
    // The flow is added before the rate applies. With a base of 100 that makes (100 + 20) * 1.5 =
    // 180; the other order would give 170.
    EXPECT_FLOAT_EQ(values.GetAttrByIndex(EnumComAttr_ATTACK), 180);
    values.SetHP(-5);
    EXPECT_EQ(values.GetHP(), 0);
    values.SetHP(1e6f);
    EXPECT_EQ(values.GetHP(), 1000);
    values.SetFlowAttr(EnumComAttr_SELF_MOVESPEEDRATE_REFIX, 1);
    // A refix of 1 does not double the speed; the gain stops at half.
    EXPECT_FLOAT_EQ(values.GetMoveSpeed(), 1.5f * Arena::Speed);
    values.StartForBattle();
    values.SetFlowAttr(EnumComAttr_TARGET_MOVESPEEDRATE_REFIX, 1);
    EXPECT_FLOAT_EQ(values.GetMoveSpeed(), 0.5f * Arena::Speed);
}

TEST_F(RoleTest, TheSetterOfTheHighestPriorityHasTheLastWord) {
    RoleValueHandleCenter& centre = arena.SpawnMonster().ValueCenter();
    constexpr auto Harm = RoleValueType::LastHarm;
    centre.AddValueHandle(Harm, ValueHandleType::PecentChange, Gives(-3));
    // A factor of -3 leaves the value alone instead of turning it into -300.
    EXPECT_EQ(centre.GetHandledValue(Harm, 100), 100);
    centre.AddValueHandle(Harm, ValueHandleType::SetChange, Gives(1));
    centre.AddValueHandle(Harm, ValueHandleType::SetChange, Gives(2));
    // Of two setters with equal priority the one added first stands.
    EXPECT_EQ(centre.GetHandledValue(Harm, 100), 1);
    centre.AddValueHandle(Harm, ValueHandleType::SetChange, Gives(3), SetHandlePriority::Skill);
    EXPECT_EQ(centre.GetHandledValue(Harm, 100), 3);
}

TEST_F(RoleTest, ABodyThatComesLateFindsItsRoleWhereItWasPut) {
    arena.AddModel(77, TestAssets::Late);
    Monster& role = arena.SpawnMonster({}, {.row = R"("mModel": 77)"});
    // There is no node to move yet, so the role itself must remember the place and hand it to the
    // body when that arrives.
    role.SetPosition({3, 0, 4});
    arena.Step(0.1f);
    EXPECT_FALSE(role.GetTrans());
    arena.assets.Deliver(77);
    ASSERT_TRUE(arena.StepUntil([&] { return role.IsRender(); }));
    EXPECT_TRUE(IsAt(role, {3, 0, 4}));
    EXPECT_EQ(RoleManager::GetRoleByGameObject(role.GetTrans()), &role);
}

TEST_F(RoleTest, ASecondChangeOfBodyBreaksTheFirstOff) {
    arena.AddModel(77, TestAssets::Late);
    Monster& role = arena.SpawnMonster({1, 0, 1});
    role.ChangeBody(77, [&](auto&&...) { heard += "first"; });
    role.ChangeBody(Arena::OtherModel, [&](auto&&...) { heard += "second"; });
    // Arrives after the second change has replaced the first, so neither its body nor its callback
    // may come through.
    arena.assets.Deliver(77);
    arena.Step(0.2f);
    EXPECT_EQ(Heard(), "second");
    EXPECT_TRUE(role.GetTrans()->Name().starts_with("model9002"));
    EXPECT_TRUE(IsAt(role, {1, 0, 1}));
}

TEST_F(RoleTest, ALoadOutlivedByItsRoleGivesTheNextOneNoBody) {
    arena.AddModel(77, TestAssets::Late);
    arena.SpawnMonster({}, {.row = R"("mModel": 77)"}).Destroy();
    // May get the pooled object of the role just destroyed, for which the load of model 77 is
    // still open.
    Monster& next = arena.SpawnMonster();
    arena.assets.Deliver(77);
    arena.Step(0.2f);
    EXPECT_TRUE(next.GetTrans()->Name().starts_with("model9001"));
}

TEST_F(RoleTest, TheMainPlayerHoldsItsWeaponAndChangesItNotTooOften) {
    MainPlayer& player = arena.SpawnPlayer();
    RoleWeapon& weapons = player.Weapons();
    Listen(player, EventNotify::WeaponChange, "changed ");
    EXPECT_EQ(roles.Current(), &player);
    arena.Step(5.1f);
    EXPECT_EQ(player.GetTrans()->AllBelow<WeaponInfo>().size(), 1u);
    weapons.ChangeWeapon();
    EXPECT_EQ(Heard(), "changed ");
    // A change is refused 4.9 s after the last accepted one and allowed 0.2 s later, so the
    // refused attempt does not start the wait anew.
    arena.Step(4.9f);
    weapons.ChangeWeapon();
    EXPECT_EQ(Heard(), "");
    arena.Step(0.2f);
    weapons.ChangeWeapon();
    EXPECT_EQ(Heard(), "changed ");

    weapons.EnableWeapon(false);
    weapons.EnableWeapon(false);
    // Switching off is counted: two calls with false need two with true before the weapon shows
    // again.
    weapons.EnableWeapon(true);
    EXPECT_EQ(player.GetTrans()->AllBelow<WeaponInfo>().size(), 0u);
    weapons.EnableWeapon(true);
    EXPECT_EQ(player.GetTrans()->AllBelow<WeaponInfo>().size(), 1u);
}

TEST_F(RoleTest, AWeaponIsItselfAgainWithoutItsDisguise) {
    constexpr std::uint32_t Broom = 501;
    arena.tables.Add("Equip", "INT SET\nID ModeLSet\n501 0=0(502)");
    arena.assets.Template(502, "broom")->Add<WeaponInfo>()->type = WEAPON_MATERIAL_TYPE::ChuiZi;
    MainPlayer& player = arena.SpawnPlayer();
    for (const std::uint32_t item : {Broom, std::uint32_t{ClientLogic::INVALID_ID}}) {
        player.Data().SetEquip(ClientLogic::PLAYER_EQUIP_FASHION_WEAPON1, item);
        player.UpdatePlayerRender();
        arena.Step(0.2f);
        EXPECT_EQ(player.WeaponMaterialType() == WEAPON_MATERIAL_TYPE::ChuiZi, item == Broom);
    }
}

TEST_F(RoleTest, WhoWearsNothingStillHasHisWeaponOnceThatIsKnown) {
    MainPlayer& player = arena.SpawnPlayer();
    player.Weapons().ClearCurrentWeapon();
    player.Data().CleanUpEquip();
    player.UpdatePlayerRender();
    EXPECT_EQ(player.Weapons().CurrentWeapon(), nullptr);
    // An empty record differs from no record: the list of items stays empty, but it is now known
    // that he wears nothing, and that is enough to give him his weapon.
    player.Data().SetEquip(ClientLogic::PDPlayerModelInfo());
    EXPECT_TRUE(player.Data().EquipID().empty());
    player.UpdatePlayerRender();
    arena.Step(0.2f);
    EXPECT_EQ(player.GetTrans()->AllBelow<WeaponInfo>().size(), 1u);
}

TEST_F(RoleTest, WhoIsTransformedShowsHisNewClothesAfterwards) {
    enum Model { Coat = 77, Cape = 78, Beast = 79 };
    arena.tables.Add("Equip", "INT SET\nID ModeLSet\n601 0=0(77)\n602 0=0(78)");
    for (const int model : {Coat, Cape, Beast}) arena.AddModel(model, TestAssets::Late);
    MainPlayer& player = arena.SpawnPlayer();
    const auto wear = [&](std::uint32_t clothes) {
        player.Data().SetEquip(ClientLogic::PLAYER_EQUIP_FASHION_BODY, clothes);
        player.UpdatePlayerRender();
        arena.Step(0.2f);
    };
    const auto looksLike = [&](const char* model) {
        arena.Step(0.2f);
        return player.GetTrans()->Name().starts_with(model);
    };
    const int beast = arena.AddRoleRow({.row = R"("mModel": 79)"});
    player.ChangeToOtherRole(beast);
    // The beast is still loading here; the clothes are to be kept for later and must not replace
    // the transformation.
    wear(601);
    arena.assets.Deliver(Beast);
    EXPECT_TRUE(looksLike("model79")) << "put on while he changed";
    wear(602);
    EXPECT_TRUE(looksLike("model79"));
    player.RecoverOldBody();
    wear(601);
    arena.assets.Deliver(Coat);
    // The cape arrives last but is out of date, since 601 was put on after the recovery began.
    arena.assets.Deliver(Cape);
    EXPECT_TRUE(looksLike("model77")) << "put on while he changed back";
    EXPECT_EQ(player.Data().ModeData.idleAni, player.Weapons().WeaponIdleAni());
}

TEST_F(RoleTest, ATransformationThatDoesNotComeLeavesHimInHisNewClothes) {
    arena.tables.Add("Equip", "INT SET\nID ModeLSet\n601 0=0(77)\n602 0=0(78)");
    arena.AddModel(77);
    arena.AddModel(78);
    MainPlayer& player = arena.SpawnPlayer();
    arena.AddModel(79, TestAssets::Late);
    for (const int clothes : {601, 602}) {
        // Shows two ways to fail: model 79 is never delivered and is given up through StayAsItIs,
        // while model 404 was not added at all.
        player.ChangeToOtherRole(arena.AddRoleRow({.row = clothes == 601 ? R"("mModel": 79)" : R"("mModel": 404)"}));
        player.Data().SetEquip(ClientLogic::PLAYER_EQUIP_FASHION_BODY, static_cast<std::uint32_t>(clothes));
        player.UpdatePlayerRender();
        if (clothes == 601) player.StayAsItIs();
        arena.Step(0.5f);
        EXPECT_TRUE(player.GetTrans()->Name().starts_with(clothes == 601 ? "model77" : "model78"));
    }
}

TEST_F(RoleTest, NewClothesComeThoughATransformationHasCutInAndDoesNotCome) {
    enum Model { Coat = 77, Beast = 79 };
    arena.tables.Add("Equip", "INT SET\nID ModeLSet\n601 0=0(77)");
    for (const int model : {Coat, Beast}) arena.AddModel(model, TestAssets::Late);
    MainPlayer& player = arena.SpawnPlayer();
    player.Data().SetEquip(ClientLogic::PLAYER_EQUIP_FASHION_BODY, 601);
    player.UpdatePlayerRender();
    player.ChangeToOtherRole(arena.AddRoleRow({.row = R"("mModel": 79)"}));
    // Gives the transformation up while the coat is still on its way; that load has to count
    // again, or the player would keep his old look.
    player.StayAsItIs();
    arena.assets.Deliver(Coat);
    arena.Step(0.2f);
    EXPECT_TRUE(player.GetTrans()->Name().starts_with("model77"));
    EXPECT_EQ(player.Data().ModeData.idleAni, player.Weapons().WeaponIdleAni());
}

TEST_F(RoleTest, NewsOfTheMainPlayerKeepItsRoleUnlessTheJobHasChanged) {
    const Ref<MainPlayer> player = &arena.SpawnPlayer({3, 0, 4});
    auto& record = arena.session.Player();
    roles.UpdateMainPlayer(record);
    EXPECT_EQ(roles.Current(), player.Get());
    // Makes the role's job differ from the one in the record, which calls for a new role at the
    // same place.
    player->SetJopType(2);
    roles.UpdateMainPlayer(record);
    EXPECT_FALSE(player);
    ASSERT_TRUE(roles.Current());
    EXPECT_TRUE(IsAt(*roles.Current(), {3, 0, 4}));
}

TEST_F(RoleTest, AnNpcNoticesWhoComesNear) {
    MainPlayer& player = arena.SpawnPlayer({20, 0, 0});
    auto& npc = dynamic_cast<Npc&>(*roles.CreatRole(arena.AddRoleRow({.row = R"("mRoleType": 2)"}), true));
    const auto nearAt = [&](float x) {
        player.SetPosition({x, 0, 0});
        arena.Step(0.2f);
        return std::ranges::count(npc.TriggerRoles(), &player);
    };
    EXPECT_EQ(nearAt(20), 0);
    EXPECT_EQ(nearAt(1.2f), 1);
    EXPECT_EQ(nearAt(20), 0);
}

TEST_F(RoleTest, APlayerWhoDiesStaysAndIsRevived) {
    MainPlayer& player = arena.SpawnPlayer();
    arena.Step();
    player.Die();
    // A monster's death would be over by then; the player's role has to stay, since the revival
    // works on the same object.
    arena.Step(8);
    ASSERT_EQ(roles.Current(), &player);
    EXPECT_TRUE(player.IsDead());
    player.Resurrection();
    arena.Step();
    EXPECT_EQ(player.HP(), 1000);
    EXPECT_EQ(SetCounters(player), "");
}

TEST_F(RoleTest, RolesGoWithTheMapAndThePlayersFightEnds) {
    MainPlayer& player = arena.SpawnPlayer();
    const Ref<Role> monster = &arena.SpawnMonster({0, 0, 3});
    arena.Step();
    player.Behavior().Start<HitBack>(HitBack::CreatParam(1, Vec3::Right));
    OldSceneLogic().Exit();
    EXPECT_FALSE(player.Behavior().IsState<HitBack>());
    arena.LeaveMap();
    EXPECT_FALSE(monster || roles.Current());
    arena.EnterMap();
    arena.Step(0.5f);
    EXPECT_TRUE(roles.Current());
    EXPECT_TRUE(arena.SpawnMonster().GetTrans());
}

TEST(MapFightConfigData, IsReadFromTheCellsOfATextRow) {
    MapFightConfigData row;
    EXPECT_FALSE(row.ReadLine(std::vector<std::string>{"12", "1.5", "0.5"}));
    EXPECT_TRUE(row.ReadLine(std::vector<std::string>{"12", "1.5", "0.5", "80"}));
    // Each bad row has 1 in its other cells, yet the check below finds the values of the good row:
    // a level that cannot be read throws before anything is stored. 70000 is a number but is
    // refused for its size.
    for (const std::string wrong : {"", "x", "70000"})
        EXPECT_THROW(row.ReadLine(std::vector<std::string>{wrong, "1", "1", "1"}), base::FormatError);
    // The last cell is a percentage, so 80 is stored as 0.8.
    EXPECT_EQ(std::tuple(row.uiMapLevel, row.fHardRefix, row.fRoughRefix, row.fFightRate),
              std::tuple(12, 1.5f, 0.5f, 0.8f));
}
