/*
 * Enters the input classes in the class registry under InputState and gives the operations of the
 * fight input their names; callers find them by these texts, so a method can be renamed freely but
 * its text has to stay.
 */
#include "world/Register.h"
#include "world/input/PlayerFightInput.h"

void RegisterInputSchemes() {
    using Classes = base::ClassRegistry;
    using Fight = PlayerFightInput;
    Classes::Register<PlayerTownInput>("PlayerTownInput").Base<InputState>();
    Classes::Register<PlayerSkyRiderInput>("PlayerSkyRiderInput").Base<InputState>();
    Classes::Register<Fight>("PlayerFightInput")
        .Base<InputState>()
        .Operation("StartAttack", &Fight::StartAttack)
        .Operation("EndAttack", &Fight::EndAttack)
        .Operation("StartSkill", &Fight::StartSkill)
        .Operation("EndSkill", &Fight::EndSkill)
        .Operation("SwitchWeapon", &Fight::SwitchWeapon)
        .Operation("OnClickSelectFuWen", &Fight::OnClickSelectFuWen)
        .Operation("ResetRoleSkill", &Fight::ResetRoleSkill)
        .Operation("StartRoll", &Fight::StartRoll);
}
