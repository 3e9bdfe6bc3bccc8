/*
 * Holds at most one active stage and swaps it either at once or at the start of the next beat. A
 * change closes and retires the old stage, clears the main player's commands, and then makes and
 * opens the new one, while the scene stays. Each beat carries out a waiting change first, then
 * runs the stage, the scene and the pool of render objects. The end of a session takes another
 * way: CleanUp drops the stage without OnClose and closes the scene but keeps the object, which
 * Init later replaces.
 */
#include "presentation/stages/StageManager.h"

#include "common/framework/Man.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageLogin.h"
#include "presentation/stages/StageWorld.h"
#include "render/materials/RenderObjectPool.h"
#include "world/scene/ScenesManager.h"

namespace Client {

namespace {

/// Null for the types that have no stage.
std::unique_ptr<StageBase> MakeStage(STAGE_DEFINE stage_type) {
    switch (stage_type) {
    case STAGE_LOGO:
        return std::make_unique<StageLogo>();
    case STAGE_LOGIN:
        return std::make_unique<StageLogin>();
    case STAGE_CHAR:
        return std::make_unique<StageChar>();
    case STAGE_WORLD:
        return std::make_unique<StageWorld>();
    default:
        return nullptr;
    }
}

template<class List>
bool IsPlace(const List& list, int index) {
    // The signed size keeps a negative index from turning into a huge unsigned one. With 12
    // places, 11 passes while 12 and -1 fail.
    return index >= 0 && index < std::ssize(list);
}

} // namespace

StageManager::StageManager()
    : m_PathFinder(std::make_unique<PathFinder>()), m_MainPlayerCmd(std::make_unique<MainPlayerCommand>()) {}
StageManager::~StageManager() = default;

void StageManager::Init() {
    m_PathFinder->Init();
    m_MainPlayerCmd = std::make_unique<MainPlayerCommand>();
    base::Retire(m_Scene.release());
    m_Scene = std::make_unique<Scene>();
}

void StageManager::EnterGame() { m_PathFinder->InitMapConnect(); }

void StageManager::HeartBeat(std::uint32_t tick) {
    if (m_NextStage != STAGE_NONE) {
        DoChangeStage(m_NextStage);
        m_NextStage = STAGE_NONE; // what the stages wished for meanwhile included
    }
    // Tested after the change, since a change to STAGE_NONE leaves no stage to beat.
    if (m_ActiveStage) m_ActiveStage->HeartBeat(tick);
    if (m_Scene && m_Scene->IsValid()) m_Scene->HeartBeat(tick);
    Engine::Render::RenderObjectPool::Instance().HeartBeat(tick);
}

void StageManager::CleanUp() {
    // The stage hears of no end. Its characters go all the same, also one who was on the way to another line.
    if (ScenesManager* scenes = Man::Scene()) scenes->IsEnterLineScene = false;
    CharacterManager::Instance().DestroyAllChars();
    m_PathFinder->Release();
    // A change still waiting would otherwise open a stage with the next beat, after the session
    // has ended.
    m_NextStage = STAGE_NONE;
    base::Retire(m_ActiveStage.release());
    m_MainPlayerCmd->CleanUp();
    if (!m_Scene) return;
    m_Scene->Close();
    m_Scene->CleanUp();
}

void StageManager::ChangeStage(STAGE_DEFINE stage_type, bool is_immediate) {
    if (is_immediate)
        DoChangeStage(stage_type);
    else
        m_NextStage = stage_type;
}

void StageManager::DoChangeStage(STAGE_DEFINE stage_type) {
    // STAGE_NONE is within the range: it closes the active stage and opens none, as MakeStage
    // returns null for it.
    if (stage_type < STAGE_NONE || stage_type >= STAGE_NUM) return;
    if (m_ActiveStage && m_ActiveStage->GetStageType() == stage_type) return;
    // Scripts that hear of the end may change the stage themselves: then the one that they opened ends, too. Stages
    // stay in memory until the end of the frame, as they may be at work right now.
    while (StageBase* closing = m_ActiveStage.get()) {
        closing->OnClose();
        // If OnClose has changed the stage itself, the old one is already retired and the pointer
        // holds its successor. With login closing and its scripts opening the character stage, the
        // loop runs again and closes that one, so the outer request wins.
        if (m_ActiveStage.get() == closing) base::Retire(m_ActiveStage.release());
    }
    m_MainPlayerCmd->CleanUp();
    m_ActiveStage = MakeStage(stage_type);
    if (m_ActiveStage) m_ActiveStage->OnOpen();
    m_LastStage = stage_type;
}

StageWorld* StageManager::GetStageWorld() const { return dynamic_cast<StageWorld*>(m_ActiveStage.get()); }
// Asks for both, because the scene object remains when no stage is active.
int StageManager::GetMapID() const { return m_ActiveStage && m_Scene ? m_Scene->GetMapID() : -1; }
bool StageManager::IsServerMap() const { return m_Scene && m_Scene->IsServerMap(); }
int StageManager::GetSceneType() const { return m_Scene ? m_Scene->GetSceneType() : 0; }

void StageManager::SetGuildPositionName(int idx, std::string name) {
    if (IsPlace(m_GuildPositionName, idx)) m_GuildPositionName[static_cast<std::size_t>(idx)] = std::move(name);
}
std::string StageManager::GetGuildPositionName(int idx) const {
    return IsPlace(m_GuildPositionName, idx) ? m_GuildPositionName[static_cast<std::size_t>(idx)] : std::string();
}
void StageManager::SetCampResID(int camp_id, int res_id) {
    if (IsPlace(m_CampResList, camp_id)) m_CampResList[static_cast<std::size_t>(camp_id)] = res_id;
}
// A camp from 0 to 2 that was never set reads as 0, the array's initial value; -1 is left for ids
// outside of it.
int StageManager::GetCampResID(int camp_id) const {
    return IsPlace(m_CampResList, camp_id) ? m_CampResList[static_cast<std::size_t>(camp_id)] : -1;
}

} // namespace Client
