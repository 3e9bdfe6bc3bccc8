/*
 * Tests CombatLogic together with CDLogic, which holds the cool-downs that skills and slots look
 * up. Server messages fill the list of skills, the 17 slots, the hatred list and the rune energy;
 * the tests compare the calls to the presentation with what is kept afterwards. Small tables tie a
 * skill to its template, and through it to a branch and a cool-down. Some tests act from within a
 * callback, to show what state a script finds when it is told.
 */
#include "logic/modules/combat/CombatLogic.h"

#include "logic/modules/combat/CDLogic.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct CombatLogicTest : testing::Test {
    LogicSession session;
    ConfigTables tables;
    CombatLogic& combat = session.Get<CombatLogic>();
    CDLogic& cds = session.Get<CDLogic>();
    RecordingGraphicInterface& graphics = session.graphics;

    // Skills 100 and 101 share template 1 and so cool-down 70, skill 200 uses 71, and skill 300
    // has none. Each rune option names a base and, in brackets, what a further step adds.
    CombatLogicTest() {
        tables.Add("SkillTemplate", R"(
            INT INT INT    INT  INT
            ID  Pos Branch Role CDID1
            1   3   0      0    70
            2   3   1      0    71
            3   0   -      0    -)");
        tables.Add("Skill", R"(
            INT INT        SET
            ID  TemplateID RuneOption
            100 1          FIGHTING_SKILL_LEVEL=1000(10);FIGHTING_RUNE_LEVEL=200(-1);FIGHTING_STAR_LEVEL=30(3)
            101 1          FIGHTING_RUNE_QUALITY=5(7)
            200 2          -
            300 3          -)");
        session.EnterScene();
        // Object 101 is the known other one for the tests, while 99 is never created.
        session.Tell(NewPlayer(2, 101));
        // Drops what entering the scene has sent and told, so that a test sees only its own
        // effects.
        session.Sent();
        graphics.Take();
    }

    static SkillInfo Skill(uint32_t id, uint16_t level, uint16_t star = 0) {
        SkillInfo skill;
        skill.SkillID = id;
        skill.Level = level;
        skill.RuneStar = star;
        return skill;
    }
    void Learn(std::initializer_list<SkillInfo> skills) {
        PDGetSkillsResult list;
        for (const SkillInfo& skill : skills) list.Skills.SkillList.Add(skill);
        EXPECT_EQ(session.Tell(list), "OnGetSkills()");
    }
    // Sets both the skill and its rune level; the level belongs to the slot message and not to the
    // list of learned skills.
    std::string PutIntoSlot(uint8_t slot, uint32_t skill_id, uint16_t rune_level = 1) {
        PDSkillSlotChange change;
        change.Slot = slot;
        change.Skill.SkillID = skill_id;
        change.Skill.RuneLevel = rune_level;
        return session.Tell(change);
    }
    std::string TellHatred(uint32_t obj_id) {
        PDHatred hatred;
        hatred.ObjID = obj_id;
        return session.Tell(hatred);
    }
    // Type 0 counts milliseconds and type 1 counts seconds.
    std::string StartCD(int32_t id, uint32_t total, uint8_t type = 0) {
        PDCDInfo info;
        info.ID = id;
        info.TotalTime = total;
        info.TimerType = type;
        return session.Tell(info);
    }
};

TEST_F(CombatLogicTest, UsesSkillsOnTargets) {
    session.Player().SetPos(POS(10, 10), true);
    session.Objects().GetClientObj(101)->SetPos(POS(10, 30), true);
    const auto use = [&](uint32_t target_id, const POS& target_pos) {
        combat.UseSkill_Request(100, target_id, target_pos, 7);
        return session.Receive<PDUseSkill>();
    };
    // An empty position stands for the place of the target, here Z 30. The target lies 20 further
    // along Z with the same X, so the direction is a quarter turn, 1.5708, and replaces the 7 that
    // was passed in.
    const auto atTarget = use(101, POS());
    EXPECT_EQ(atTarget.ObjID, LogicSession::PlayerObjID);
    EXPECT_EQ(atTarget.SrcPos.Z, 10);
    EXPECT_EQ(atTarget.TargetPos.Z, 30);
    EXPECT_NEAR(atTarget.Dir, 1.5708f, 1e-4f) << "towards the target";
    EXPECT_EQ(use(101, POS(5, 6)).TargetPos.Z, 6);
    // Towards oneself there is no direction to work out, so the given 7 stays.
    EXPECT_EQ(use(LogicSession::PlayerObjID, POS()).Dir, 7) << "on oneself";
    // An unknown target offers no place, so the empty position and the given direction are sent as
    // they are.
    const auto nowhere = use(99, POS());
    EXPECT_EQ(nowhere.TargetPos.Z, 0);
    EXPECT_EQ(nowhere.Dir, 7);

    PDHorseBoxResult horses;
    horses.HorseBox.IntensifyList[0].UseHorseID = 31;
    horses.HorseBox.IntensifyList.Update(0, horses.HorseBox.IntensifyList[0]);
    session.Tell(horses);
    // Without a valid skill nothing may be sent, not even the message for getting off the horse.
    combat.UseSkill_Request(INVALID_ID, 101, POS(), 7);
    EXPECT_EQ(session.Sent(), "");
    combat.UseSkill_Request(100, 101, POS(), 7);
    EXPECT_TRUE(session.Sent().starts_with("708:03FFFFFFFFFFFFFFFFFFFFFFFFFF 559:")) << "from the horse first";
}

TEST_F(CombatLogicTest, TellsOfKnownObjectsOnly) {
    // Sends the message for the unknown object 99 and then for 101, and joins the two results with
    // a bar. Text before the bar means that unknown objects are told of too, which holds for hurt
    // and damage. The member pointer names the id to fill in, since it differs between messages.
    const auto tell = [&]<class M>(M message, uint32_t M::*id) {
        message.*id = 99;
        const std::string unknown = session.Tell(message);
        message.*id = 101;
        return unknown + "|" + session.Tell(message);
    };
    EXPECT_EQ(tell(PDUseSkillResult(), &PDUseSkillResult::CasterID), "|OnUseSkillResult()");
    EXPECT_EQ(tell(PDBreakSkill(), &PDBreakSkill::CasterID), "|OnBreakSkill()");
    EXPECT_EQ(tell(PDSkillLoadSuccess(), &PDSkillLoadSuccess::CasterID), "|OnSkillLoadSuccess()");
    EXPECT_EQ(tell(PDDieAction(), &PDDieAction::ObjID), "|OnDieAction()");
    EXPECT_EQ(tell(PDHurtBack(), &PDHurtBack::TargetID), "OnHurtBack()|OnHurtBack()");
    EXPECT_EQ(tell(PDDamageInfo(), &PDDamageInfo::TargetID), "OnDamageInfo()|OnDamageInfo()");
    PDDamageInfo heal;
    // Flag 0 turns the same message into healing, with a call of its own.
    heal.DmgFlag.Set(0, true);
    EXPECT_EQ(session.Tell(heal), "OnHealInfo()");
    EXPECT_EQ(session.Tell(PDForceFieldTrigger()), "");

    PDCampUpdateResult camp;
    camp.CampRelation = -1;
    camp.CampID = 4;
    EXPECT_EQ(tell(camp, &PDCampUpdateResult::ObjID), "|OnCampUpdate(101)");
    // A relation of -1 makes 101 an enemy. Oneself and unknown objects never count as one here.
    EXPECT_TRUE(combat.IsEnemy(101));
    EXPECT_FALSE(combat.IsEnemy(LogicSession::PlayerObjID));
    EXPECT_FALSE(combat.IsEnemy(99));

    const auto other = session.Objects().GetClientLogicObj(101);
    PDBeControl control;
    control.SrcID = 7;
    // The states 0 and 2 leave 7 as the controller and state 1 releases the object. The release
    // comes last, so that there is a controller to remove.
    for (const auto& [status, controller] : {std::pair<uint8_t, uint32_t>{0, 7}, {2, 7}, {1, INVALID_ID}}) {
        control.Status = status;
        EXPECT_EQ(tell(control, &PDBeControl::TargetID), "|OnBeControl()");
        EXPECT_EQ(other->GetControlObjID(), controller) << +status;
    }
}

TEST_F(CombatLogicTest, KeepsWhoHoldsHatred) {
    // INVALID_ID ends all hatred, and with an empty list there is nobody to tell of.
    EXPECT_EQ(TellHatred(INVALID_ID), "");
    EXPECT_EQ(TellHatred(9) + TellHatred(5) + TellHatred(9), "OnHatred(9)OnHatred(5)OnHatred(9)");
    // Hearing of 9 again is told but adds no second entry, and the order of first mention stays.
    EXPECT_EQ(combat.GetHatredList(), (std::vector<uint32_t>{9, 5}));
    // Starts at 1, so that a 0 proves that the callback ran and found the list already empty.
    std::size_t left = 1;
    graphics.onCall = [&](const std::string&) { left = combat.GetHatredList().size(); };
    EXPECT_EQ(TellHatred(INVALID_ID), "OnHatred(9) OnHatred(5)");
    EXPECT_EQ(left, 0u);
    TellHatred(9);
    combat.OnLeaveScene(0);
    EXPECT_TRUE(combat.GetHatredList().empty());
}

TEST_F(CombatLogicTest, KeepsTheListOfSkills) {
    Learn({Skill(100, 3), Skill(200, 4), Skill(300, 5)});
    EXPECT_TRUE(combat.IsActiveSkill(200));
    EXPECT_FALSE(combat.IsActiveSkill(101));

    PDDeleteSkill gone;
    gone.Pos = 1;
    EXPECT_EQ(session.Tell(gone), "OnSkillDelete(1,200)");
    EXPECT_FALSE(combat.GetSkill(200).IsValid());
    // Deleting skill 200 only empties its place. The list must not close up, because the server
    // addresses skills by position and 300 has to stay at place 2.
    EXPECT_EQ(combat.GetSkills().SkillList.GetSize(), 3);
    EXPECT_EQ(combat.GetSkills().SkillList[2].SkillID, 300u);
    for (const uint8_t pos : {200, 255}) {
        gone.Pos = pos;
        EXPECT_EQ(session.Tell(gone), "") << +pos;
    }

    PDSkillChange change;
    change.Skill = Skill(101, 8);
    change.Pos = 0;
    EXPECT_EQ(combat.GetSkills().SkillList[0].GetTemplateID(), 1);
    EXPECT_EQ(session.Tell(change), "OnSkillChange(0,101)");
    change.Pos = 200;
    EXPECT_EQ(session.Tell(change), "");

    PDSkillLevelUp up;
    for (const uint32_t id : {uint32_t{INVALID_ID}, 300u, 999u}) {
        SkillLevelUp_Info info;
        info.SkillID = id;
        info.Level = 60;
        up.LevelUpList.Update(up.LevelUpList.GetSize(), info);
    }
    // One call stands for the whole list of changes, with 255 and INVALID_ID in place of a
    // position and a skill.
    EXPECT_EQ(session.Tell(up), "OnSkillChange(255,4294967295)");
    EXPECT_EQ(combat.GetSkill(300).Level, 60);
    // Skill 999 was never learned, so its new level is dropped, and looking it up gives an empty
    // skill of level 1.
    EXPECT_EQ(combat.GetSkill(999).Level, 1);

    session.Client().Stop();
    EXPECT_EQ(combat.GetSkills().SkillList.GetSize(), 0);
}

TEST_F(CombatLogicTest, AReorderedListKeepsEachSkillsConfiguration) {
    Learn({Skill(100, 1), Skill(200, 1)});
    // Both skills look up their configuration before the list changes. Afterwards 200 stands at
    // place 0, where 100 was, and must not answer with branch 0. Skill 999 takes the old place of
    // 200 in the same way.
    EXPECT_EQ(combat.GetSkill(100).GetBranch(), 0);
    EXPECT_EQ(combat.GetSkill(200).GetBranch(), 1);
    Learn({Skill(200, 1), Skill(999, 1)});
    EXPECT_EQ(combat.GetSkill(200).GetBranch(), 1);
    EXPECT_EQ(combat.GetSkill(999).GetTemplateID(), -1) << "no table knows it";
}

TEST_F(CombatLogicTest, FindsTheSlotsOfPositions) {
    PDGetSkillSlotResult all;
    // Each slot gets the skill 1000 + its index, so the skill that is found tells its slot.
    for (int i = 0; i < 17; ++i) all.SkillSlot.SkillSlotList[i].SkillID = 1000u + static_cast<uint32_t>(i);
    // After a full list a single call with 255 covers the cool-downs of all slots.
    EXPECT_EQ(session.Tell(all), "OnSkillSlotCDChange(255) OnGetSkillSlots()");
    const struct {
        // Position 0 is slot 0 in both branches. Positions 1 to 6 are the slots 1 to 6 in branch 0
        // and 7 to 12 in branch 1, and positions 7 to 10 are the slots 13 to 16 for both. So
        // position 3 of branch 1 is slot 9.
        int branch, pos, slot;
    } cases[] = {{0, 0, 0}, {0, 1, 1},  {0, 6, 6},  {0, 7, 13},  {0, 10, 16}, {1, 0, 0}, {1, 1, 7},
                 {1, 3, 9}, {1, 6, 12}, {1, 8, 14}, {0, 11, -1}, {0, -1, -1}, {3, 1, -1}};
    for (const auto& [branch, pos, slot] : cases) {
        session.Player().SetBranch(static_cast<uint8_t>(branch));
        const SkillSlotInfo* found = combat.GetSkillSlotBySkillPos(static_cast<SKILL_POS>(pos));
        EXPECT_EQ(found ? static_cast<int>(found->SkillID) - 1000 : -1, slot) << branch << "," << pos;
        // Cases without a slot stop here, as -1 would turn into slot 255 in the way back.
        if (!found) continue;
        EXPECT_EQ(CombatLogic::Get_SKILL_POS_2_SLOT(static_cast<uint8_t>(branch), static_cast<uint8_t>(slot)), pos);
    }
    EXPECT_EQ(combat.GetSkillSlot(17), nullptr);
}

TEST_F(CombatLogicTest, ChangesSlotsAndRunes) {
    uint32_t before = 0;
    graphics.Watch<SkillSlotInfo>([&](const SkillSlotInfo& old) { before = old.SkillID; });
    EXPECT_EQ(PutIntoSlot(3, 100), "OnSkillSlotCDChange(3) OnSkillSlotChange()");
    // With the same skill only the rune level changes, so the cool-down of the slot isn't told
    // again. The watcher gets the old content, which is 100 by now.
    EXPECT_EQ(PutIntoSlot(3, 100, 6), "OnSkillSlotChange()");
    EXPECT_EQ(before, 100u);
    EXPECT_EQ(PutIntoSlot(17, 100), "");
    EXPECT_EQ(combat.GetRuneLevel(100), 6);
    // A skill that lies in no slot counts with rune level 1.
    EXPECT_EQ(combat.GetRuneLevel(999), 1);

    PDSpreadRune spread;
    spread.SlotPos = 3;
    EXPECT_EQ(session.Tell(spread), "OnSpreadRune()");
    EXPECT_EQ(combat.GetSkillSlot(3)->IsSpread, 1);
    spread.SlotPos = 17;
    EXPECT_EQ(session.Tell(spread), "");
    EXPECT_EQ(session.Tell(PDDieRewardSpread()), "OnDieRewardSpread()");
    EXPECT_EQ(session.Tell(PDNotifyRuneBall()), "OnNotifyRuneBall()");

    PDUpdateRuneEnergy energy;
    const auto tellEnergy = [&](uint8_t type, uint8_t percent) {
        energy.RuneEnergyType = type;
        energy.RuneEnergyPercent = percent;
        return session.Tell(energy);
    };
    EXPECT_EQ(tellEnergy(2, 99), "OnRuneEnergyUpdate(0)");
    EXPECT_FALSE(combat.IsRuneEnergyPercentFull(2));
    // The call carries the percentage before the change: first 0, then 99. Only 100 counts as
    // full.
    EXPECT_EQ(tellEnergy(2, 100), "OnRuneEnergyUpdate(99)");
    EXPECT_TRUE(combat.IsRuneEnergyPercentFull(2));
    EXPECT_EQ(tellEnergy(3, 100), "OnRuneEnergyUpdate(0)");
    // Type 3 is told but not kept, so its energy stays at 0.
    EXPECT_EQ(combat.GetRuneEnergyPercent(3), 0);

    combat.EquipRune_OnRequest(1, 2, 3);
    combat.UnequipRune_OnRequest(1, 2);
    combat.ResetRune_OnRequest(4);
    combat.MountRune_OnRequest(5, 6);
    // Taking a rune off uses the same message as putting one on, with FFFFFFFF in place of the
    // rune.
    EXPECT_EQ(session.Sent(), "592:010203000000 592:0102FFFFFFFF 593:04 589:0506");
}

TEST_F(CombatLogicTest, AddsUpTheFightingPowerOfASkill) {
    EXPECT_EQ(combat.SkillFighting(100, false), 0) << "not learned";
    // With true a skill that isn't learned is valued at its bases alone, 1230 in all.
    EXPECT_EQ(combat.SkillFighting(100, true), 1000 + 200 + 30);
    EXPECT_EQ(combat.SkillFighting(999, true), 0);
    PutIntoSlot(3, 100, 9);
    Learn({Skill(100, 5, 2), Skill(200, 5)});
    // Level 5 adds four steps of 10 and star 2 adds two steps of 3, which makes 1276. Rune level 9
    // adds nothing to its 200, because the argument there is -1.
    EXPECT_EQ(combat.SkillFighting(100, false), 1000 + 4 * 10 + 200 + 30 + 2 * 3) << "an argument of -1 counts nothing";
    EXPECT_EQ(combat.SkillFighting(200, false), 0) << "its row names no fighting power";
}

TEST_F(CombatLogicTest, CoolDownsShowOnTheirSlots) {
    PutIntoSlot(3, 100);
    PutIntoSlot(4, 101);
    PutIntoSlot(9, 200);
    PutIntoSlot(0, 300);
    graphics.Take();
    // The type of the argument picks the overload: 8 bits mean a slot, 32 bits a skill. Without
    // the braces and types the calls would be ambiguous.
    EXPECT_FALSE(combat.IsCD(uint8_t{3}));
    // Skills 100 and 101 share cool-down 70, so both their slots are told before the cool-down
    // itself; slot 9 isn't.
    EXPECT_EQ(StartCD(70, 500), "OnSkillSlotCDChange(3) OnSkillSlotCDChange(4) OnInitCD()");
    EXPECT_EQ(StartCD(-1, 500), "");
    EXPECT_TRUE(combat.IsCD(uint8_t{3}));
    EXPECT_TRUE(combat.IsCD(uint32_t{101}));
    EXPECT_FALSE(combat.IsCD(uint8_t{9}));
    EXPECT_FALSE(combat.IsCD(uint8_t{17}));
    EXPECT_FALSE(combat.IsCD(uint32_t{300})) << "it needs no rest";
    // Slot 0 holds skill 300, whose template names no cool-down.
    EXPECT_EQ(combat.FindCDItem(0), nullptr);

    session.Step(499);
    // The entry remains after its end: 1 ms is left after 499, then 0, and it can still be
    // corrected.
    EXPECT_EQ(combat.FindCDItem(4)->GetLeftTime(), 1u);
    session.Step(1);
    EXPECT_FALSE(combat.IsCD(uint8_t{3}));
    EXPECT_EQ(combat.FindCDItem(4)->GetLeftTime(), 0u);

    PDCDInfoUpdate correction;
    correction.ID = 70;
    correction.RemainTick = 200;
    // A correction starts a finished cool-down again with 200 ms left and tells both slots, while
    // its total stays at 500. It must not create one that is unknown.
    EXPECT_EQ(session.Tell(correction), "OnSkillSlotCDChange(3) OnSkillSlotCDChange(4) OnUpdateCD()");
    EXPECT_TRUE(combat.IsCD(uint8_t{3}));
    EXPECT_EQ(cds.FindCD(70)->TotalTime, 500u);
    correction.ID = 72;
    EXPECT_EQ(session.Tell(correction), "") << "it has never run";
    EXPECT_EQ(cds.FindCD(72), nullptr);

    StartCD(71, 30, 1);
    session.Step(1000);
    // With type 1 the total of 30 means seconds, so 1000 ms take off just 1.
    EXPECT_EQ(cds.FindCD(71)->GetLeftTime(), 29u) << "seconds of the server";
}

TEST_F(CombatLogicTest, AListenerMayStartAnotherCoolDown) {
    const CD* told = nullptr;
    graphics.Watch<CD>([&](const CD& cd) { told = &cd; });
    graphics.onCall = [&](const std::string&) {
        graphics.onCall = nullptr;
        cds.SetGlobalCD(500);
    };
    PDCDList list;
    for (const int id : {70, 71}) {
        PDCDInfo info;
        info.ID = id;
        info.TotalTime = 100;
        list.CdList.Update(list.CdList.GetSize(), info);
    }
    PutIntoSlot(3, 100);
    session.Tell(list);
    // Compares addresses: the presentation is handed the kept cool-down itself and no copy, so it
    // has to stay at its place. The last one told is the last of the list, 71.
    EXPECT_EQ(told, cds.FindCD(71));
    EXPECT_TRUE(cds.IsCD(70));
    EXPECT_TRUE(cds.IsGlobalCD());
    // Exactly at its length of 500 ms the global cool-down is over. Only the clock moves here,
    // without a step of the client.
    session.clock.Advance(500);
    EXPECT_FALSE(cds.IsGlobalCD());
}
