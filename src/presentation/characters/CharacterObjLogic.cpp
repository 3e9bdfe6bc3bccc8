/*
 * Ties the quest mark on an NPC's head panel to the owner's enter and leave events: entering shows
 * the mark only if the quest logic accepts the NPC, leaving hides it without asking, and a missing
 * panel is skipped.
 */
#include "presentation/characters/CharacterObjLogic.h"

#include "logic/modules/quests/QuestLogic.h"
#include "presentation/stages/WorldAccess.h"
#include "ui/hud/RoleHeadPanel.h"

namespace Client {

CharacterBaseLogic::CharacterBaseLogic(Character& owner) : CharacterObjLogic(owner) {
    Subscribe(CHARACTGER_EVENT::UI_EVENT_NPC_ENTER, &CharacterBaseLogic::OnNpcEnter);
    Subscribe(CHARACTGER_EVENT::UI_EVENT_NPC_LEAVE, &CharacterBaseLogic::OnNpcLeave);
}

void CharacterBaseLogic::OnNpcEnter() {
    RoleHeadPanel* plate = m_Owner.HeadPanel();
    const auto npc = m_Owner.GetClientMonster();
    if (plate && npc && LogicModule<ClientLogic::QuestLogic>().IsTalkConditionQuest(npc.Get())) plate->ShowQuest(true);
}

void CharacterBaseLogic::OnNpcLeave() {
    if (RoleHeadPanel* plate = m_Owner.HeadPanel()) plate->ShowQuest(false);
}

} // namespace Client
