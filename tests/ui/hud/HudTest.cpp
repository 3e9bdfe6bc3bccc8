/*
 * Drives the plates over heads, the floating numbers, the joystick and the figures shown in
 * panels, and compares what ends up in nodes, texts and raised events. The HudTest cases share a
 * small game that the fixture's constructor sets up: a test tells it server messages or runs a
 * script, steps some frames so that loads and updates can happen, and then looks at the result.
 * The table rows and resource numbers of that constructor are what the tests refer to by id. The
 * BossPlateTest cases work without the fixture, on an Arena with plates that they fill by hand.
 */
#include "api/player/PlayerFacades.h"
#include "app/boot/AppFacade.h"
#include "base/Format.h"
#include "common/geometry/CommonHelper.h"
#include "engine/canvas/Tween.h"
#include "engine/core/Layers.h"
#include "engine/device/Input.h"
#include "engine/render/Renderer.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/OtherPlayerMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectConfig.h"
#include "media/effects/EffectManager.h"
#include "media/effects/URaycast.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/AvatarAttach.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/objects/PrefabInstance.h"
#include "presentation/stages/Scene.h"
#include "render/camera/CameraManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/storage/GameConst.h"
#include "support/engine/TestScreen.h"
#include "support/game/Arena.h"
#include "support/game/HeadPlate.h"
#include "support/game/HeardEvents.h"
#include "support/game/LocalTables.h"
#include "support/game/RandomCalls.h"
#include "support/game/TestWorld.h"
#include "support/game/UiTemplates.h"
#include "ui/hud/ControlPanel.h"
#include "ui/hud/HitNum.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICamera.h"
#include "ui/panels/UICharacters.h"
#include "ui/panels/UIGameObjectPool.h"
#include "world/battle/ClientDamageManager.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleUIElement.h"

using namespace engine;
using namespace ClientLogic;

namespace {

// Middle pieces of the paths to a plate's parts, as in "/P/" + NameRow + "RoleName". Binding a
// reference does not read the string, so it does not matter which file's globals are initialised
// first.
const std::string &Titles = HeadPlate::Titles, &NameRow = HeadPlate::NameRow;
constexpr auto Part = &HeadPlate::Part;

/// On a map of the server, with the screens.
class HudTest : public testing::Test, public TestWorld {
protected:
    // The tables and templates come first, then the managers, then the entry into the scene. A
    // test that needs further rows or resources adds them itself before it asks for them.
    HudTest() {
        UseTestScreen();
        AddUiTemplates();
        // ResId is the number under which the template is made further down: 1 is the plate, 2 the
        // number, 3 the joystick, 4 the crown. SystemID 700 is how titles and the fatigue mark
        // name the crown.
        Add("UIRes", R"(
            INT      STRING        INT INT       INT
            SystemID Name          ResId InsAmount PoolAmount
            11900    RoleHeadPanel 1   9         9
            13000    HitNum        2   9         9
            11800    ControlPanel  3   1         1
            700      Crown         4   9         9)");
        // Map 10 is the one whose id the tests repeat, for instance when the player changes to
        // another line or when the fatigue mark is set up.
        Add("Scene", "INT BOOL SET BOOL\nID IsServerMap ClientFiles ShowDesignation\n10 1 Path=grid 1");
        // The two titles cover both kinds: 1 is a word without a picture, 2 has no word and takes
        // its picture from UIRes row 700.
        Add("Title", "INT STRING INT\nID TitleWord SourceID\n1 Brave -1\n2 - 700");
        // Row 32 brings a title and a lasting health bar. Rows 31, 33 and 34 differ in RewardType
        // alone, which decides what stands before the owner's name on the plate.
        Add("Monster", R"(
            INT STRING INT     STRING SET                    BYTE
            ID  Name   ModelID Title  ClientConfig           RewardType
            31  Wolf   8       -      C_FOREVER_NAME_SHOW=1  -
            32  Alpha  8       BOSS   C_FOREVER_HP_SHOW=1    -
            33  Elk    8       -      C_FOREVER_NAME_SHOW=1  4
            34  Bear   8       -      C_FOREVER_NAME_SHOW=1  5)");
        // Only role 0 has rows, one for each sex. A role such as 2 therefore has no model, and one
        // test depends on that.
        Add("ClientRoleTemplate", "INT BYTE BYTE INT\nID Role Sex ModelID\n1 0 0 7\n2 0 1 8");
        // The two objects differ in ClientOption: 41 counts down to its return over its head, 42
        // does not.
        Add("SpecialObj", R"(
            INT STRING INT     BYTE SET
            ID  Name   ModelID Type ClientOption
            41  Herb   8       0    [显示倒计时]=1
            42  Chest  8       0    -)");
        // The 42 in HookEvent is the chest of the table above, so accepting quest 7 makes that
        // chest one that is wanted.
        Add("Quest", "INT SET SET SET\nID HookEvent HookEventFunc SubmitCheck\n7 1=2(42) 1=0(0) 1=0(0,1)");
        HeadPlate::Fill(assets->Template(1, "Panel"));
        // The component's fields point at nodes of the template itself, so these have to exist
        // before the first number is shown.
        HitNum* number = Panel<HitNum>(2);
        number->moveTrans = Part(number->GetNode(), "Move")->GetRect();
        number->numText = Part(number->GetNode(), "Move/Num")->Add<MeshText>();
        ControlPanel* joystick = Panel<ControlPanel>(3);
        // The joystick test drags by 300 pixels, far enough beyond this radius that the stick
        // reports its full distance of 1.
        joystick->m_radius = 80;
        // The result of Part is dropped here; the call is made for the node that it puts at the
        // path.
        for (const char* part : {"Panel/Back", "Panel/Rocker"}) Part(joystick->GetNode(), part);
        Panel<BaseUI>(4);

        // The managers are registered before Enter, because the scene that is entered there
        // already wants a camera and a plate for the player.
        AppFacade& facade = AppFacade::Instance();
        facade.AddManager<CameraManager>(ManagerConst::Camera);
        facade.AddManager<PanelManager>(ManagerConst::Panel);
        panels = PanelManager::Current();
        panels->Init();
        panels->SetUICloneNum(10);
        Enter();
        panels->OnInitialize();
        // Plates are loaded over several frames. Some tests call PlateOf(PlayerID) without any
        // step of their own, so the player's plate has to be there after these ten.
        Step(10);
        // These three global names are what the script texts of the tests use, so renaming one
        // breaks the texts and not the build.
        scripts.RunText(
            "UI, Other, panels = LuaInterfaces.UIInterface, LuaInterfaces.OtherInterface, LuaHelper.GetPanelManager()");
    }
    // Makes the template for a ResId of the UIRes table: a root called "Panel" with a
    // RectTransform and the component T. The name of the root matters to the test that searches
    // the scene for a picture left behind.
    template<class T>
    T* Panel(int resource) const {
        Node* node = assets->Template(resource, "Panel");
        node->Add<RectTransform>();
        return node->Add<T>();
    }
    // Makes item 1000001 a sword that hangs prop 600 on the right hand, and item 1000002 a coat
    // that replaces the body by WolfBody. Slots and hand are formatted in from the enums, so the
    // rows stay right if their values change.
    void AddSwordAndCoat() {
        Add("Equip", base::Format("INT BYTE SET\nID EquipSlot ModeLSet\n1000001 {0} 1={1}(600)\n1000002 {2} 1=0({3})",
                                  static_cast<int>(PLAYER_EQUIP_WEAPON2), static_cast<int>(CHILD_ARM_POINT::RIGHT_HAND),
                                  static_cast<int>(PLAYER_EQUIP_FASHION_BODY), static_cast<int>(TestModels::WolfBody)));
        TestModels::AddProp(*assets, 600);
    }
    // The reference names the plate and not the character. Plates are used again, so one that is
    // kept past its owner's death may by then stand over somebody else.
    static RoleHeadPanel& PlateOf(std::uint32_t id) {
        return base::Deref(base::Deref(Client::FindChar(id)).HeadPanel(), "plate");
    }
    // Puts '|' before each returned value and then cuts the first one off, so two true values give
    // "True|True". A text that returns nothing gives "", as erasing at position 0 of an empty
    // string is allowed.
    std::string Run(const std::string& text) {
        std::string printed;
        for (const base::Variant& value : scripts.RunText(text)) printed += "|" + value.Print();
        return printed.erase(0, 1);
    }

    base::Ref<PanelManager> panels;
};

// A plate is scaled by a thousandth of its distance from the eye, which cancels the shrinking by
// perspective. Beyond m_maxDis the scale stops growing, and from there on the plate gets smaller
// on the screen.
TEST_F(HudTest, APlateKeepsItsSizeOnTheScreenUpToADistance) {
    RoleHeadPanel& plate = PlateOf(PlayerID);
    const Node& eye = *CamerasManager::Current()->GetTrans();
    // The first limit is reached and the second is not. At 5 the scale must be 0.005 however far
    // the eye is; at 1000 the real distance counts, so 12 units would give 0.012.
    for (const float most : {5.0f, 1000.0f}) {
        plate.m_maxDis = most;
        Step(40);
        const float distance = std::min(base::Distance(eye.Position(), plate.GetNode()->Position()), most);
        // Makes sure that the limit of 5 really takes effect in the first round; with a nearer eye
        // both rounds would test the same thing.
        ASSERT_GE(distance, 5);
        EXPECT_NEAR(plate.GetNode()->LocalScale().x, distance / 1000, 1e-4f);
        // The gap above the head grows with the distance too, but only up to 10 units: 0.75 at a
        // distance of 5, and 1.5 at 10 or more.
        EXPECT_NEAR(plate.GetNode()->Position().y - Hero().GetAvatar()->HeadPosition().y,
                    0.15f * std::min(distance, 10.0f), 0.01f);
        // The plate looks the same way as the eye instead of towards it, so it lies parallel to
        // the screen also at the edge of the view.
        EXPECT_NEAR(base::Dot(plate.GetNode()->Forward(), eye.Forward()), 1, 1e-3f);
    }
}

TEST_F(HudTest, PlatesSayWhoItIsAndBeginAnewOverTheNextHead) {
    AddEnemy(7, {4, 0, 4}, 32);
    PDNewPlayer other = PlayerAt(8, {3, 0, 4});
    other.ModelInfo.GuildName.SetString("Oak");
    other.ModelInfo.GuildPosition = 1;
    other.ModelInfo.TeamID = 5;
    other.ModelInfo.GroupID = 6;
    other.ModelInfo.TeamFlag.Set(0, true);
    // The player's message carries only the number 1 for his position, so the word for it has to
    // be known before his plate is written.
    Client::StageManager::Instance().SetGuildPositionName(1, "Elder");
    Tell(other);
    Step(40);

    RoleHeadPanel& wolf = PlateOf(7);
    EXPECT_EQ(wolf.GetText("/P/" + Titles + "LowTitle")->GetText(), "BOSS");
    EXPECT_TRUE(wolf.GetTransform("/P/HpBack")->ActiveSelf());
    // The bar is scaled by the share of health that is left: 25 of 100 gives 0.25.
    LogicObjects().GetClientObj(7)->SetCurHP(25);
    wolf.UpdateHp();
    EXPECT_EQ(wolf.GetTransform("/P/HpBack/Hp")->LocalScale().x, 0.25f);

    RoleHeadPanel& player = PlateOf(8);
    EXPECT_EQ(player.GetText("/P/" + Titles + "GuildName")->GetText(), "Oak·Elder");
    // Exactly one of the four icons may be on, and for a player in another team it is the fourth.
    for (const char mark : {'1', '2', '3', '4'})
        EXPECT_EQ(player.GetTransform("/P/" + NameRow + "Team/CaptainIcon0" + mark)->ActiveSelf(), mark == '4') << mark;
    const Node& holder = *player.GetTransform("/P/Name/SeniorTitle/SeniorTitleImg");
    // Each pair is a title and the number of pictures it should leave. Setting title 2 twice must
    // not add a second crown, and title 1, which is a mere word, must take the crown away.
    for (const auto& [title, pictures] : {std::pair{2, 1}, {2, 1}, {1, 0}}) {
        player.SetActiveByTitleID(title);
        Step(4);
        EXPECT_EQ(holder.ChildCount(), pictures);
    }
    EXPECT_EQ(player.GetText("/P/" + Titles + "LowTitle")->GetText(), "Brave");
    // No frame passes between asking for the picture and removing the title. The load ends during
    // the steps below, and what it delivers must not be hung on the plate any more.
    player.SetActiveByTitleID(2);
    player.RemoveTitle();
    Step(4);
    EXPECT_EQ(holder.ChildCount(), 0) << "the picture was still on its way";

    // Death makes UpdateRender give the plate back. The next enemy must get the very same object,
    // or the checks after it would say nothing about leftovers.
    Client::FindChar(7)->SetState(Client::CCHAR_STATE_DEAD);
    wolf.UpdateRender();
    EXPECT_FALSE(Client::FindChar(7)->HeadPanel());
    AddEnemy(9, {5, 0, 4});
    Step(40);
    ASSERT_EQ(&PlateOf(9), &wolf);
    // The former owner left a name, the title "BOSS" and a visible health bar; each of the three
    // has to be replaced or reset for the new one.
    EXPECT_EQ(wolf.GetText("/P/" + NameRow + "RoleName")->GetText(), LogicObjects().GetClientObj(9)->GetName());
    EXPECT_EQ(wolf.GetText("/P/" + Titles + "LowTitle")->GetText(), " ") << "the blank cell of its own row";
    EXPECT_FALSE(wolf.GetTransform("/P/HpBack")->ActiveSelf());
}

// After a message about the team no step follows, so the plates must change while the message is
// handled and not in a later frame.
TEST_F(HudTest, PlatesShowAtOnceWhoIsAMateAndWhoWasOne) {
    constexpr std::uint64_t Team = 5;
    PDNewPlayer other = PlayerAt(8, {3, 0, 4});
    other.ModelInfo.TeamID = Team;
    Tell(other);
    Step(40);
    RoleHeadPanel& plate = PlateOf(8);
    // Sums a plate up as whether the name has the colour of mates and which of the icons 1 to 4
    // are on, so that a wrong icon as well as an extra one shows in the comparison.
    const auto look = [&] {
        const base::Color color = plate.GetText("/P/" + NameRow + "RoleName")->GetColor();
        std::string marks;
        for (const char mark : {'1', '2', '3', '4'})
            if (plate.GetTransform("/P/" + NameRow + "Team/CaptainIcon0" + mark)->ActiveSelf()) marks += mark;
        return std::pair(color == base::Color{12 / 255.0f, 166 / 255.0f, 236 / 255.0f, 1}, marks);
    };
    const std::pair stranger(false, std::string("4")), mate(true, std::string("3"));
    EXPECT_EQ(look(), stranger);
    // The player can lose his team in two ways. The second round forms the same team again, which
    // also shows that the first one left nothing behind.
    for (const auto end : {PDTeamNoticeSC::Left, PDTeamNoticeSC::Dismissed}) {
        PDTeamInfoSC team;
        team.Team.TeamID = Team;
        team.Team.TeamType = 0;
        // 1 is the player himself and 8 the other one; a mate is someone who is on the list
        // together with the player.
        for (const std::uint64_t id : {std::uint64_t{1}, std::uint64_t{8}}) {
            MemberInfo member;
            member.MemberID = id;
            team.Team.MemberList.Add(member);
        }
        // The bar is switched on by hand first, so that it is the message which must hide it.
        plate.ShowHP(true);
        Tell(team);
        EXPECT_EQ(look(), mate);
        EXPECT_FALSE(plate.GetTransform("/P/HpBack")->ActiveSelf());
        PDTeamNoticeSC notice;
        // Character 1 is the player, so in the first round it is he who leaves, and the other must
        // turn into a stranger although nothing was said about him.
        std::tie(notice.TeamType, notice.Result, notice.CharGUID) = std::tuple(0, end, 1);
        // Switched on once more ahead of the notice, which this time must leave the bar alone.
        plate.ShowHP(true);
        Tell(notice);
        EXPECT_EQ(look(), stranger);
        EXPECT_TRUE(plate.GetTransform("/P/HpBack")->ActiveSelf()) << "it may attack now";
    }

    Tell(PlayerAt(9, {4, 0, 3})); // in no team, as the player
    Step(40);
    PlateOf(9).ShowHP(true);
    // Neither of the two has a team. If having none counted as having the same one, this update
    // would take him for a mate and hide his bar.
    PDCampUpdateResult camp;
    camp.ObjID = 9;
    Tell(camp);
    EXPECT_TRUE(PlateOf(9).GetTransform("/P/HpBack")->ActiveSelf()) << "of one who attacks";
}

// A monster's name is grey when somebody else has the claim to it. The claim of a team mate counts
// as the player's own, so the colour has to change with the team and not just with the claim.
TEST_F(HudTest, WhatAMateHasAClaimToIsGreyOnlyWhileHeIsNone) {
    constexpr std::uint64_t Self = 1, Mate = 8; // the mate may be on another map
    constexpr float Grey = 200 / 255.0f;
    Tell(MonsterAt(7, {4, 0, 4})); // it hates nobody
    // Player 8 is never put into this scene. Whether he is a mate can thus be learnt only from the
    // member list.
    PDMonsterModelInfo claim;
    std::tie(claim.ObjID, claim.OwnerGUID) = std::tuple(7, Mate);
    Tell(claim);
    Step(40);
    const auto isGrey = [&] {
        return PlateOf(7).GetText("/P/" + NameRow + "RoleName")->GetColor() == base::Color{Grey, Grey, Grey, 1};
    };
    EXPECT_TRUE(isGrey());
    // It must not matter which of the two goes: either way the claim is a stranger's again.
    for (const std::uint64_t leaver : {Self, Mate}) {
        // The team begins with the player alone, which changes nothing yet. The mate comes by a
        // message of his own at index 1, behind the player at 0, so that the arrival is tested
        // apart from a complete list.
        PDTeamInfoSC team;
        std::tie(team.Team.TeamID, team.Team.TeamType) = std::tuple(5, 0);
        MemberInfo self, mate;
        std::tie(self.MemberID, mate.MemberID) = std::tie(Self, Mate);
        team.Team.MemberList.Add(self);
        Tell(team);
        EXPECT_TRUE(isGrey());
        PDTeamAddMemberSC arrival;
        std::tie(arrival.TeamType, arrival.Index) = std::tuple(0, 1);
        arrival.Member = mate;
        Tell(arrival);
        EXPECT_FALSE(isGrey());
        PDTeamNoticeSC notice;
        std::tie(notice.TeamType, notice.Result, notice.CharGUID) = std::tuple(0, PDTeamNoticeSC::Left, leaver);
        Tell(notice);
        EXPECT_TRUE(isGrey()) << leaver << " has left";
    }
}

TEST_F(HudTest, NearerPlatesLieAboveFartherOnes) {
    // The factor 3 and the remainder mix the order: ids 8 to 12 stand at z = 15, 9, 3, 12 and 6.
    // Plates left in order of arrival would therefore fail the check.
    for (std::uint32_t id = 8; id <= 12; ++id)
        Tell(PlayerAt(id, {2.5f, 0, 3.0f * static_cast<float>((id * 3) % 5 + 1)}));
    Step(40);
    std::vector<const RoleHeadPanel*> plates{&PlateOf(PlayerID)};
    for (std::uint32_t id = 8; id <= 12; ++id) plates.push_back(&PlateOf(id));
    // Siblings are drawn one after the other, so a later one covers an earlier one. Sorted by
    // index, the distances have to fall.
    std::ranges::sort(plates, {}, [](const RoleHeadPanel* plate) { return plate->GetNode()->SiblingIndex(); });
    EXPECT_TRUE(std::ranges::is_sorted(plates, std::greater(), &RoleHeadPanel::NomalDis));
}

// A chest without a quest has no plate at all. Accepting the quest must reach characters that are
// already standing there, not just those that appear later.
TEST_F(HudTest, WhatANewQuestWantsHasANameAtOnce) {
    PDNewSpecialObj chest;
    std::tie(chest.ObjID, chest.TemplatelID, chest.ModelID) = std::tuple(302, 42, TestModels::Wolf);
    chest.Pos = {3, 3};
    chest.Name.SetString("Chest");
    Tell(chest);
    Step(40);
    // Without this check the test would also pass if the chest had had its name from the start.
    ASSERT_FALSE(base::Deref(Client::FindChar(302)).HeadPanel());
    PDAcceptQuestResult accepted;
    accepted.Data.QuestID = 7;
    accepted.Data.Status = QS_ACCEPTED;
    Tell(accepted);
    Step(10);
    EXPECT_TRUE(PlateOf(302).GetNode()->ActiveSelf());
    EXPECT_EQ(PlateOf(302).GetText("/P/" + NameRow + "RoleName")->GetText(), "Chest");
}

TEST_F(HudTest, APlateThatIsDestroyedLeavesNoPictureBehind) {
    RoleHeadPanel& plate = PlateOf(PlayerID);
    // Title 2 starts loading the crown, and the plate is destroyed before any frame could deliver
    // it. The template's root is called "Panel", which is why that name finds a picture that was
    // left over.
    plate.SetActiveByTitleID(2);
    UIGameObjectPool::DestroyUI(plate); // as a full pool does
    Step(8);
    EXPECT_FALSE(Node::Find("Panel")) << "one that nobody takes stays at the top of the scene";
}

// On the new line the player comes back under another object id, 300 instead of PlayerID. His
// plate has to carry the new id and stand where the new object stands.
TEST_F(HudTest, ThePlayersPlateFollowsItToAnotherLine) {
    PDEnterSceneNotify line;
    // 0x4000A ends in 0xA, which is 10, the same map as in SceneKey below.
    line.SceneID = 0x4000A;
    line.SceneKey.MapID = 10;
    line.SceneKey.LineID = 2;
    Tell(line);
    Step(20);
    PDNewPlayer player = PlayerAt(300, {9, 0, 9});
    // The unchanged character id is what marks object 300 as the player himself and not as another
    // one.
    player.CharGUID = 1;
    Tell(player);
    Tell(PDEnterSceneComplete());
    Step(20);
    EXPECT_EQ(PlateOf(300).unique_id, 300u);
    EXPECT_NEAR(PlateOf(300).GetNode()->Position().x, 9, 0.1f);
}

TEST_F(HudTest, APlateIsAskedForAgainWhenItsKindWasDroppedMeanwhile) {
    panels->CloseAllPanel();
    Step();
    ASSERT_FALSE(Hero().HeadPanel());
    // This request is still open when the panels are closed for the second time, and its answer
    // never comes. If the avatar went on waiting for it, the next UpdateHeadUI would do nothing
    // and the player would stay without a plate.
    Hero().GetAvatar()->UpdateHeadUI();
    panels->CloseAllPanel();
    Hero().GetAvatar()->UpdateHeadUI();
    Step(4);
    EXPECT_EQ(PlateOf(PlayerID).unique_id, PlayerID);
}

TEST_F(HudTest, APlateThatIsSwitchedOffWaitsForItsSwitchAndForItsOwner) {
    Tell(PlayerAt(8, {3, 0, 4}));
    Step(40);
    RoleHeadPanel& plate = PlateOf(8);
    // UpdateRender is what would switch the plate on again by mistake, so it runs before each
    // look. The checks that read ActiveSelf directly are about what EnableRender does by itself.
    const auto isShown = [&] {
        plate.UpdateRender();
        return plate.GetNode()->ActiveSelf();
    };
    EXPECT_TRUE(isShown());
    plate.EnableRender(false);
    EXPECT_FALSE(isShown());
    plate.EnableRender(true);
    EXPECT_TRUE(plate.GetNode()->ActiveSelf());

    plate.EnableRender(false);
    // Two reasons to hide now overlap. Lifting one of them must not show the plate while the other
    // still holds.
    Client::FindChar(8)->SetState(Client::CCHAR_STATE_DEAD);
    EXPECT_FALSE(isShown());
    plate.EnableRender(true);
    EXPECT_FALSE(plate.GetNode()->ActiveSelf()) << "he has died meanwhile";
    Client::FindChar(8)->ClearState(Client::CCHAR_STATE_DEAD);
    EXPECT_TRUE(isShown());
}

TEST_F(HudTest, TitlesOfOthersGoAndComeWithTheirSetting) {
    SystemSetting::Instance().Init();
    PDNewPlayer other = PlayerAt(8, {3, 0, 4});
    other.ModelInfo.TitleID = 1;
    Tell(other);
    Step(40);
    const Node& title = *PlateOf(8).GetTransform("/P/" + Titles + "LowTitle");
    // A view count of 0 takes the other player's model away, and a count of 5 leaves it. The title
    // has to follow the setting in both cases.
    for (const bool isHidden : {false, true}) { // by a crowd, which leaves him his name
        Client::CharacterManager::Instance().SetPlayerViewCount(isHidden ? 0 : 5);
        Step(10);
        // Off and on again, since a title that has been cleared must also be able to come back
        // without a new message about the player.
        for (const bool show : {true, false, true}) {
            SystemSetting::Instance().SetShowOthersTitle(show);
            Step(2);
            EXPECT_EQ(title.ActiveSelf(), show) << isHidden;
            // The text is emptied as well as the node switched off, so both are compared.
            EXPECT_EQ(title.Get<TextGraphic>()->GetText(), show ? "Brave" : "") << isHidden;
            // A model id of 0 proves that the crowd limit really was, or was not, in force during
            // this round.
            EXPECT_EQ(base::Deref(Client::FindChar(8)).GetModelID() == 0, isHidden);
        }
    }
}

TEST_F(HudTest, ALateNameIsWrittenOnlyForTheOwnerThatAMonsterHasNow) {
    PDNewMonster wolf = MonsterAt(7, {4, 0, 4});
    Tell(wolf);
    Step(40);
    PDMonsterModelInfo claim;
    claim.ObjID = 7;
    // The field itself is the loop variable: the claim is told for owner 51 and then for 52, which
    // leaves two questions for names open.
    for (claim.OwnerGUID = 51; claim.OwnerGUID <= 52; ++claim.OwnerGUID) Tell(claim);
    // The answers come in the wrong order. The one for 52 is written; the one for 51 arrives after
    // it and must not overwrite it, so both rounds expect the same text.
    for (const auto& [guid, name] : {std::pair{52u, "Bob"}, {51u, "Ann"}}) {
        PDGetCharInfoResult owner;
        owner.CharGUID = guid;
        owner.CharName.SetString(name);
        Tell(owner);
        EXPECT_EQ(PlateOf(7).GetText("/P/" + NameRow + "RoleName")->GetText(), "\nBob的怪物");
    }
}

// Three plates wait for the name of the same owner and a single answer comes. A list of questions
// that kept one asker for each id would leave two of the plates without a name.
TEST_F(HudTest, AllPlatesThatAskForAnOwnerHearOfHim) {
    for (std::uint32_t id = 7; id <= 9; ++id) Tell(MonsterAt(id, {4, 0, 4}));
    Step(40);
    for (std::uint32_t id = 7; id <= 9; ++id) {
        PDMonsterModelInfo claim;
        std::tie(claim.ObjID, claim.OwnerGUID) = std::tuple(id, 51);
        Tell(claim);
    }
    PDGetCharInfoResult owner;
    owner.CharGUID = 51;
    owner.CharName.SetString("Ann");
    Tell(owner);
    for (std::uint32_t id = 7; id <= 9; ++id)
        EXPECT_EQ(PlateOf(id).GetText("/P/" + NameRow + "RoleName")->GetText(), "\nAnn的怪物") << id;
}

// The title says what Ann is to Bob, so the word depends on the kind of relation and on her own
// sex: kind 0 with sex 0 is his girlfriend, kind 1 with sex 1 his husband. Kind 2 gives no title.
TEST_F(HudTest, PlatesSayWhoseAMonsterIsAndWhoAPlayerIsMarriedTo) {
    PDNewPlayer ann = PlayerAt(8, {3, 0, 4});
    ann.CharName.SetString("Ann");
    ann.ModelInfo.GuildName.SetString("Oak");
    auto& relation = ann.ModelInfo.SocialData.Relation;
    relation.RelationCharGUID = 52;
    PDGetCharInfoResult partner;
    partner.CharGUID = 52;
    partner.CharName.SetString("Bob");
    for (const auto& [kind, sex, title] : {std::tuple{0, 0, "<Bob的女朋友>"},
                                           {0, 1, "<Bob的男朋友>"},
                                           {1, 0, "<Bob的妻子>"},
                                           {1, 1, "<Bob的丈夫>"},
                                           {2, 1, ""}}) {
        // Ann is told again under the same id in every round, so the plate must also replace or
        // clear the title of the round before.
        std::tie(relation.Relation, ann.ModelInfo.Sex) = std::tie(kind, sex);
        Tell(ann);
        Step(40);
        // Her message has only the id 52 of the partner. His name comes with this answer, and
        // UpdatData then writes the title anew.
        Tell(partner);
        PlateOf(8).UpdatData();
        EXPECT_EQ(PlateOf(8).GetText("/P/" + Titles + "SpouseTitle")->GetText(), title);
    }
    PDCampUpdateResult camp;
    std::tie(camp.ObjID, camp.CampID, camp.CampRelation) = std::tuple(8, 1, CAMP_FRIEND);
    Tell(camp);
    // The owner is Ann, who stands on the map, so no answer with her name is sent here. The reward
    // type decides what stands before it: nothing for row 31, <光> for row 33 and her guild for row
    // 34.
    for (const auto& [row, owner] : {std::pair{31, "\nAnn的怪物"}, {33, "\n<光>Ann的怪物"}, {34, "\n(Oak)Ann的怪物"}}) {
        // Gives the ids 131, 133 and 134, which keeps the monsters apart from one another and from
        // Ann, who is 8.
        const auto id = static_cast<std::uint32_t>(100 + row);
        Tell(MonsterAt(id, {4, 0, 4}, row));
        PDMonsterModelInfo claim;
        std::tie(claim.ObjID, claim.OwnerGUID) = std::tuple(id, 8);
        Tell(claim);
        Step(40);
        EXPECT_EQ(PlateOf(id).GetText("/P/" + NameRow + "RoleName")->GetText(), owner);
    }
}

TEST_F(HudTest, APlateMarksATiredPlayerAndCountsDownToARevival) {
    // On map 10, picture 700 is shown once the value at index 2 of CustomData reaches 3.
    Client::CharacterManager::Instance().SetHeadFatiguePanelID(10, 700, 3, 2);
    const Node& mark = *PlateOf(PlayerID).GetTransform("/P/Name/Fatigue");
    // The step from 3 to 4 must not hang up a second picture, and the return to 0 must take the
    // one away.
    for (const int kills : {2, 3, 4, 0}) {
        LogicPlayer().GetSetting().CustomData[2] = kills;
        bridge->OnPlayerCustomDataUpdate(2);
        Step(10);
        EXPECT_EQ(mark.ActiveSelf(), kills >= 3) << kills;
        EXPECT_EQ(mark.ChildCount(), kills >= 3) << kills;
    }

    PDNewSpecialObj herb;
    std::tie(herb.ObjID, herb.TemplatelID, herb.ModelID) = std::tuple(301, 41, TestModels::Wolf);
    herb.Pos = {3, 3};
    // LifeTime is a moment and not a span. It begins 3700 seconds ahead, which is 1 hour, 1 minute
    // and 40 seconds.
    herb.LifeTime = static_cast<std::uint32_t>(TimeAPI::GetTime()) + 3700;
    Tell(herb);
    Step(40);
    // A frame of no length writes the text once more without moving the time, so that it fits the
    // remainder worked out in the next line.
    Step(1, 0);
    const std::int64_t left = herb.LifeTime - TimeAPI::GetTime();
    std::string text = "重生倒计时:";
    ::Common::CommonHelper::GetTimeStr(static_cast<int>(left), text);
    EXPECT_EQ(PlateOf(301).GetText("/P/" + Titles + "LowTitle")->GetText(), text);
    // Moves the return to the present, so nothing is left to count and the line has to go instead
    // of showing zero or less.
    LogicObjects().GetClientSpecialObj(301)->SetLifeTime(static_cast<std::uint32_t>(TimeAPI::GetTime()));
    Step(2);
    EXPECT_FALSE(PlateOf(301).GetTransform("/P/" + Titles + "LowTitle")->ActiveSelf()) << "it is there again";
}

TEST_F(HudTest, ANumberFadesInTheLastPartOfItsLife) {
    // The second call names a character that does not exist and must not show a number; the count
    // below is therefore 1.
    Run("Other.ShowHitNum(100, '42') Other.ShowHitNum(5, 'nobody')");
    const auto numbers = [&] { return panels->GetLayer(UI_LAYER::BOTTOM)->AllBelow<HitNum>(); };
    // Waits for the number to load with frames of no length, so that none of its life is used up
    // before the counting of steps begins. Ten frames are the limit, in case it never comes.
    for (int frame = 0; frame < 10 && numbers().empty(); frame++) Step(1, 0);
    ASSERT_EQ(numbers().size(), 1u);
    // A Ref, since the number destroys itself during the test and the last line asks whether it is
    // still there; a plain pointer could not tell.
    const base::Ref<HitNum> number = numbers()[0];
    EXPECT_EQ(number->numText->GetText(), "42");
    // The steps follow the life of the number: after 11 it is still opaque, after 16 about half
    // faded, and after 21 it is gone.
    Step(11);
    EXPECT_EQ(number->numText->GetColor().a, 1);
    Step(5);
    EXPECT_NEAR(number->numText->GetColor().a, 0.5f, 0.13f);
    Step(5);
    EXPECT_FALSE(number);
}

TEST_F(HudTest, WhatThePlayerHealsRisesOverTheHealedHead) {
    Tell(MonsterAt(201, {4, 0, 4}));
    Step(4);
    ClientDamageManager::Instance().HealTitle = "+";
    // Tells of 30 points with flag 0 set, which makes it a healing and not a wound, and returns
    // the numbers then on the screen. The steps are short, so a number hardly rises or fades
    // between the checks.
    const auto heal = [&](std::uint32_t caster, std::uint32_t target) {
        ClientLogic::PDDamageInfo info;
        std::tie(info.CasterID, info.TargetID, info.Dmg) = std::tuple(caster, target, 30);
        info.DmgFlag.Set(0, true);
        Tell(info);
        Step(2, 0.01f);
        return panels->GetLayer(UI_LAYER::BOTTOM)->AllBelow<HitNum>();
    };
    EXPECT_TRUE(heal(201, 201).empty()) << "nothing to do with the player";
    const auto numbers = heal(PlayerID, 201);
    ASSERT_EQ(numbers.size(), 1u);
    EXPECT_EQ(numbers[0]->numText->GetText(), "+30");
    const Vec3 before = numbers[0]->GetNode()->Position();
    // Moves the healed one by 2 units. The number has to move by more than 1, which its own rising
    // could not achieve in a hundredth of a second.
    Client::FindChar(201)->SetPosition({6, 0, 4}, true, false);
    Step(1, 0.01f);
    EXPECT_GT(Distance(numbers[0]->GetNode()->Position(), before), 1) << "it follows";

    const Node& eye = *CamerasManager::Current()->GetTrans();
    // A point behind the eye, when simply projected, appears mirrored in the middle of the screen.
    // The number must be kept off the canvas then, and must return when the place is in front
    // again.
    for (const float ahead : {10.0f, -10.0f, 10.0f}) {
        const Vec3 place = eye.Position() + eye.Forward() * ahead;
        Client::FindChar(201)->SetPosition(place, true, false);
        numbers[0]->SetWorldPos(place.x, place.y, place.z);
        // Covers both ways to place a number: tied to character 201, or left at the world position
        // set just before.
        for (const bool follows : {true, false}) {
            numbers[0]->SetConnectObjectID(follows ? 201 : 0, follows);
            const base::Rect canvas = UICamera::Current()->CanvasTrans->GetRect()->GetRect();
            EXPECT_EQ(canvas.Contains(numbers[0]->Trans->AnchoredPosition()), ahead > 0);
        }
    }
}

TEST_F(HudTest, TheJoystickSteersWhileTheFingerIsDown) {
    panels->ShowControl(true);
    const auto pull = [&] {
        Input::Get().TouchDown(0, {300, 200});
        Step();
        Input::Get().TouchMove(0, {600, 200});
        Step(2);
    };
    pull();
    EXPECT_EQ(panels->Control()->GetCurrentDirection(), Vec2(1, 0));
    EXPECT_NEAR(panels->Control()->GetCurrentDistance(), 1, 1e-3f);
    // The direction is meant as seen on the screen: a pull to the right must move the player along
    // the right of the camera, whichever way that points in the world.
    EXPECT_GT(base::Dot(Client::Command().GetMotionDirection(), CamerasManager::Current()->GetTrans()->Right()), 0.99f);
    Input::Get().TouchUp(0, {600, 200});
    Step(2);
    EXPECT_EQ(Client::Command().GetMotionDirection(), Vec3());

    // A quick push within one long frame.
    Input::Get().TouchDown(0, {300, 200});
    // All three moves arrive before the next frame. The stick must use where the finger ended up
    // and not lose moves that share a frame.
    for (const float x : {400.0f, 500.0f, 600.0f}) Input::Get().TouchMove(0, {x, 200});
    Step(3);
    EXPECT_EQ(panels->Control()->GetCurrentDirection(), Vec2(1, 0));
    EXPECT_NEAR(panels->Control()->GetCurrentDistance(), 1, 1e-3f);
    Input::Get().TouchUp(0, {600, 200});
    Step(2);

    pull();
    // Showing a joystick that is already visible must not reset it, or a player who is running
    // would stop in the middle of a pull.
    panels->ShowControl(true);
    EXPECT_TRUE(Client::Command().IsControlFadeIn()) << "it was there already";
    EXPECT_NE(Client::Command().GetMotionDirection(), Vec3());
    // The finger is still down and no TouchUp follows. Hiding the stick has to end the movement
    // itself, or the player would run on without any control.
    panels->ShowControl(false);
    Step(2);
    EXPECT_EQ(Client::Command().GetMotionDirection(), Vec3());
    EXPECT_FALSE(Client::Command().IsControlFadeIn());
}

// Throws random calls at the functions for models and effects, with ids that are valid and, later
// in each round, with ids whose model and effect are gone. Errors that calls raise are allowed;
// what counts is that the frames keep working.
TEST_F(HudTest, ModelsAndEffectsOfPanelsBearAnyRowOfCalls) {
    scripts.Globals().Push("stand", Node::Create("Stand", panels->MiddleParent()));
    assets->Template(60, "Sparkle")->Add<EffectBase>();
    AddToTable<EffectConfig>(R"({"dataList": [{"ID": 60, "loop": true}]})");
    // Random ids would hardly ever name one.
    Run(R"(operations = {}
           for name, call in pairs(UI) do
               if name:find('Avatar') and not name:find('Local%u*Avatar') then
                   operations[name] = function(...) return call(model, ...) end
               elseif name:find('UIEffect') then
                   operations[name] = function(...) return call(effect, ...) end
               end
           end)");
    RandomCalls calls(scripts, "{operations}", "{Vector3.New(1, 2, 3)}");
    for (int round = 0; round < 12; ++round) {
        ASSERT_EQ(Run("model, effect = UI.CreatLocalUIAvatar(8, stand, -1), UI.AddEffectID(60, stand)"
                      "return model ~= 0, effect ~= 0"),
                  "True|True");
        for (int frame = 0; frame < 4; ++frame) {
            calls.Make(100);
            // Guarded by itself, so that an error which an earlier call has caused inside a frame
            // is reported as one of the frame.
            base::Guard("frame", [&] { Step(); });
        }
        Run("UI.DestroyLocalAvatar(model) UI.RemoveEffect(effect)");
        // Both ids are stale by now, as a script may well keep them after it has closed its panel.
        calls.Make(50);
    }
    // Guards the test itself: if nearly all calls failed on their arguments, the rounds above
    // would prove little.
    EXPECT_GT(calls.ShareReached(), 0.7) << "the share that took a call at all";
}

TEST_F(HudTest, ScriptsPutCharactersModelsAndEffectsIntoPanels) {
    Node* stand = Node::Create("Stand", panels->MiddleParent());
    scripts.Globals().Push("stand", stand);
    assets->Template(60, "Sparkle")->Add<EffectBase>()->uiOrder = true;
    AddToTable<EffectConfig>(R"({"dataList": [{"ID": 60, "loop": true}]})");
    // Has to precede the loading: what is put on the stand takes over its layer, which the check
    // on the renderers expects to be 5.
    stand->SetLayer(static_cast<int>(Layer::UI));
    // Each of the callbacks leaves a global behind, so that the script below can tell whether it
    // was called and with what.
    Run(R"(role = panels:LinkUIRole(7, 100, stand, function(id) told = id end)
           model = UI.CreatLocalUIAvatar(8, stand, -1)
           effect = UI.AddEffectID(60, stand, function(body, nothing, node) arrived = node.name end))");
    Step(10);
    // An effect without a node to stand on is refused with the id 0.
    EXPECT_EQ(Run("return told == role, model ~= 0, effect ~= 0, arrived ~= nil, UI.AddEffectID(60, nil)"),
              "True|True|True|True|0");
    // One child each for the role, the model and the effect.
    ASSERT_EQ(stand->ChildCount(), 3);
    for (const Renderer* renderer : stand->AllBelow<Renderer>()) EXPECT_EQ(renderer->GetNode()->Layer(), 5);
    EXPECT_TRUE(stand->Get<URaycast>()) << "the effect learns the order of the canvas";

    const auto role = static_cast<std::uint32_t>(scripts.Globals().GetDouble("role"));
    EXPECT_FALSE(Client::FindChar(role)) << "it is none of the world";
    // Two calls name the wrong thing: 5 was never linked as a role, and the last one gives a
    // role's id where a model's is expected. Neither may disturb the calls around it.
    Run("panels:SetUIRoleLocalPos(role, 1, 2, 3) panels:PlayUIAvatarAction(role, 0) panels:SetUIRoleScale(5, 2)"
        "UI.SetAvatarLocalPosition(model, Vector3.New(4, 5, 6)) UI.PlayAvatarIdle(model) UI.PlayAvatarIdle(role)");
    Step(2);
    EXPECT_EQ(panels->Characters().FindUIRole(role)->GetAvatar()->GetTrans()->LocalPosition(), Vec3(1, 2, 3));

    // The role is deleted twice and the effect is scaled after its removal. Both must pass
    // quietly, as the ids outlive what they stood for.
    Run("panels:DelUIAllRole() panels:DelUIRole(role) UI.DestroyLocalAvatar(model) UI.RemoveEffect(effect) "
        "UI.SetUIEffectScale(effect, 2)");
    Step(2);
    EXPECT_EQ(stand->ChildCount(), 0);
}

// A model is fitted to its panel when it arrives. If the scale of that moment were taken as it is,
// a model arriving early in the growth would end up far too large or too small.
TEST_F(HudTest, AModelHasItsSizeAlsoInAPanelThatIsStillGrowing) {
    Node* panel = Node::Create("Panel", panels->MiddleParent());
    auto* growth = panel->Add<TweenScale>();
    growth->from = Vec3::One * 0.001f;
    // Once on a node inside the growing panel and once directly on the panel that grows.
    for (Node* stand : {Node::Create("Stand", panel), panel}) {
        scripts.Globals().Push("stand", stand);
        std::vector<float> sizes;
        // Frames between the start of the growth and the request: long finished, not yet begun,
        // just begun, and on its way. The first round gives sizes[0], the size that the others are
        // compared with.
        for (const int frames : {200, 0, 1, 5}) {
            growth->Restart();
            Step(frames);
            Run("role, model = panels:LinkUIRole(7, stand), UI.CreatLocalUIAvatar(8, stand, -1)");
            Step(200);
            EXPECT_EQ(panel->LocalScale(), Vec3::One);
            for (const Renderer* body : panel->AllBelow<Renderer>()) sizes.push_back(body->GetNode()->LossyScale().x);
            Run("panels:DelUIRole(role) UI.DestroyLocalAvatar(model)");
            Step(2);
        }
        // Four rounds with two bodies each, the role and the model.
        ASSERT_EQ(sizes.size(), 8u);
        for (const float size : sizes) EXPECT_NEAR(size, sizes[0], 0.1f);

        // While the panel shrinks, a newcomer must not be blown up to full size; it has to stay
        // smaller along with the panel, and reach the usual size when the panel opens again.
        growth->PlayReverse();
        Step();
        Run("role, model = panels:LinkUIRole(7, stand), UI.CreatLocalUIAvatar(8, stand, -1)");
        Step(4);
        const auto bodies = panel->AllBelow<Renderer>();
        EXPECT_EQ(bodies.size(), 2u);
        for (const Renderer* body : bodies) EXPECT_LT(body->GetNode()->LossyScale().x, sizes[0]) << "it is put away";
        growth->PlayForward();
        Step(200);
        for (const Renderer* body : bodies) EXPECT_NEAR(body->GetNode()->LossyScale().x, sizes[0], 0.1f);
        Run("panels:DelUIRole(role) UI.DestroyLocalAvatar(model)");
        Step(2);
    }
}

TEST_F(HudTest, AWardrobeDressesTurnsAndUndressesACharacter) {
    AddSwordAndCoat();
    Node* stand = Node::Create("Stand", panels->MiddleParent());
    scripts.Globals().Push("stand", stand);
    // All of this is asked for before the role's model has had a frame to load, so the clothes and
    // the turn have to be kept until it is there.
    Run(R"(role = panels:LinkUIRole(7, stand)
           panels:UpdateItemModelByItemID(role, 1000001, 0) panels:UpdateFashionModelByItemID(role, 1000002)
           panels:SetUIRoleLocalRot(role, 0, 90, 0))");
    Step(40);
    const auto id = static_cast<std::uint32_t>(scripts.Globals().GetDouble("role"));
    const Engine::Scene::CsObject::CsAvatar& body = *base::Deref(panels->Characters().FindUIRole(id)).GetAvatar();
    EXPECT_EQ(body.GetModelID(), TestModels::WolfBody);
    EXPECT_TRUE(body.Attach().GetAttached(CHILD_ARM_POINT::RIGHT_HAND));
    EXPECT_NEAR(body.GetTrans()->LocalEulerAngles().y, 90, 0.1f);
    // Item 0 takes the coat off, and the body that belongs to model 7 comes back.
    Run("panels:UpdateFashionModelByItemID(role, 0)");
    Step(40);
    EXPECT_EQ(body.GetModelID(), TestModels::HeroBody);
    Run("panels:DelUIRole(role)");
    Step(2);
    EXPECT_EQ(stand->ChildCount(), 0);
}

TEST_F(HudTest, AFigureInAPanelWearsWhatOthersMayNotShow) {
    AddSwordAndCoat();
    // This setting is about other players in the world. A figure in a panel wears its coat
    // regardless of it.
    SystemSetting::Instance().SetShowOthersFashion(false);
    scripts.Globals().Push("stand", Node::Create("Stand", panels->MiddleParent()));
    EquipModelList& worn = EquipModelList::GetStaticEquipModelList();
    worn.Model[PLAYER_EQUIP_FASHION_BODY].Info = 1000002;
    // Lends the list to the script instead of giving it away; the loan lasts until the end of the
    // test and so outlives the call that uses it.
    const script::Lent lent(worn);
    scripts.Globals().Push("worn", lent);
    Run("role = panels:LinkUIRole(7, stand) panels:UpdateModelList(role, 0, 0, worn, nil)");
    Step(40);
    const auto id = static_cast<std::uint32_t>(scripts.Globals().GetDouble("role"));
    EXPECT_EQ(base::Deref(panels->Characters().FindUIRole(id)).GetAvatar()->GetModelID(), TestModels::WolfBody);
}

TEST_F(HudTest, APanelShowsAnotherPlayerAsTheServerHasDescribedIt) {
    AddSwordAndCoat();
    Node* stand = Node::Create("Stand", panels->MiddleParent());
    scripts.Globals().Push("stand", stand);
    PDOtherPlayerInfoResult seen;
    seen.Branch = 0;
    seen.EquipType = 1;
    seen.EquipListEx.Model[PLAYER_EQUIP_WEAPON2].Info = 1000001;
    seen.EquipListEx.Model[PLAYER_EQUIP_FASHION_BODY].Info = 1000002;
    // The order matters: role 2 has no row in ClientRoleTemplate and fails, and role 0 comes last
    // so that the global "role" names the good one for the checks below.
    for (const int job : {2, 0}) {
        seen.RoleID = static_cast<std::uint8_t>(job);
        Client::CharacterManager::Instance().SetOtherPlayerInfo(seen);
        // "told" is emptied before each try. When the callback does not come it stays nil, and the
        // comparison then gives False because the call returned something other than nil.
        Run("told = nil role = panels:CreateUIRoleByOtherInfo(stand, function(id) told = id end)");
        EXPECT_EQ(Run("return told == role"), job == 0 ? "True" : "False") << "the other has no model";
    }
    Step(40);
    const auto id = static_cast<std::uint32_t>(scripts.Globals().GetDouble("role"));
    const Client::CharacterPlayer& role = base::Deref(panels->Characters().FindUIRole(id));
    // The character keeps the model of its role, while its avatar has the model of the coat; the
    // two ids differ on purpose.
    EXPECT_EQ(role.GetModelID(), TestModels::Hero);
    EXPECT_EQ(role.GetAvatar()->GetModelID(), TestModels::WolfBody) << "it wears another body";
    EXPECT_EQ(role.GetAvatar()->GetTrans()->Parent(), stand);
    const auto* sword = role.GetAvatar()->Attach().GetAttached(CHILD_ARM_POINT::RIGHT_HAND);
    EXPECT_EQ(base::Deref(sword, "sword").ID(), 600);
}

TEST_F(HudTest, ScriptsRaiseEventsAndNarrowNumbers) {
    // Takes away what the entry into the scene has raised, so that the last line sees the events
    // of this script alone.
    Events();
    // The numbers wrap as in the narrower type: 65535 is -1 in 16 signed bits, -1 is 255 in an
    // unsigned byte, and 4294967303 is 2^32 + 7 and leaves 7. The last value is True because the
    // call with 'half' raises an error. An empty table and nil both give an event without
    // arguments.
    EXPECT_EQ(
        Run("Other.OnGameEvent(300, {5, 'x'}) Other.OnGameEvent(301, {}) Other.OnGameEvent(302, nil)"
            "return Other.LONG_TO_SHORT(65535), Other.LONG_TO_BYTE(-1), Other.LONG_TO_INT(4294967303),"
            "Other.IsPlayerEquipSlotHorse(31), Other.IsEnemy(5), pcall(Other.SetCameraReslution, 'half') == false"),
        "-1|255|7|False|False|True");
    EXPECT_EQ(Events(), "300(5,x) 301() 302()");
}

// For a boss the plate raises events instead of drawing a bar of its own: 147 shows or hides the
// bar on the screen, and 148 gives the share of health.
TEST(BossPlateTest, ABossHasItsBarOnTheScreenInstead) {
    Arena arena;
    RegisterUi();
    HeardEvents heard;
    RoleHeadPanel* plate = HeadPlate::Fill(Node::Create("plate"));
    Monster& boss = arena.SpawnMonster({0, 0, 3}, {.hp = 200, .row = R"("IsBoss": true, "ShowHP": true)"});
    // Drops the events of the spawning, so that what follows comes from SetData.
    heard.Take();
    plate->SetData(boss.ID());
    EXPECT_EQ(heard.Take(), "147(true,fighter,0) 148(1)");
    EXPECT_FALSE(plate->GetTransform("/P/HpBack")->ActiveSelf());
    EXPECT_FALSE(plate->GetTransform("/P/" + Titles + "Name")->ActiveSelf());
    // 50 of 200 is the 0.25 expected below.
    boss.Attribute().SetHP(50);
    plate->UpdateHp();
    EXPECT_EQ(heard.Take(), "148(0.25)");
    plate->SetRender(false);
    EXPECT_EQ(heard.Take(), "147(false,fighter,0)");

    // Those that leave without dying. The bar is that of the second by then.
    RoleHeadPanel* other = HeadPlate::Fill(Node::Create("other"));
    for (RoleHeadPanel* each : {plate, other}) each->SetRender(false);
    // Both plates are given the same boss, and the one that was set last holds the bar. Only its
    // Recycle may hide the bar, and only once, though the boss itself is already gone.
    for (RoleHeadPanel* each : {plate, other}) each->SetData(boss.ID());
    boss.Destroy();
    heard.Take();
    plate->Recycle();
    EXPECT_EQ(heard.Take(), "");
    other->Recycle();
    EXPECT_EQ(heard.Take(), "147(false,fighter,0)");
    other->Recycle();
    EXPECT_EQ(heard.Take(), "");
}

TEST(BossPlateTest, OfTwoBossesTheLivingOneHasTheBar) {
    Arena arena;
    RegisterUi();
    HeardEvents heard;
    const std::string row = R"("IsBoss": true, "ShowHP": true)";
    std::vector<std::pair<Monster*, RoleHeadPanel*>> bosses;
    // Different health for the two, so that the shares in the events tell which boss is meant.
    for (const float hp : {200.0f, 400.0f}) {
        Monster& boss = arena.SpawnMonster({0, 0, 3}, {.hp = hp, .row = row});
        bosses.emplace_back(&boss, HeadPlate::Fill(Node::Create("plate")));
        bosses.back().second->SetData(boss.ID());
    }
    const auto [first, plate] = bosses[0];
    const auto [second, other] = bosses[1];
    // Half of its 200, which becomes visible only later, as the 0.5 when the bar passes to this
    // boss.
    first->Attribute().SetHP(100);
    heard.Take();
    plate->UpdateHp();
    EXPECT_EQ(heard.Take(), "") << "the bar is that of the second";
    plate->SetRender(false);
    // Hiding one plate closes the bar and opens it again for the boss that is still shown, here
    // with the full share of the second.
    EXPECT_EQ(heard.Take(), "147(false,fighter,0) 147(true,fighter,0) 148(1)");
    plate->SetRender(true);
    heard.Take();
    // Now the holder goes, and the first boss, shown again above, takes over with 100 of 200.
    other->SetRender(false);
    EXPECT_EQ(heard.Take(), "147(false,fighter,0) 147(true,fighter,0) 148(0.5)");
    // No boss is left to take the bar, so it is closed and not opened again.
    plate->SetRender(false);
    EXPECT_EQ(heard.Take(), "147(false,fighter,0)");
}

TEST(BossPlateTest, ARevivalOfThePlayerLeavesThoseOfTheDeadHidden) {
    Arena arena;
    RegisterUi();
    arena.session.EnterScene();
    script::State scripts;
    LuaInterfaces::Facade::BindReliveInterface(scripts);
    MainPlayer& player = arena.SpawnPlayer();
    std::vector<std::pair<Monster*, RoleHeadPanel*>> monsters;
    for (const float x : {3.0f, -3.0f}) {
        Monster& monster = arena.SpawnMonster({x, 0, 3}, {.hp = 200, .row = R"("ShowHP": true)"});
        monsters.emplace_back(&monster, HeadPlate::Fill(Node::Create("plate")));
        // Hands the plate over the way a finished panel request does; from then on the monster's
        // own UI code shows and hides it.
        static_cast<IPanelRequestObject&>(monster.UI()).OnGetPanel(0, monsters.back().second, {});
    }
    arena.Step(0.5f);
    // One sign for each monster in the order of spawning, "x" for a visible plate and "-" for a
    // hidden one.
    const auto shown = [&] {
        std::string text;
        for (const auto& [monster, plate] : monsters) text += plate->GetNode()->ActiveSelf() ? "x" : "-";
        return text;
    };
    EXPECT_EQ(shown(), "xx");
    monsters[0].first->Die();
    // The player's death must leave the living monster's plate as it is, so that a change after
    // his revival can be put down to the revival.
    player.Die();
    arena.Step(0.5f);
    EXPECT_EQ(shown(), "-x");
    // Reviving the player refreshes the plates around him. That must not bring back the plate of a
    // monster that is still dead.
    scripts.RunText("LuaInterfaces.ReliveInterface.LocalRelive()");
    arena.Step(0.1f);
    EXPECT_FALSE(player.IsDead());
    EXPECT_EQ(shown(), "-x");
    // No step follows: the monster's own revival has to show its plate at once.
    monsters[0].first->Resurrection();
    EXPECT_EQ(shown(), "xx");
}

} // namespace
