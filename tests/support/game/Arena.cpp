/*
 * Builds a playable world for tests out of tables and assets that are made in memory, and drives
 * it frame by frame. The constructor fills tables, clips, models and ground first, then starts the
 * framework and announces the map. The spawn methods write the table rows a role needs before they
 * ask the role manager for it, and put it on the ground. Ground and walls feed one search graph,
 * which is redrawn whenever either changes. Stepping moves the session's clock and the engine by
 * the same frame length, so both agree on the time.
 */
#include "support/game/Arena.h"

#include "base/Format.h"
#include "common/framework/Framework.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "engine/assets/Json.h"
#include "engine/core/Frame.h"
#include "engine/core/Layers.h"
#include "engine/core/Time.h"
#include "engine/navigation/NavGraph.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collider.h"
#include "engine/playback/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "logic/objects/ClientPlayer.h"
#include "media/effects/EffectBodies.h"
#include "media/effects/EffectConfig.h"
#include "presentation/objects/InterfaceCenter.h"
#include "resources/tables/Register.h"
#include "world/Register.h"
#include "world/behaviour/DieRuleConfig.h"
#include "world/body/AnimationConfig.h"
#include "world/body/RoleModelInfo.h"
#include "world/roles/AttributeConfig.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleDataElement.h"
#include "world/scene/ScenesManager.h"

using base::Format;
using base::Vec3;
using engine::Json;
using engine::Layer;
using engine::Node;

namespace {

// Names the controller asset and, as a hash, the ID of its row in AnimatorState, so the two must
// come from this one constant.
constexpr const char* ControllerName = "arena";

/// Does what the game's manager does for the objects of a scene in each frame.
class SceneBeat final : public engine::Component {
public:
    SceneBeat() { Wants(EachFrame | EachLateFrame); }

private:
    void OnFrame() override { Engine::InterfaceCenter::Instance().Update(engine::Time::Delta()); }
    void OnLateFrame() override { Engine::InterfaceCenter::Instance().LateUpdate(engine::Time::Delta()); }
};

/// As a cell of a table.
std::string NumberSet(const std::vector<int>& numbers) {
    // {101, 102} becomes "1=0(101,102)". No numbers give "-", not an empty cell, which would upset
    // the columns of a row that is split at blanks.
    std::string text;
    for (const int number : numbers) text += (text.empty() ? "" : ",") + std::to_string(number);
    return text.empty() ? "-" : "1=0(" + text + ")";
}

// The order of the layers decides who wins: the usual values first, then the attacks of a monster,
// and the caller's own fields last, so these can replace any of the others.
Json RoleRow(RoleType type, const ArenaRole& like) {
    Json row = {{"mRoleType", static_cast<int>(type)},
                {"mModel", static_cast<int>(Arena::Model)},
                {"mDefultName", "fighter"},
                {"MoveSpeed", Arena::Speed},
                {"AttackSpeed", 1},
                {"IsTarget", true},
                {"DieRule", Arena::DeathByClip},
                {"InitLevel", -1}};
    // Only monsters carry their attacks in the role row. A player's go into the rows of his
    // weapons, which SpawnPlayer writes.
    if (type == RoleType::MONSTER) row.update({{"AttackID", like.attacks}, {"SkillID", like.skills}});
    row.update(engine::ParseJson("{" + like.row + "}"));
    return row;
}

// The position is the index of the attribute: 1 is HP, 2 attack and 3 armour. SpawnPlayer counts
// along this list, so the order must stay.
std::vector<float> Attributes(const ArenaRole& like) { return {0, like.hp, like.attack, like.armor}; }

void SendSceneLoad(SCENE_LOAD_STATE state) {
    auto args = Man::Message().argsCreator.CreatArgs<ArgsSceneLoad>(GlobleMSGType::SceneLoad);
    args->SetData(state);
    Man::Message().Send({}, std::move(args));
}

} // namespace

// The order matters. The clips make the controller that each model's animator is given, so they
// precede the models; tables, models and ground are in place before the framework starts.
Arena::Arena(const std::vector<ArenaClip>& clips) {
    RegisterWorldFramework();
    base::ClassRegistry::Register<SceneBeat>("Test.SceneBeat").Base<engine::Component>();
    InstallEmptyTables();
    AddClips(clips);
    AddToTable<DieRuleConfig>(Json{{"dataList", Json::array({{{"id", DeathByClip}, {"allowAnimator", true}}})}}.dump());
    AddModel(Model);
    AddModel(OtherModel);
    assets.Template(WeaponModel, "weapon")->Add<WeaponInfo>();
    AddEffect(LoopingEffect);
    AddEffect(ShortEffect, 0.5f);

    Node* camera = Node::Create("Main Camera");
    camera->SetTag("MainCamera");
    camera->SetPosition({0, 2, -10});
    camera->Add<engine::Camera>();
    Node::Create("beat")->Add<SceneBeat>();
    levelGround_ = Node::Create("ground");
    levelGround_->SetLayer(static_cast<int>(Layer::Ground));
    // The box is 1 high and centred at -0.5, so its top lies exactly at height 0.
    levelGround_->SetPosition({0, -0.5f, 0});
    levelGround_->Add<engine::BoxCollider>()->SetSize({200, 1, 200});
    BuildGraph();

    // Without the guide, which would look for its file.
    Framework::Instance().FindClass = [](std::string_view name) {
        // The manager is swapped by name for a plain LogicObject; all other names are looked up
        // unchanged.
        return base::ClassRegistry::Find(name == "WizardManager" ? "LogicObject" : name);
    };
    Framework::Instance().OnInitialize();
    // The map has its ID before anybody hears that it is entered.
    Man::Scene()->mapInfo.ID = MapID;
    EnterMap();
}

Arena::~Arena() {
    // While their assets and tables are still there.
    if (Man::Roles()) Man::Roles()->ClearAll();
}

// Collects the clips by name, so one from the caller replaces the usual one of that name, and a
// later one an earlier one. Each clip then ends up in three places that must agree: a state of the
// controller, an entry in the AnimatorState row, and a row of AnimationConfig.
void Arena::AddClips(const std::vector<ArenaClip>& more) {
    std::map<std::string, ArenaClip> clips;
    for (const char* name : {"idle", "run", "xuanyun", "xialuo"}) clips[name] = {name, 1, true};
    for (const char* name : {"attack", "daodi", "die", "fukong", "fukongshouji", "jidao", "luodi", "qishen", "shouji",
                             "shouji_xuanyun", "xiazhui"})
        clips[name] = {name};
    for (const ArenaClip& clip : more) clips[clip.name] = clip;

    controller_ = engine::NewAsset<engine::AnimatorController>();
    controller_->SetName(ControllerName);
    std::vector<std::string> states;
    Json rows = Json::array();
    for (const auto& [name, clip] : clips) {
        auto* asset = engine::NewAsset<engine::AnimationClip>();
        asset->length = clip.length;
        asset->loop = clip.loop;
        // The map hands out the names in alphabetical order, where "attack" would come first.
        // Putting "idle" at the front makes it the first state whatever other clips there are.
        controller_->states.insert(name == "idle" ? controller_->states.begin() : controller_->states.end(),
                                   {name, asset});
        // The hash of the name links the state's entry to its AnimationConfig row. The entry has
        // the length in milliseconds: a clip of 0.5 s that does not loop gives "H=0(H,500,0)" for
        // the hash H.
        const int hash = base::StringHash(name);
        states.push_back(
            Format("{0}=0({0},{1},{2})", hash, static_cast<int>(std::lround(clip.length * 1000)), int(clip.loop)));
        rows.push_back({{"id", hash},
                        {"animationLength", clip.length},
                        {"orignSpeed", name == "run" ? Speed : 0},
                        {"firePoint", clip.fire},
                        {"attackEffective", clip.wait},
                        {"attackWait", clip.back}});
    }
    // One row holds all states of the controller, joined by semicolons.
    tables.Add("AnimatorState",
               Format("INT SET\nID State\n{0} {1}", base::StringHash(ControllerName), base::Join(states, ";")));
    AddToTable<AnimationConfig>(Json{{"dataList", rows}}.dump());
}

// Builds the whole body by hand: animator, colliders, one renderer and the points where effects,
// arms and riders attach. It needs the controller from AddClips.
Node* Arena::AddModel(int id, TestAssets::When when) {
    Node* body = assets.Template(id, "model" + std::to_string(id), when);
    const auto point = [&](const std::string& name, Vec3 place) {
        Node* node = Node::Create(name, body);
        node->SetLocalPosition(place);
        return node;
    };
    // With the centre at half the height, the capsule reaches from 0 to 2 above the node, so a
    // role's position is that of its feet. The same shape serves for moving and for being hit.
    const auto shape = [](auto* capsule) {
        capsule->SetRadius(Radius);
        capsule->SetHeight(Height);
        capsule->SetCenter({0, Height / 2, 0});
        return capsule;
    };
    body->Add<engine::Animator>()->SetController(controller_.Get());
    auto* model = body->Add<RoleModelInfo>();
    model->controller = shape(body->Add<engine::CharacterController>());
    // The hurt collider sits on a child of its own because the layer belongs to the node, and the
    // body keeps another one.
    Node* hurt = point("hurt", {});
    hurt->SetLayer(static_cast<int>(Layer::Hurt));
    model->hurtCollider = shape(hurt->Add<engine::CapsuleCollider>());
    model->hurtCollider->SetTrigger(true);
    auto* mesh = point("skin", {})->Add<engine::MeshRenderer>();
    mesh->SetSharedMaterial(engine::NewAsset<engine::Material>());
    model->allRenderers = {mesh};
    model->targetTrans = point("chest", {0, Height / 2, 0});
    model->topTrans = point("top", {0, Height, 0});
    model->bindRolePoint = point("seat", {0, Height, 0});
    // Every value of the enum gets a point, so none is missing when an effect asks for it. The
    // head's lies at 2, all others at 1.
    for (int i = 0; i < static_cast<int>(CHILD_EFFECT_POINT::NUM); ++i) {
        const auto type = static_cast<CHILD_EFFECT_POINT>(i);
        model->effectPoints.Add(
            type, point("effect" + std::to_string(i), {0, type == CHILD_EFFECT_POINT::HEAD ? Height : Height / 2, 0}));
    }
    for (int i = 0; i < static_cast<int>(CHILD_ARM_POINT::NUM); ++i)
        model->armPoints.Add(static_cast<CHILD_ARM_POINT>(i),
                             point("arm" + std::to_string(i), {Radius, Height / 2, 0}));
    return body;
}

// A life time of 0 means a loop; AddEffect(id, 0.5f) writes a row with "loop" false and "lifeTime"
// 0.5.
Node* Arena::AddEffect(int id, float lifeTime) {
    const Json row = {{"ID", id}, {"loop", lifeTime == 0}, {"lifeTime", lifeTime}};
    AddToTable<EffectConfig>(Json{{"dataList", Json::array({row})}}.dump());
    Node* effect = assets.Template(id, "effect" + std::to_string(id));
    effect->Add<EffectSimple>();
    return effect;
}

Node* Arena::AddWall(Vec3 centre, float width, float depth) {
    // The wall joins the list first, since the graph is drawn from the whole list.
    walls_.push_back({centre, width, depth});
    BuildGraph();
    return ground_.Build(walls_.back());
}

// The level box is switched off, or its top at height 0 would still hold up roles where the
// hillside lies lower. The graph is redrawn last, from the new ground.
void Arena::LayGround(int seed, float clearing) {
    ground_ = Ground(seed, clearing);
    levelGround_->SetActive(false);
    ground_.Build();
    BuildGraph();
}

// Makes the node once and draws into the same graph component each time, with all walls so far and
// the radius of a role.
void Arena::BuildGraph() {
    if (!graph_) graph_ = Node::Create("graph");
    ground_.Draw(*graph_->GetOrAdd<engine::NavGraph>(), walls_, Radius);
}

// Answers the ID under which the role table knows such a monster. Equal descriptions share one
// row: the first gets 9001, a second spawn with the same values gets 9001 again, and a different
// one 9002. An ID from the caller skips this search and writes the row under that ID.
int Arena::AddRoleRow(const ArenaRole& like, int id) {
    Json row = RoleRow(RoleType::MONSTER, like);
    const Json attributes = {{"ComAttrs", Attributes(like)}};
    if (id == 0) {
        // The key is taken before the IDs go into the row; with them, no two rows would be equal.
        // The yaw is in neither part, so monsters that only face differently share a row.
        const auto [known, isNew] = rows_.try_emplace(row.dump() + attributes.dump(), nextRow_);
        if (!isNew) return known->second;
        id = nextRow_++;
    }
    row["mStaticID"] = id;
    // A row that names its own InitAttrID keeps it, and then HP, attack and armour of the
    // description are not written.
    if (!row.contains("InitAttrID")) {
        row["InitAttrID"] = id;
        AddToTable<AttributeConfig>(Json{{"m_Data", {{std::to_string(id), attributes}}}}.dump());
    }
    AddToTable<RoleBaseConfig>(Json{{"dataList", Json::array({row})}}.dump());
    return id;
}

// Fails loudly instead of answering null: Deref checks the role, and the cast to a reference
// throws if the row made some other kind of role.
Monster& Arena::SpawnMonster(Vec3 position, const ArenaRole& like) {
    Role* role = Man::Roles()->CreatRole(AddRoleRow(like), OnGround(position), {0, like.yaw, 0}, true);
    return dynamic_cast<Monster&>(base::Deref(role, "the arena's monster"));
}

MainPlayer& Arena::SpawnPlayer(Vec3 position, const ArenaRole& like) {
    // Tables are written on the first call only, when the player's row is not there yet.
    if (!RoleBaseConfig::Instance().Contains(PlayerRow)) {
        Json row = RoleRow(RoleType::MAIN_PLAYER, like);
        row["mStaticID"] = PlayerRow;
        AddToTable<RoleBaseConfig>(Json{{"dataList", Json::array({row})}}.dump());
        std::string jobs = "INT INT INT INT SET\nID Role Branch Model WeaponType\n";
        // Six jobs, for roles 0 to 2 with branches 0 and 1: i = 3 gives ID 4, role 1, branch 1.
        // All use the same model row and both weapon types.
        for (int i = 0; i < 6; ++i) jobs += Format("{0} {1} {2} {3} 1=0(1,2)\n", i + 1, i / 2, i % 2, PlayerRow);
        tables.Add("Player", jobs);
        std::string weapons = "INT SET SET STRING STRING SET SET\nID Model Attach IdleAni RunAni Attack Skill\n";
        for (const int type : {1, 2})
            weapons += Format("{0} {1} {2} idle run {3} {4}\n", type, NumberSet({WeaponModel}),
                              NumberSet({static_cast<int>(CHILD_ARM_POINT::RIGHT_HAND)}), NumberSet(like.attacks),
                              NumberSet(like.skills));
        tables.Add("WeaponAttack", weapons);
        if (!session.Player().IsValid()) session.EnterScene();
        session.Player().SetBranch(0);
    }
    // The old player has to go before the new one is made from the same session data.
    Man::Roles()->DestroyCurrentyMainPlayer();
    Man::Roles()->CreatMainPlayer(session.Player());
    MainPlayer& player = base::Deref(Man::Roles()->Current(), "the arena's player");
    player.Data().ModeData.orignMoveSpeed = player.Data().LocalDatas()->MoveSpeed; // the server has told none
    player.SetPosition(OnGround(position));
    player.SetRotationEuler({0, like.yaw, 0});
    AttributeSet attributes;
    // Unlike the table rows, HP, attack and armour are set anew on each call.
    for (std::uint32_t index = 0; const float value : Attributes(like)) attributes.SetValue(index++, value);
    player.Attribute().LoadFromSet(attributes);
    return player;
}

// The clock moves before the frame runs, so code in the frame already sees the new time. A usual
// frame of 0.02 s is 20 ms on the clock.
float Arena::Step() {
    const float length = judder_ ? std::uniform_real_distribution(1 / 60.0f, 1 / 20.0f)(*judder_) : FrameTime;
    session.clock.Advance(static_cast<int>(std::lround(length * 1000)));
    engine::Frame::Step(length);
    return length;
}

void Arena::Step(float seconds) {
    // Counts in usual frames: 0.5 s are 25. An uneven frame of 0.05 s uses up 2.5 of them.
    // Stopping at half a frame keeps rounding errors of the subtraction from adding one more.
    for (float frames = std::round(seconds / FrameTime); frames > 0.5f;) frames -= Step() / FrameTime;
}

bool Arena::StepUntil(const std::function<bool()>& isDone, float seconds) {
    // The condition is asked before the first frame and again after the last, so what comes true
    // in the last frame still counts, and 0 seconds just asks once.
    for (float frames = std::round(seconds / FrameTime); !isDone(); frames -= Step() / FrameTime)
        if (frames < 0.5f) return false;
    return true;
}

void Arena::LeaveMap() {
    // The roles end before the world hears of the exit.
    Man::Roles()->ClearAll();
    SendSceneLoad(SCENE_LOAD_STATE::EXIT);
}

void Arena::EnterMap() { SendSceneLoad(SCENE_LOAD_STATE::ENTER); }
