#include "app/boot/AppFacade.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/render/Renderer.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectConfig.h"
#include "media/effects/EffectManager.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/stages/Scene.h"
#include "render/camera/CameraManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/storage/GameConst.h"
#include "support/game/LocalTables.h"
#include "support/game/RandomCalls.h"
#include "support/game/TestWorld.h"
#include "support/game/UiTemplates.h"
#include "ui/hud/ControlPanel.h"
#include "ui/hud/HitNum.h"
#include "ui/hud/RoleHeadPanel.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICharacters.h"
#include "ui/panels/UIGameObjectPool.h"

using namespace engine;
using namespace ClientLogic;

namespace {

const std::string Titles = "Name/NameGroup/NameText/", NameRow = Titles + "Name/";

/// Makes the nodes of a path that aren't there yet.
Node* Part(Node* node, const std::string& path) {
    for (const std::string& name : base::Split(path, "/")) {
        Node* child = node->FindChild(name);
        node = child ? child : RectTransform::Of(*Node::Create(name, node)).GetNode();
    }
    return node;
}

/// On a map of the server, with the screens.
class HudTest : public testing::Test, public TestWorld {
protected:
    HudTest() {
        Screen::Get().SetResolution(1280, 720, true);
        AddUiTemplates();
        Add("UIRes", R"(
            INT      STRING        INT INT       INT
            SystemID Name          ResId InsAmount PoolAmount
            11900    RoleHeadPanel 1   9         9
            13000    HitNum        2   9         9
            11800    ControlPanel  3   1         1
            700      Crown         4   9         9)");
        Add("Scene", "INT BOOL SET BOOL\nID IsServerMap ClientFiles ShowDesignation\n10 1 Path=grid 1");
        Add("Title", "INT STRING INT\nID TitleWord SourceID\n1 Brave -1\n2 - 700");
        Add("Monster", R"(
            INT STRING INT     STRING SET
            ID  Name   ModelID Title  ClientConfig
            31  Wolf   8       -      C_FOREVER_NAME_SHOW=1
            32  Alpha  8       BOSS   C_FOREVER_HP_SHOW=1)");
        Node* plate = Panel<RoleHeadPanel>(1)->GetNode();
        for (const std::string& label : {NameRow + "RoleName", Titles + "LowTitle", Titles + "GuildName"})
            Part(plate, label)->Add<Text>();
        for (const std::string part : {"HpBack/Hp", "Name/SeniorTitle/SeniorTitleImg"}) Part(plate, part);
        for (const char* mark : {"1", "2", "3", "4"}) Part(plate, NameRow + "Team/CaptainIcon0" + mark);
        HitNum* number = Panel<HitNum>(2);
        number->moveTrans = Part(number->GetNode(), "Move")->GetRect();
        number->numText = Part(number->GetNode(), "Move/Num")->Add<MeshText>();
        ControlPanel* joystick = Panel<ControlPanel>(3);
        joystick->m_radius = 80;
        for (const char* part : {"Panel/Back", "Panel/Rocker"}) Part(joystick->GetNode(), part);
        Panel<BaseUI>(4);

        AppFacade& facade = AppFacade::Instance();
        facade.AddManager<CameraManager>(ManagerConst::Camera);
        facade.AddManager<PanelManager>(ManagerConst::Panel);
        panels = facade.PanelMgr();
        panels->Init();
        panels->SetUICloneNum(10);
        Enter();
        panels->OnInitialize();
        Step(10);
        scripts.RunText(
            "UI, Other, panels = LuaInterfaces.UIInterface, LuaInterfaces.OtherInterface, LuaHelper.GetPanelManager()");
    }
    template<class T>
    T* Panel(int resource) const {
        Node* node = assets->Template(resource, "Panel");
        node->Add<RectTransform>();
        return node->Add<T>();
    }
    static RoleHeadPanel& PlateOf(std::uint32_t id) {
        return base::Deref(base::Deref(Client::FindChar(id)).HeadPanel(), "plate");
    }
    std::string Run(const std::string& text) {
        std::string printed;
        for (const base::Variant& value : scripts.RunText(text)) printed += "|" + value.Print();
        return printed.erase(0, 1);
    }

    base::Ref<PanelManager> panels;
};

TEST_F(HudTest, APlateKeepsItsSizeOnTheScreenUpToADistance) {
    RoleHeadPanel& plate = PlateOf(PlayerID);
    const Node& eye = *CamerasManager::Current()->GetTrans();
    for (const float most : {5.0f, 1000.0f}) {
        plate.m_maxDis = most;
        Step(40);
        const float distance = std::min(base::Distance(eye.Position(), plate.GetNode()->Position()), most);
        ASSERT_GE(distance, 5);
        EXPECT_NEAR(plate.GetNode()->LocalScale().x, distance / 1000, 1e-4f);
        EXPECT_NEAR(plate.GetNode()->Position().y - Hero().GetAvatar()->HeadPosition().y,
                    0.15f * std::min(distance, 10.0f), 0.01f);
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
    Client::StageManager::Instance().SetGuildPositionName(1, "Elder");
    Tell(other);
    Step(40);

    RoleHeadPanel& wolf = PlateOf(7);
    EXPECT_EQ(wolf.GetText("/P/" + Titles + "LowTitle")->GetText(), "BOSS");
    EXPECT_TRUE(wolf.GetTransform("/P/HpBack")->ActiveSelf());
    Client::LogicObjects().GetClientObj(7)->SetCurHP(25);
    wolf.UpdateHp();
    EXPECT_EQ(wolf.GetTransform("/P/HpBack/Hp")->LocalScale().x, 0.25f);

    RoleHeadPanel& player = PlateOf(8);
    EXPECT_EQ(player.GetText("/P/" + Titles + "GuildName")->GetText(), "Oak·Elder");
    for (const char mark : {'1', '2', '3', '4'})
        EXPECT_EQ(player.GetTransform("/P/" + NameRow + "Team/CaptainIcon0" + mark)->ActiveSelf(), mark == '4') << mark;
    const Node& holder = *player.GetTransform("/P/Name/SeniorTitle/SeniorTitleImg");
    for (const auto& [title, pictures] : {std::pair{2, 1}, {2, 1}, {1, 0}}) {
        player.SetActiveByTitleID(title);
        Step(4);
        EXPECT_EQ(holder.ChildCount(), pictures);
    }
    EXPECT_EQ(player.GetText("/P/" + Titles + "LowTitle")->GetText(), "Brave");
    player.SetActiveByTitleID(2);
    player.RemoveTitle();
    Step(4);
    EXPECT_EQ(holder.ChildCount(), 0) << "the picture was still on its way";

    Client::FindChar(7)->SetState(Client::CCHAR_STATE_DEAD);
    wolf.UpdateRender();
    EXPECT_FALSE(Client::FindChar(7)->HeadPanel());
    AddEnemy(9, {5, 0, 4});
    Step(40);
    ASSERT_EQ(&PlateOf(9), &wolf);
    EXPECT_EQ(wolf.GetText("/P/" + NameRow + "RoleName")->GetText(), Client::LogicObjects().GetClientObj(9)->GetName());
    EXPECT_EQ(wolf.GetText("/P/" + Titles + "LowTitle")->GetText(), " ") << "the blank cell of its own row";
    EXPECT_FALSE(wolf.GetTransform("/P/HpBack")->ActiveSelf());
}

TEST_F(HudTest, APlateThatIsDestroyedLeavesNoPictureBehind) {
    RoleHeadPanel& plate = PlateOf(PlayerID);
    plate.SetActiveByTitleID(2);
    UIGameObjectPool::DestroyUI(plate); // as a full pool does
    Step(8);
    EXPECT_FALSE(Node::Find("Panel")) << "one that nobody takes stays at the top of the scene";
}

TEST_F(HudTest, ThePlayersPlateFollowsItToAnotherLine) {
    PDEnterSceneNotify line;
    line.SceneID = 0x4000A;
    line.SceneKey.MapID = 10;
    line.SceneKey.LineID = 2;
    Tell(line);
    Step(20);
    PDNewPlayer player = PlayerAt(300, {9, 0, 9});
    player.CharGUID = 1;
    Tell(player);
    Tell(PDEnterSceneComplete());
    Step(20);
    EXPECT_EQ(PlateOf(300).unique_id, 300u);
    EXPECT_NEAR(PlateOf(300).GetNode()->Position().x, 9, 0.1f);
}

TEST_F(HudTest, ALateNameIsWrittenOnlyForTheOwnerThatAMonsterHasNow) {
    PDNewMonster wolf = MonsterAt(7, {4, 0, 4});
    Tell(wolf);
    Step(40);
    PDMonsterModelInfo claim;
    claim.ObjID = 7;
    for (claim.OwnerGUID = 51; claim.OwnerGUID <= 52; ++claim.OwnerGUID) Tell(claim);
    for (const auto& [guid, name] : {std::pair{52u, "Bob"}, {51u, "Ann"}}) {
        PDGetCharInfoResult owner;
        owner.CharGUID = guid;
        owner.CharName.SetString(name);
        Tell(owner);
        EXPECT_EQ(PlateOf(7).GetText("/P/" + NameRow + "RoleName")->GetText(), "\nBob的怪物");
    }
}

TEST_F(HudTest, ANumberFadesInTheLastPartOfItsLife) {
    Run("Other.ShowHitNum(100, '42') Other.ShowHitNum(5, 'nobody')");
    const auto numbers = [&] { return panels->GetLayer(UI_LAYER::BOTTOM)->AllBelow<HitNum>(); };
    for (int frame = 0; frame < 10 && numbers().empty(); frame++) Step(1, 0);
    ASSERT_EQ(numbers().size(), 1u);
    const base::Ref<HitNum> number = numbers()[0];
    EXPECT_EQ(number->numText->GetText(), "42");
    Step(11);
    EXPECT_EQ(number->numText->GetColor().a, 1);
    Step(5);
    EXPECT_NEAR(number->numText->GetColor().a, 0.5f, 0.13f);
    Step(5);
    EXPECT_FALSE(number);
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
    EXPECT_GT(base::Dot(Client::Command().GetMotionDirection(), CamerasManager::Current()->GetTrans()->Right()), 0.99f);
    Input::Get().TouchUp(0, {600, 200});
    Step(2);
    EXPECT_EQ(Client::Command().GetMotionDirection(), Vec3());

    pull();
    panels->ShowControl(false);
    Step(2);
    EXPECT_EQ(Client::Command().GetMotionDirection(), Vec3());
    EXPECT_FALSE(Client::Command().IsControlFadeIn());
}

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
            base::Guard("frame", [&] { Step(); });
        }
        Run("UI.DestroyLocalAvatar(model) UI.RemoveEffect(effect)");
        calls.Make(50);
    }
    EXPECT_GT(calls.ShareReached(), 0.7) << "the share that took a call at all";
}

TEST_F(HudTest, ScriptsPutCharactersModelsAndEffectsIntoPanels) {
    Node* stand = Node::Create("Stand", panels->MiddleParent());
    scripts.Globals().Push("stand", stand);
    assets->Template(60, "Sparkle")->Add<EffectBase>();
    AddToTable<EffectConfig>(R"({"dataList": [{"ID": 60, "loop": true}]})");
    Run(R"(role = panels:LinkUIRole(7, 100, stand, function(id) told = id end)
           model = UI.CreatLocalUIAvatar(8, stand, -1)
           effect = UI.AddEffectID(60, stand, function(body, nothing, node) arrived = node.name end))");
    Step(10);
    EXPECT_EQ(Run("return told == role, model ~= 0, effect ~= 0, arrived ~= nil, UI.AddEffectID(60, nil)"),
              "True|True|True|True|0");
    ASSERT_EQ(stand->ChildCount(), 3);
    for (const Renderer* renderer : stand->AllBelow<Renderer>()) EXPECT_EQ(renderer->GetNode()->Layer(), 5);

    const auto role = static_cast<std::uint32_t>(scripts.Globals().GetDouble("role"));
    EXPECT_FALSE(Client::FindChar(role)) << "it is none of the world";
    Run("panels:SetUIRoleLocalPos(role, 1, 2, 3) panels:PlayUIAvatarAction(role, 0) panels:SetUIRoleScale(5, 2)"
        "UI.SetAvatarLocalPosition(model, Vector3.New(4, 5, 6)) UI.PlayAvatarIdle(model) UI.PlayAvatarIdle(role)");
    Step(2);
    EXPECT_EQ(panels->Characters().FindUIRole(role)->GetAvatar()->GetTrans()->LocalPosition(), Vec3(1, 2, 3));

    Run("panels:DelUIAllRole() panels:DelUIRole(role) UI.DestroyLocalAvatar(model) UI.RemoveEffect(effect) "
        "UI.SetUIEffectScale(effect, 2)");
    Step(2);
    EXPECT_EQ(stand->ChildCount(), 0);
}

TEST_F(HudTest, ScriptsRaiseEventsAndNarrowNumbers) {
    Events();
    EXPECT_EQ(
        Run("Other.OnGameEvent(300, {5, 'x'}) Other.OnGameEvent(301, {}) Other.OnGameEvent(302, nil)"
            "return Other.LONG_TO_SHORT(65535), Other.LONG_TO_BYTE(-1), Other.LONG_TO_INT(4294967303),"
            "Other.IsPlayerEquipSlotHorse(31), Other.IsEnemy(5), pcall(Other.SetCameraReslution, 'half') == false"),
        "-1|255|7|False|False|True");
    EXPECT_EQ(Events(), "300(5,x) 301() 302()");
}

} // namespace
