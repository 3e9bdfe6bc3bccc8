#include "presentation/characters/MainPlayerCommand.h"

#include "logic/config/ConfigTable.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "script/host/UIEventManager.h"

namespace Client {

namespace {
constexpr int NoAutoCombat = 6; // of the bits that describe an area
} // namespace

void MainPlayerCommand::ControlFadeIn() {
    m_ControlFadeIn = true;
    if (StageWorld* world = StageManager::Instance().GetStageWorld()) world->GetRouteManager().WorldRoute_CleanUp();
    if (const auto& player = CharacterManager::Instance().GetMainPlayer())
        player->DoEvent(CHARACTGER_EVENT::CHARACTER_CLEAR_RECORD_SKILL, base::ObjectRef(player));
}

void MainPlayerCommand::ControlFadeOut() {
    m_ControlFadeIn = false;
    const auto& player = CharacterManager::Instance().GetMainPlayer();
    if (player && IsOpenAutoCombat() && StageManager::Instance().IsServerMap())
        m_MainPlayerPosition = player->GetPosition(true);
}

void MainPlayerCommand::SetAutoCombat(AUTO_COMBAT_TYPE type) {
    const StageManager& stages = StageManager::Instance();
    if (!stages.GetStageWorld()) return;
    const auto& player = CharacterManager::Instance().GetMainPlayer();
    if (stages.IsServerMap()) {
        if (!player) return;
        if (player->ContainsAreaMask(NoAutoCombat)) type = AUTO_COMBAT_INVALID;
    }
    if (type == m_AutoCombatType) return;
    m_AutoCombatType = type;
    if (stages.IsServerMap())
        m_MainPlayerPosition = type == AUTO_COMBAT_LOCAL ? player->GetPosition(true) : base::Vec3();
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_AUTO_COMBAT_UPDATE,
                                        static_cast<int>(type));
}

void MainPlayerCommand::SetAutoCombatByArea(const ClientLogic::RowPtr& area_data) {
    const StageManager& stages = StageManager::Instance();
    if (!area_data || !stages.GetStageWorld() || !stages.GetScene()) return;
    const int type = area_data->GetSubDBC_Int("ClientExtendOption", "C_AUTO_COMBAT", -1);
    if (type >= AUTO_COMBAT_INVALID && type < AUTO_COMBAT_END) SetAutoCombat(static_cast<AUTO_COMBAT_TYPE>(type));
}

bool MainPlayerCommand::CanAutoCombatAction(int action_id) const {
    return action_id == ACA_LEAVE_SCENE && !IsOpenFollow();
}

} // namespace Client
