#include "world/content/Register.h"
#include "world/content/qte/Register.h"
#include "world/content/checkpoints/Register.h"
#include "world/content/skills/staged/Register.h"

void RegisterContent() {
    RegisterQTEScripts();
    paced::RegisterSkills();

    RegisterOnceAttackSkills();
    RegisterMultipleAttackSkills();
    RegisterRushSkills();
    RegisterMapContent();

    RegisterPlainAttackSkills();
    RegisterMagicSkills();
    RegisterFlashAssaultSkills();
    RegisterChargeSkills();
    RegisterRoarSkills();
    RegisterBuffCastSkills();
    RegisterStrikeSkills();
    RegisterFireSkills();
    RegisterFlyingSkills();
    RegisterLastingSkills();
    RegisterBossSummonSkills();
    RegisterBossChargeSkills();
    RegisterBossAreaSkills();
    RegisterSkyMountSkills();
    RegisterVehicleGunSkills();
    RegisterLeapSkills();
    RegisterComboSkills();
    RegisterThrowSkills();
    RegisterFogSkills();
    RegisterGroundStrikeSkills();
    RegisterBurningSkills();
    RegisterSupportSkills();
    RegisterLinkSkills();
    RegisterSlamSkills();
    RegisterBlinkSkills();
    RegisterTeleportSkills();
    RegisterScorpionSkills();
    RegisterLaserSkills();
    RegisterMeleeAIs();
    RegisterRangedAIs();
    RegisterFlyingAIs();
    RegisterCompanionAIs();
    RegisterFinisherBossAIs();
    RegisterStagedBossAIs();
    RegisterDragonBossAI();
}
