/*
 * Calls the registering functions of quick-time events, skills and map content, then those of the
 * AI families; a new family needs its call here too.
 */
#include "world/content/Register.h"
#include "world/content/checkpoints/Register.h"
#include "world/content/qte/Register.h"
#include "world/content/skills/Register.h"

void RegisterContent() {
    RegisterQTEScripts();
    RegisterSkillScripts();
    RegisterMapContent();

    RegisterMeleeAIs();
    RegisterRangedAIs();
    RegisterFlyingAIs();
    RegisterCompanionAIs();
    RegisterPlayerAIs();
    RegisterFinisherBossAIs();
    RegisterStagedBossAIs();
    RegisterDragonBossAI();
}
