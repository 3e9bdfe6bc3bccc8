/*
 * Makes, lists, updates and ends the roles of the world, the main player among them. Ownership and
 * lookup are separate: living_ owns the roles made here, while mRoles holds Refs to those that are
 * listed, and searches and updates go through the latter. A creator fills in the role's data,
 * places it and then wakes it; the Awake event comes back to OnHandleRoleAwake, which applies
 * whatever story, hiding, AI pause or PVP rules hold at that moment. Destroy unlists a role before
 * it gives up the object.
 */
#include "world/roles/RoleManager.h"

#include "app/boot/AppFacade.h"
#include "app/boot/ResCacheManager.h"
#include "base/Log.h"
#include "base/Text.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "common/geometry/ClientTools.h"
#include "common/objects/SceneComponents.h"
#include "engine/core/Layers.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/objects/ClientMonster.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicBox.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/ai/AIManager.h"
#include "world/ai/AiStateMachine.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/battle/MonsterChuJue.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/input/InputManager.h"
#include "world/motion/MoveFunction.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/Monster.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleUIElement.h"
#include "world/scene/ScenesManager.h"
#include "world/scene/TriggerManager.h"
#include "world/story/StoryManager.h"

#include <ranges>

using base::Ref;
using base::Vec3;
using ClientLogic::ClientMainPlayer;
using ClientLogic::Debug;
using engine::Layer;

namespace {

// Null, after a warning, when the table has no such row; callers have to test for it.
base::Shared<RoleLocalData> MonsterRow(int id) {
    const auto& row = RoleBaseConfig::Instance().GetData(id);
    if (!row) Debug::LogWarning("monster creat fail,because local config is null,ID:", id);
    return row;
}

// X and Z come from the server's record, while the role's own height is where the ground check
// begins. So the height has to be set before this call, as SetRolePosition does.
void PlaceAsMirrored(Role& role, const ClientLogic::ClientObj& mirrored) {
    // The server knows no heights. A role that lies out of sight stays there until its map is entered.
    role.SetPosition(
        Common::ClientTools::PhysicsCheckGroundY({mirrored.GetPos().X, role.Position().y, mirrored.GetPos().Z}));
    role.SetRotationEuler({0, Common::ClientTools::ConvertServerEuler(mirrored.GetDir()), 0});
}

/// The role goes where it is told, straight and through others.
void LeaveToServer(Role& role) {
    // This layer replaces the one that LayerOf gives, so the call has to come after SetGoRoot,
    // which would set that one again.
    role.Body().SetLayer(static_cast<int>(Layer::OtherPlayer));
    role.Motion().SetUseFinding(false);
    role.AI().StateMachine().UseValidCheck = false;
}

// The three kinds of player share one layer, and types without a case of their own end in Default.
Layer LayerOf(RoleType type) {
    switch (type) {
    case RoleType::PLAYER:
    case RoleType::OTHER_PLAYER:
    case RoleType::MAIN_PLAYER:
        return Layer::Player;
    case RoleType::NPC:
        return Layer::Npc;
    case RoleType::MONSTER:
        return Layer::Monster;
    default:
        return Layer::Default;
    }
}

} // namespace

// The second member is initialised from the object that the first one owns, so tempRecord_ has to
// be declared before m_TempClientMainPlayer.
RoleManager::RoleManager() : tempRecord_(std::make_unique<ClientMainPlayer>()), m_TempClientMainPlayer(*tempRecord_) {}
RoleManager::~RoleManager() = default;

int RoleManager::OnCreate() {
    RegisterPurview();
    SetUpdate(true);
    SetLateUpdate(true);
    Man::Message().Register(GlobleMSGType::SceneLoad, {this, &RoleManager::OnMessageSceneLoad});
    // MainPlayer has no count here, because CreatMainPlayerRole makes it outside the pool.
    pool.SetSingleCount<Player>(10);
    pool.SetSingleCount<Monster>(30);
    pool.SetSingleCount<Npc>(20);
    return 1;
}

void RoleManager::OnRelease() {
    // Removed before the roles go, so that no scene message reaches the manager while it takes
    // them down. The loop below moves on because Destroy erases the role from living_.
    Man::Message().Remove(GlobleMSGType::SceneLoad, {this, &RoleManager::OnMessageSceneLoad});
    // While all that roles lean on is still there.
    while (!living_.empty()) Destroy(*living_.back());
}

// Making roles.

template<class T>
T& RoleManager::CreatRole() {
    std::unique_ptr<T> made = pool.Create<T>();
    // The reference outlives the move in the next line, since only the pointer changes hands and
    // the object stays where it is.
    T& role = *made;
    OnHandleCreatRole(std::move(made));
    return role;
}

void RoleManager::OnHandleCreatRole(std::unique_ptr<Role> role) {
    role->DestroyOnLoad = true;
    // Bound before the role is handed to its creator, so that no Awake can slip by.
    role->AddEvent(EventNotify::Awake, {this, &RoleManager::OnHandleRoleAwake});
    living_.push_back(std::move(role));
}

Role* RoleManager::CreatRole(int staticID, bool autoPlay) { return CreatRole(staticID, {}, {}, autoPlay); }

Role* RoleManager::CreatRole(int staticID, Vec3 pos, Vec3 angle, bool autoPlay) {
    const base::Shared<RoleLocalData> row = MonsterRow(staticID);
    const auto type = row ? static_cast<RoleType>(row->mRoleType) : RoleType::None;
    // A missing row has become None by now, so it ends here in the same way as a type that this
    // method doesn't make.
    if (type != RoleType::NPC && type != RoleType::MONSTER) return nullptr;
    // Held as a Ref while listeners run during Awake: should the role be released meanwhile, the
    // method returns null and not a dangling pointer.
    const Ref<Role> role = type == RoleType::NPC ? static_cast<Role*>(&CreatRole<Npc>()) : &CreatRole<Monster>();
    role->SetTable(row);
    // The id has to be set before AddRole, which refuses a role whose id is already listed.
    role->SetID(GenerateID());
    AddRole(*role);
    // Before it wakes, so that its birth and its AI begin where it is to stand.
    role->SetPosition(pos);
    role->SetRotationEuler(angle);
    // Without autoPlay the role is listed but asleep, and the caller has to wake it. Until then
    // OnHandleRoleAwake hasn't put it under the root or given it a layer.
    if (autoPlay) role->Awake();
    return role.Get();
}

std::uint32_t RoleManager::GenerateID() const {
    // Ids are drawn until one is found that no listed role has.
    for (;;)
        if (const std::uint32_t id = ClientLogic::ObjMgr::GetInstance().NewObjID(); !FindRole(id)) return id;
}

void RoleManager::OnHandleRoleAwake(EventNotify, Role& role, const RoleEventParam*) {
    SetGoRoot(role);
    if (StoryManager::IsTelling()) role.SetStoryMod(true);
    // Makes up for the hides that the role has missed. With monsterHides_ at 2 it is switched off
    // twice, and the two later calls of ActiveMonsterRender(true) balance that; a single switch
    // would leave the counts uneven.
    for (int hide = 0; hide < monsterHides_ && IsHiddenInStories(role); ++hide) role.ActiveRender(false);
    if (Man::AI().PauseAllAI) role.AI().ActiveAI(false);
    // Everything below holds for PVP alone, and the main player gets only the three motion
    // settings.
    if (!Battle::IsPVPBattle()) return;
    role.Motion().SetEnableAvoid(false);
    role.Motion().ActiveAnimatorMove(false);
    role.Motion().SetPhysicsMove(false);
    if (role.IsMainPlayer()) return;
    LeaveToServer(role);
    // The record may already be on its way when the role wakes. The role then heads for the same
    // goal at its own height, as the record's goal supplies only X and Z.
    if (const auto* mirrored = role.ClientLogicData(); mirrored && mirrored->IsMoving()) {
        const ClientLogic::POS& goal = mirrored->GetMovingInfo().DestPos;
        role.AI().MoveToPoint({goal.X, role.Position().y, goal.Z});
    }
}

// Made at the first call and kept across scene loads, so that one root serves the roles of
// successive scenes.
engine::Node* RoleManager::RoleRoot() {
    if (!_roleRoot) {
        _roleRoot = engine::Node::Create("Role");
        _roleRoot->KeepAcrossSceneLoads();
    }
    return _roleRoot.Get();
}

void RoleManager::SetGoRoot(Role& re) {
    base::Guard("placing a role", [&] {
        RoleBody& body = re.Body();
        const int layer = static_cast<int>(LayerOf(re.Type()));
        body.SetOrignParent(RoleRoot());
        body.SetLayer(layer);
        // The tag is the name of the role's type in RoleType, and only the main player gets one
        // here.
        if (re.IsMainPlayer()) body.SetTag(std::string(base::EnumOf<RoleType>().NameOf(static_cast<int>(re.Type()))));
        body.SetRenderLayer(layer);
    });
}

Monster* RoleManager::CreatMonster(ClientLogic::ClientMonster& monsterInfo) {
    if (!monsterInfo.GetConfig()) {
        Debug::LogWarning("monster creat fail,monster config is empty,monster name is:", monsterInfo.GetName());
        return nullptr;
    }
    // Without a ModelID the lookup goes on with 0, and MonsterRow reports it if there is no such
    // row.
    const base::Shared<RoleLocalData> row = MonsterRow(monsterInfo.GetConfig()->GetInt("ModelID", 0));
    if (!row) return nullptr;
    const Ref<Monster> monster = &CreatRole<Monster>();
    monster->SetTable(row);
    monster->SetClientMonsterInfo(monsterInfo);
    monster->SetRoleAIRule(0);
    PlaceAsMirrored(*monster, monsterInfo);
    monster->Awake();
    // The Ref is tested again, since the monster may have been released while it woke. The switch
    // comes after Awake, so that waking can't turn the update on again.
    if (monster) monster->Ele<MonsterChuJue>()->SetUpdate(false);
    return monster.Get();
}

void RoleManager::CreateMonster(ClientLogic::ClientMonster& mon) {
    Monster* monster = CreatMonster(mon);
    if (!monster) return;
    monster->Motion().SetEnableAvoid(false);
    // A monster whose action has timed out skips the birth and simply stands where the record has
    // it.
    if (!mon.GetModelInfo().ActionInfo.IsTimeout())
        monster->Behavior().Start<Born>(Born::CreatParam(monster->BornRule()));
}

// The main player.

MainPlayer& RoleManager::CreatMainPlayerRole() {
    // Not from the pool, which is why Destroy has a separate way for the main player.
    auto made = std::make_unique<MainPlayer>();
    MainPlayer& player = *made;
    OnHandleCreatRole(std::move(made));
    // This places the player as well, before it has a table or a record; CreatMainPlayer places it
    // again once the record is set.
    SetCurrentPlayer(&player);
    return player;
}

void RoleManager::CreatMainPlayer(ClientMainPlayer& playerInfo) {
    // All checks come before the player is made, so a failure leaves no half-built player behind.
    // A missing cache manager doesn't stop the creation; one that lacks tables does.
    if (const ResCacheManager* tables = AppFacade::Instance().CacheMgr(); tables && !tables->HasAll()) return;
    const int job = playerInfo.GetRole();
    // INVALID_ID stands for no branch and is looked up as branch 0.
    const int branch = playerInfo.GetBranch() == ClientLogic::INVALID_ID ? 0 : playerInfo.GetBranch();
    const ClientLogic::RowPtr ofJob = ClientLogic::Config().GetPlayerConfig(job, branch);
    if (!ofJob) return Debug::LogWarning("player jop config is empty,cant creat player:", job, "branchType", branch);
    const int model = ofJob->GetInt("Model", 0);
    if (model == 0)
        return Debug::LogWarning("player local render info is empty,cant creat player:", job, "branchType", branch);
    const base::Shared<RoleLocalData> row = RoleBaseConfig::Instance().GetData(model);
    if (!row) return Debug::LogWarning("player creat fail,because local config is null,ID:", model);

    MainPlayer& player = CreatMainPlayerRole();
    player.SetJopType(playerInfo.GetRole());
    player.SetPlayerLocalConfig(ofJob);
    player.SetTable(row);
    player.SetClientMainPlayerInfo(playerInfo);
    PlaceAsMirrored(player, playerInfo);
    player.Body().AlwaysRender(true);
    AddRole(player);
    player.Awake();
    player.Motion().SetEnableAvoid(false);
    // A player whose record isn't valid stands in the world but goes no further: camera and input
    // aren't tied to it, PlayerCreated isn't announced, and DestroyOnLoad stays true, so that
    // ClearRole takes it.
    if (!playerInfo.IsValid()) return;
    SetCurrentPlayerEx();
    TriggerManager::Instance().DoMapLoaded();
    // From here on ClearRole spares the player, and ClearAll has to end it by name.
    player.DestroyOnLoad = false;
    player.Announce(GlobleMSGType::PlayerCreated);
}

// Keeps the player's object if GUID and job are both unchanged, and otherwise builds a new one
// that takes over place, angles and auto mode.
void RoleManager::UpdateMainPlayer(ClientMainPlayer& mainPlayer) {
    MainPlayer* player = Current();
    if (player && player->GUID() == mainPlayer.GetCharGUID() && player->JopType() == mainPlayer.GetRole()) {
        // Off the list while the record is exchanged; AddRole below then tests the id that the
        // player has afterwards.
        RemoveRole(*player);
        player->UpdatePlayerRender(mainPlayer); // as long as it knows what it has worn
        player->SetClientMainPlayerInfo(mainPlayer);
        if (Battle::IsPVPBattle()) PlaceAsMirrored(*player, mainPlayer);
        AddRole(*player);
        player->UpdateAtt();
        return player->Announce(GlobleMSGType::PlayerCreated);
    }
    // Read before the old player is destroyed; without one, the defaults are false and zero.
    const bool wasAuto = player && player->IsAutoGaming();
    const Vec3 position = player ? player->Position() : Vec3(), angles = player ? player->RotationEuler() : Vec3();
    DestroyCurrentyMainPlayer();
    CreatMainPlayer(mainPlayer);
    // CreatMainPlayer can give up without a player, for instance when the job has no model.
    if (!mCurrentPlayer) return;
    // With no earlier player the position is zero, and the new one stays where its creation has
    // put it.
    if (position.x != 0 && position.z != 0) {
        mCurrentPlayer->SetPosition(position);
        mCurrentPlayer->SetRotationEuler(angles);
    }
    mCurrentPlayer->SetAutoGame(wasAuto);
}

void RoleManager::CreatDefaultMainPlayer() {
    // The shared record is wiped first, so that nothing of an earlier use gets into the default
    // player.
    m_TempClientMainPlayer.CleanUp();
    UpdateMainPlayer(m_TempClientMainPlayer);
}

void RoleManager::SetCurrentPlayer(MainPlayer* player) {
    // Null is allowed and merely clears the current player, with nothing to place.
    mCurrentPlayer = player;
    if (player) SetRolePosition(*player);
}

void RoleManager::SetCurrentPlayerEx() {
    // In PVP the camera isn't given the player as its target, but the input is tied to it in
    // either case.
    if (auto* camera = CamerasManager::Current(); camera && !Battle::IsPVPBattle()) camera->SetTarget(Current());
    Man::Input()->SetControlObject(base::ObjectRef(Current()));
}

void RoleManager::SetRolePosition(MainPlayer& player) {
    if (!Battle::IsPVPBattle()) return void(Man::Scene()->SetCurrentRoleToMapPosition(&player));
    // Far below the map, and there it stays if it has no record. With one, PlaceAsMirrored
    // supplies X and Z and begins its ground check at this height.
    player.SetPosition({0, -1000, 0});
    if (const auto* mirrored = player.ClientLogicData()) PlaceAsMirrored(player, *mirrored);
}

int RoleManager::GetPlayerControlerID(std::uint8_t jopType, int mapID) {
    // Two steps: the map gives its ControllerId, and that together with the job gives the row. If
    // either is missing, the result is 0.
    const auto map = ScenesManager::GetMapInfo(mapID);
    const auto row = map ? PlayerMapConfig::Instance().GetData(map->ControllerId, jopType) : nullptr;
    return row ? row->controllerID : 0;
}

// The list.

void RoleManager::AddRole(Role& r) {
    // A second role with the same id isn't listed, so FindRole stays unambiguous.
    if (!FindRole(r.ID())) mRoles.emplace_back(&r);
}

void RoleManager::RemoveRole(Role& role) {
    // Refs that have become null are swept out along with the role.
    std::erase_if(mRoles, [&](const Ref<Role>& listed) { return !listed || listed == &role; });
}

template<class Fits>
RoleManager::RoleList RoleManager::Select(Fits fits) const {
    // The result is a list of its own, so callers may end roles while they walk it. The entries of
    // mRoles are dereferenced untested, which relies on Destroy unlisting a role before its object
    // goes.
    RoleList found;
    for (const Ref<Role>& role : mRoles)
        if (fits(*role)) found.push_back(role);
    return found;
}

Role* RoleManager::FindRole(std::uint32_t id) const {
    const auto found = std::ranges::find(mRoles, id, &Role::ID);
    return found == mRoles.end() ? nullptr : found->Get();
}

Role* RoleManager::FindRoleByStaticID(int roleStaticID) const {
    // The first corpse is kept as a fallback: with a corpse listed before a living role of the
    // same id, the living one is returned.
    Role* corpse = nullptr;
    for (const Ref<Role>& role : mRoles) {
        if (role->StaticID() != roleStaticID) continue;
        if (!role->IsDead()) return role.Get();
        if (!corpse) corpse = role.Get();
    }
    return corpse;
}

Role* RoleManager::FindAlive(int roleStaticID) const {
    // One test is enough, since a corpse comes back only if no living role has this id.
    Role* role = FindRoleByStaticID(roleStaticID);
    return role && !role->IsDead() ? role : nullptr;
}

RoleManager::RoleList RoleManager::FindRolesByStaticID(int roleStaticID) const {
    return Select([=](const Role& role) { return role.StaticID() == roleStaticID; });
}

RoleManager::RoleList RoleManager::GetCluster(int clusterID) const {
    // ClusterID is 0 until somebody sets it, so asking for 0 yields the roles that belong to no
    // group.
    return Select([=](const Role& role) { return role.Data().ClusterID == clusterID; });
}

// Turns a name into the number that GetCluster and DeleteRoleByHashID compare, so both sides have
// to go through this hash.
int RoleManager::StringToClusterID(std::string_view name) { return base::StringHash(name); }

Role* RoleManager::GetRoleByGameObject(const engine::Node* go) {
    // Looks for the mark on the given node; a null node or one without a mark gives null.
    const auto* mark = go ? go->Get<Common::MarkObject>() : nullptr;
    return mark ? mark->owner.As<Role>() : nullptr;
}

// Beats.

bool RoleManager::IsUpdateClient(const Role* cur_role) const {
    // On a server map the client holds back, except during a story or while the role takes part in
    // a QTE, on either side. A null role stands for the current player.
    if (!Client::StageManager::Instance().IsServerMap() || StoryManager::IsTelling()) return true;
    const Role* role = cur_role ? cur_role : Current();
    const RoleQTE* qte = role ? role->QTE() : nullptr;
    return qte && qte->IsQtingOrBeqting();
}

int RoleManager::OnUpdate() {
    // Walked by index with the size read anew, because an update may list or unlist roles, and
    // iterators wouldn't survive that.
    for (std::size_t i = 0; i < mRoles.size(); ++i) {
        Role& role = *mRoles[i];
        if (IsBeaten(role)) base::Guard("role", [&] { role.OnUpdate(); });
    }
    return 1;
}

void RoleManager::OnLateUpdate() {
    // Asked once for the whole list with the current player in mind, so late updates run for all
    // listed roles or for none.
    if (!IsUpdateClient(nullptr)) return;
    for (std::size_t i = 0; i < mRoles.size(); ++i) base::Guard("role", [&] { mRoles[i]->OnLateUpdate(); });
}

// Ending roles.

void RoleManager::Destroy(Role& r) {
    RemoveRole(r);
    const auto owned = std::ranges::find(living_, &r, &std::unique_ptr<Role>::get);
    if (owned == living_.end()) return; // it is on its way already
    // Taken out of living_ before the release, so that a nested Destroy of the same role finds no
    // owner and returns above.
    std::unique_ptr<Role> role = std::move(*owned);
    living_.erase(owned);
    if (!r.IsMainPlayer()) return pool.ReleaseT(std::move(role));
    // The main player is released by hand and then passed to base::Retire, which receives the bare
    // pointer and with it the ownership.
    r.Release();
    base::Retire(role.release());
}

void RoleManager::ClearRole() {
    // Those that aren't listed have lost their bodies with the scene, too.
    RoleList doomed;
    // Gathered as Refs first, since Destroy erases from living_. A role that has gone with an
    // earlier one is null by its turn and is passed over.
    for (const auto& role : living_)
        if (role->DestroyOnLoad) doomed.emplace_back(role.get());
    // Whoever was created by another one goes before it, or would die with it, and its wave would tell of that.
    for (const Ref<Role>& role : doomed | std::views::reverse)
        if (role) Destroy(*role);
}

void RoleManager::ClearAll() {
    ClearRole();
    // ClearRole leaves a player whose DestroyOnLoad is false, so it is ended separately.
    DestroyCurrentyMainPlayer();
}

void RoleManager::DestroyCurrentyMainPlayer() {
    if (mCurrentPlayer) Destroy(*mCurrentPlayer);
    mCurrentPlayer = nullptr;
}

void RoleManager::DeleteRoleByHashID(int hashid, DeleteClusterType deleteType) {
    // Both accepted types have the same effect: the roles die rather than being destroyed on the
    // spot. Other values do nothing.
    if (deleteType != DeleteClusterType::DeleteDirect && deleteType != DeleteClusterType::DeleteRule) return;
    const RoleList cluster = GetCluster(hashid);
    // The cluster is a copy, and its Refs are tested because one death may release another role.
    // The last listed go first.
    for (auto role = cluster.rbegin(); role != cluster.rend(); ++role)
        if (*role) (*role)->Die();
}

// Scenes and stories.

void RoleManager::OnMessageSceneLoad(const base::ObjectRef&, MSGArgs& args) {
    // The cast is to a reference, so arguments of another type throw instead of being ignored.
    if (dynamic_cast<ArgsSceneLoad&>(args).State() == SCENE_LOAD_STATE::ENTER) {
        // A scene that is entered without a player gets the default one, before the steps below
        // that need it.
        if (!mCurrentPlayer) CreatDefaultMainPlayer();
        AdjustRoleYPos();
        if (Battle::IsPVPBattle()) {
            // Roles that woke before the battle counted as PVP have missed LeaveToServer in
            // OnHandleRoleAwake, so it is applied to the listed ones here.
            for (const Ref<Role>& role : mRoles)
                if (!role->IsMainPlayer()) LeaveToServer(*role);
            if (mCurrentPlayer) mCurrentPlayer->UpdateController();
        } else if (mCurrentPlayer) {
            mCurrentPlayer->OnScene(Man::Scene()->mapInfo, RoleElement::SceneEntered);
        }
    }
    // Runs for each state of the load, not just for ENTER, and places the player anew each time.
    if (mCurrentPlayer) SetRolePosition(*mCurrentPlayer);
}

void RoleManager::AdjustRoleYPos() {
    if (!Battle::IsPVPBattle()) return;
    for (const Ref<Role>& role : mRoles) role->SetPosition(role->Position());
}

void RoleManager::ReSetPlayer(bool reSet) {
    // The sense is reversed: true takes the player out of story mode, and false puts him into it.
    if (mCurrentPlayer) mCurrentPlayer->SetStoryMod(!reSet);
}

void RoleManager::ShowOtherPlayer(bool show) {
    // Players are told apart by GUID; without a current player all of them are switched. Since
    // ActiveRender counts, a call with false has to be matched by one with true.
    for (const Ref<Role>& role : mRoles)
        if (role->IsRoleType(RoleType::PLAYER) && (!mCurrentPlayer || role->GUID() != mCurrentPlayer->GUID()))
            role->ActiveRender(show);
}

void RoleManager::SetMonsterAction(bool active) {
    // Others have entered it if they woke in a story, and some of those that were alive then are dead.
    const RoleList chosen = Select([=](const Role& role) {
        return active ? !role.IsMainPlayer() : role.IsRoleType(RoleType::MONSTER) && !role.IsDead();
    });
    // Walked from the back over a copy, with each Ref tested, in case a change of mode releases a
    // role.
    for (auto role = chosen.rbegin(); role != chosen.rend(); ++role)
        if (*role) (*role)->SetStoryMod(!active);
}

void RoleManager::ActiveRoleUIRender(bool active) {
    for (const Ref<Role>& role : mRoles) role->UI().ActiveRender(active);
}

bool RoleManager::IsHiddenInStories(const Role& role) {
    // The row is dereferenced untested, so the role needs its table by now and mustn't have been
    // released.
    return (role.IsRoleType(RoleType::MONSTER) || role.IsRoleType(RoleType::PLAYER)) &&
           !role.Data().LocalDatas()->showStory;
}

void RoleManager::ActiveMonsterRender(bool active) {
    // Counts the hides that are open, for roles that wake later. Two calls with false give 2, one
    // with true brings it to 1, and a call with true at 0 stays at 0.
    monsterHides_ = std::max(0, monsterHides_ + (active ? -1 : 1));
    for (const Ref<Role>& role : mRoles)
        if (IsHiddenInStories(*role)) role->ActiveRender(active);
}

// Turns the first NPC of this template that has a listed role towards the player, and returns a
// callback that turns it back. Outside PVP, without a player or without such an NPC, the callback
// is empty.
CallBack RoleManager::AdjustRoleAngle(int templateid) {
    if (!Battle::IsPVPBattle() || !mCurrentPlayer) return {};
    for (const auto& known : ClientLogic::LogicModule<ClientLogic::NPCLogic>().GetNPC(templateid)) {
        Role* npc = FindRole(known.ObjID);
        if (!npc) continue;
        // Read before LookAt changes it. The callback restores just this yaw and sets the other
        // two angles to 0.
        const float yaw = npc->RotationEuler().y;
        npc->LookAt(mCurrentPlayer->Position());
        return CallBack::Guarded(npc, [npc, yaw] { npc->SetRotationEuler({0, yaw, 0}); });
    }
    return {};
}
