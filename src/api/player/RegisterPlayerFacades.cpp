/*
 * Publishes the player modules to a script state: the record types, then the character class, then
 * each Bind function in turn.
 */
#include "api/Register.h"
#include "api/logic/Records.h"
#include "api/player/PlayerFacades.h"
#include "logic/protocol/player/TunnelMessages.h"

using namespace LuaInterfaces::Facade;

void RegisterPlayerFacades(script::State& state) {
    Records(state).Add<PDWorldClientToClientSC, ClientSkillSlotList>();
    base::ClassRegistry::Register<Character>("Client.Character");
    // A Bind function newly declared in PlayerFacades.h must be added here too, or scripts will
    // not find its module.
    for (const auto bind :
         {BindPropertyInterface, BindBaseInterfaceWorld, BindBaseInterfaceControl, BindBaseInterfaceValues,
          BindStageInterface, BindReliveInterface, BindCharacterInterface, BindAchieveInterface, BindSkillInterface,
          BindRuneSlotInterface, BindWorldMapInterface, BindSceneInterface, BindQuestInterface, BindPVEInterface,
          BindPVPInterface, BindNpcInterface})
        bind(state);
}
