/*
 * Checks how client objects turn messages, tables and setters into the values the game reads. Most
 * objects are filled directly; following another object needs a LogicSession, whose steps give the
 * objects their beat. ConfigTables are built from text, a line of types, a line of column names
 * and then the rows, and must be filled before LoadData looks up a template. The main player's
 * tests add a property box, recomputed by FlushProperty, and an event box that reports changes of
 * scene.
 */
#include "base/Log.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/FakeGameplay.h"

using namespace ClientLogic;

TEST(ClientObj, CountsItsBarsOfHitPoints) {
    ClientObj obj;
    EXPECT_FALSE(obj.IsValid());
    EXPECT_TRUE(obj.IsDie());
    EXPECT_EQ(obj.GetHPPct(), 0) << "without hit points";
    obj.SetMaxHP(1000);
    obj.SetCurHP(300);
    obj.SetStoreHP(2);
    obj.SetMaxStoreHP(4);
    // Two stored bars of 1000 plus the current 300. The maximum counts the current bar on top of
    // the four stored ones, (4 + 1) * 1000, and 2300 / 5000 gives 0.46.
    EXPECT_EQ(obj.GetRealHP(), 2300);
    EXPECT_EQ(obj.GetRealMaxHP(), 5000);
    EXPECT_FLOAT_EQ(obj.GetHPPct(), 0.46f);
    // A negative number of stored bars counts as none, instead of taking 3000 away.
    obj.SetStoreHP(-3);
    EXPECT_EQ(obj.GetRealHP(), 300);
    obj.SetMaxHP(std::numeric_limits<int32_t>::max());
    // 5 * 2147483647 = 10737418235 doesn't fit into 32 bits, so the product has to be made in 64.
    EXPECT_EQ(obj.GetRealMaxHP(), 5 * int64_t{std::numeric_limits<int32_t>::max()});
}

TEST(ClientObj, FollowsItsVehicleOrController) {
    LogicSession session(FakeGameplay::Use);
    session.EnterScene();
    session.Tell(NewPlayer(2, 101));
    session.Tell(NewPlayer(3, 102));
    const auto rider = session.Objects().GetClientPlayer(101), leader = session.Objects().GetClientPlayer(102);
    leader->SetPos(POS(5, 5), true);
    leader->SetDir(2);
    session.Step();
    EXPECT_EQ(rider->GetPos().X, 0);
    // A controller passes on its position in the next step, but not its direction.
    rider->SetControlObjID(102);
    session.Step();
    EXPECT_EQ(rider->GetPos().X, 5);
    EXPECT_EQ(rider->GetDir(), 0) << "only a vehicle turns its rider";
    rider->SetVehicleObjID(102);
    // A gap of 0.1 is left alone and one of 0.2 is closed, so the rider doesn't follow tiny
    // movements.
    leader->SetPos(POS(5.1f, 5), true);
    session.Step();
    EXPECT_EQ(rider->GetPos().X, 5) << "near enough";
    leader->SetPos(POS(5.2f, 5), true);
    session.Step();
    EXPECT_EQ(rider->GetPos().X, 5.2f);
    EXPECT_EQ(rider->GetDir(), 2);
    // No object has the id 999: the step has to get by without a vehicle to follow.
    rider->SetVehicleObjID(999);
    session.Step();
}

TEST(ClientObj, KeepsEffectsByInstance) {
    ClientLogicObj obj;
    ClientEffectParam effect;
    effect.EffectInsID = 7;
    effect.EffectID = 40;
    obj.AddEffectInfo(effect);
    // The instance is 7 again, so this replaces the entry instead of adding a second one.
    // GetEffect searches by EffectID, while RemoveEffectInfo and IsHasEffectInfo go by the
    // instance.
    effect.StackNum = 3;
    obj.AddEffectInfo(effect);
    EXPECT_EQ(obj.GetEffectList().size(), 1u);
    EXPECT_EQ(base::Deref(obj.GetEffect(40)).StackNum, 3);
    EXPECT_EQ(obj.GetEffect(41), nullptr);
    EXPECT_FALSE(obj.RemoveEffectInfo(8));
    EXPECT_TRUE(obj.RemoveEffectInfo(7));
    EXPECT_FALSE(obj.IsHasEffectInfo(7));
}

// Opens the property box to the tests. Both methods use m_PropertyBox without a check, so call
// them after InitPropertyBox.
struct PlayerWithProperties : ClientMainPlayer {
    int32_t GetPropValue(int32_t pid) const { return m_PropertyBox->data.GetPropValue(pid); }
    PropertyUpdaterBox& Updaters() { return m_PropertyBox->updaters; }
};

TEST(ClientMainPlayer, ComputesPropertiesFromPercentages) {
    PlayerWithProperties player;
    player.FlushProperty(-1); // there are none yet
    // The table has to be filled before InitPropertyBox, which starts the box from it.
    auto& base = player.GetPlayerDetail().Detail.BaseProp;
    base[PropertyType::MAX_HP] = 5000;
    base[PropertyType::MAX_HP_PCT] = 3; // ten-thousandths: 1.5 points
    base[PropertyType::PHY_ATK] = 1000;
    base[PropertyType::PHY_ATK_PCT] = 2500;
    player.InitPropertyBox();
    player.FlushProperty(-1);
    // 5000 * 1.0003 = 5001.5 is rounded up, and 1000 * 1.25 = 1250. HP stays at 5000, the maximum
    // before its percentage was applied.
    EXPECT_EQ(player.GetPropValue(PropertyType::MAX_HP), 5002);
    EXPECT_EQ(player.GetPropValue(PropertyType::PHY_ATK), 1250);
    EXPECT_EQ(player.GetPropValue(PropertyType::HP), 5000) << "full, as the table began";

    // 10000 ten-thousandths add the whole value once more: 1000 + 1000.
    player.Updaters().UpdateInitProperty(PropertyType::PHY_ATK_PCT, 10000);
    player.FlushProperty(-1);
    EXPECT_EQ(player.GetPropValue(PropertyType::PHY_ATK), 2000) << "a property follows its percentage";
}

TEST(ClientMainPlayer, MayBeCleanedWhileItsPropertiesAreComputed) {
    PlayerWithProperties player;
    player.InitPropertyBox();
    // Cleans the player from inside the flush, so what the flush works on must outlive CleanUp.
    // The flag below shows that updater 66 had its turn nonetheless.
    player.Updaters().GetUpdater(PropertyType::MAX_HP).OnUpdate = [&](int32_t, int64_t, int64_t) { player.CleanUp(); };
    bool isFinished = false;
    player.Updaters().GetUpdater(66).OnUpdate = [&](int32_t, int64_t, int64_t) { isFinished = true; };
    player.FlushProperty(-1);
    EXPECT_TRUE(isFinished);
}

TEST(ClientMainPlayer, TellsOfTheFirstScene) {
    ClientMainPlayer player;
    // Collects the numbers of the events in the order they fire: 1 for a first scene, 2 for a
    // completed entry, 3 for leaving.
    std::string events;
    for (uint32_t event = 0; event < MainPlayerEvent::Count; ++event)
        player.GetEventBox().AddEventHandler(event, [&events, event](const base::ObjectRef&, int32_t, uint64_t, Args*) {
            events += std::to_string(event);
        });
    const auto enter = [&](uint32_t scene) {
        player.OnEnterScene(scene, {}, {});
        player.OnEnterSceneComplete();
        // Hands over the events and empties the string, so that each check sees just what is new.
        return std::exchange(events, "");
    };
    player.OnLeaveScene();
    EXPECT_EQ(events, "") << "it is in none";
    EXPECT_EQ(enter(1), "12");
    player.OnLeaveScene();
    // The second leave finds no scene any more and stays silent.
    player.OnLeaveScene();
    EXPECT_EQ(std::exchange(events, ""), "3");
    EXPECT_EQ(enter(2), "2");
    // Neither OnDisconnect nor the CleanUp below fires a 3, or it would show up in front of the
    // next "12".
    player.OnDisconnect();
    EXPECT_EQ(enter(3), "12") << "a new connection begins afresh";
    player.CleanUp();
    EXPECT_EQ(enter(4), "12") << "and so does a new character";
    // The flag can be set from outside, but the first scene doesn't depend on it: false brings no
    // new 1, and true doesn't suppress the 1 after a CleanUp.
    player.SetIsEnterSceneComplete(false);
    EXPECT_EQ(enter(5), "2");
    player.CleanUp();
    player.SetIsEnterSceneComplete(true);
    EXPECT_EQ(enter(6), "12") << "whatever a script has set";
}

TEST(ClientPlayer, KnowsGuestsAndEquipment) {
    ClientPlayer player;
    EXPECT_FALSE(player.IsCrossServer());
    player.SetWorldID(3);
    EXPECT_FALSE(player.IsCrossServer());
    player.SetLocalWorldID(3);
    EXPECT_FALSE(player.IsCrossServer());
    player.SetLocalWorldID(7);
    // A guest has both world ids set and different, here 3 and 7. One missing id or two equal ones
    // don't make a guest.
    EXPECT_TRUE(player.IsCrossServer());

    PDPlayerModelInfo model;
    // 54 is the last slot. Outside, at -1 and 55, the answer is a model without an item instead of
    // a read past the array.
    model.ModelList.Model[54].Info = 4000001;
    player.SetModelInfo(model);
    EXPECT_EQ(player.GetEquipModel(54).GetItemID(), 4000001u);
    for (const int outside : {-1, 55}) EXPECT_EQ(player.GetEquipModel(outside).GetItemID(), INVALID_ID);
}

// What the tables add to an announcement.

TEST(ClientMonster, TakesItsNameFromTheTables) {
    ConfigTables tables;
    // Lord's PeerageID 3 leads to the row 3 of ItemHorseStarUp10, which puts "Sir" in front of the
    // name; Wolf's -1 gives no title. The "-" in the Shape column reads as 0.
    tables.Add("Monster", "INT STRING INT FLOAT\nID Name PeerageID Shape\n1 Wolf -1 1.5\n2 Lord 3 -");
    tables.Add("Robot", "INT STRING INT\nID Name PeerageID\n1 Never 3\n9 Robot 3");
    tables.Add("ItemHorseStarUp10", "INT STRING\nID HorseHeadName\n3 Sir");
    struct Case {
        int template_id;
        const char *sent, *shown;
    };
    // A name that was sent beats the table's. 1 is taken from Monster although Robot has it too; 9
    // is found in Robot, where the PeerageID adds no title. 5 is in neither, so the monster stays
    // invalid and even the "x" sent for it is dropped.
    for (const auto& [template_id, sent, shown] : {Case{1, "", "Wolf"}, Case{1, "Fenris", "Fenris"},
                                                   Case{2, "", "SirLord"}, Case{9, "", "Robot"}, Case{5, "x", ""}}) {
        ClientMonster monster;
        base::LogRecorder log;
        PDNewMonster data;
        data.BaseInfo.ObjID = 7;
        data.BaseInfo.TemplateID = template_id;
        data.Name.SetString(sent);
        monster.LoadData(data);
        EXPECT_EQ(monster.GetName(), shown);
        EXPECT_EQ(monster.IsValid(), *shown != 0);
        EXPECT_EQ(log.Contains("模板没有找到,template_id:5"), template_id == 5);
        EXPECT_EQ(monster.GetShape(), template_id == 1 ? 1.5f : 0);
    }
}

TEST(ClientMonster, KeepsOneCopyOfItsInitData) {
    ClientMonster monster;
    // Init data of another kind is refused by its type, and the monster stays without any.
    EXPECT_THROW(monster.SetSingleLogicData(SpecialObjInitData()), base::InvalidCast);
    EXPECT_FALSE(monster.IsSingleLogicObj());
    EXPECT_EQ(monster.GetAITemplateID(), -1);

    MonsterInitData data;
    data.LifeTime = 5;
    monster.SetSingleLogicData(data);
    // The monster copies the data into storage of its own. The second set fills the same object,
    // so this pointer stays good, and cleaning the caller's data doesn't touch it.
    const MonsterInitData* own = monster.GetSingleLogicData();
    data.Data.Name.SetString("Wolf");
    data.DependType.Set(3, true);
    monster.SetSingleLogicData(data);
    data.CleanUp();
    EXPECT_EQ(data.LifeTime, INVALID_ID);
    EXPECT_EQ(data.Data.Name.GetString(), "");
    ASSERT_EQ(monster.GetSingleLogicData(), own);
    EXPECT_EQ(own->Data.Name.GetString(), "Wolf");
    EXPECT_TRUE(own->DependType[3]);
    // Without init data the answer was -1, but data that lacks its row throws.
    EXPECT_THROW(monster.GetAITemplateID(), base::NullReference) << "the data has no row";
    monster.CleanUp();
    EXPECT_FALSE(monster.IsSingleLogicObj());
}

TEST(ClientDisplayBox, IsNamedByItsItem) {
    ConfigTables tables;
    tables.Add("Item", "INT STRING BYTE INT\nID Name Quality PickModeID\n4000001 Potion 3 12");
    ClientDisplayBox box;
    PDNewDisplayBox data;
    data.ObjID = 7;
    data.ItemID = 4000001;
    data.ItemNum = 1;
    box.LoadData(data);
    EXPECT_EQ(box.GetName(), "Potion");
    EXPECT_EQ(box.GetModelID(), 12);
    // The number is added to the name from 2 on or so tested here with 5; a single item shows the
    // bare name.
    data.ItemNum = 5;
    box.LoadData(data);
    EXPECT_EQ(box.GetName(), "Potion(5)");
    box.CleanUp();
    data.ItemID = 4000002;
    box.LoadData(data);
    EXPECT_EQ(box.GetName(), "");
    // An item without a row leaves the quality at 255, not at the 3 of the item before.
    EXPECT_EQ(box.GetQuality(), 255);
    EXPECT_TRUE(box.IsValid()) << "it can be picked up all the same";
}

TEST(ClientSpecialObj, IsAlwaysUnhurt) {
    ConfigTables tables;
    tables.Add("SpecialObj", "INT BYTE FLOAT\nID Type Size\n1 2 3.5");
    ClientSpecialObj obj;
    PDNewSpecialObj data;
    data.ObjID = 7;
    data.TemplatelID = 2;
    obj.LoadData(data);
    EXPECT_FALSE(obj.IsValid());
    data.TemplatelID = 1;
    data.Dir = 1;
    obj.LoadData(data);
    EXPECT_TRUE(obj.IsValid());
    // Neither the row nor the message gives hit points or a level: 100 and 1 are fixed. The row's
    // Type 2 is ForceField, and its Size becomes the shape.
    EXPECT_EQ(obj.GetRealHP(), 100);
    EXPECT_EQ(obj.GetLevel(), 1);
    EXPECT_EQ(obj.GetType(), ClientSpecialObj::ForceField);
    EXPECT_EQ(obj.GetShape(), 3.5f);
    EXPECT_EQ(obj.GetDir(), 1);
}
