#pragma once

/// The scripts that tables choose by name. After their bases.
void RegisterContent();

// One for each family, in the file of its name.
void RegisterOnceAttackSkills();
void RegisterMultipleAttackSkills();
void RegisterRushSkills();

void RegisterPlainAttackSkills();
void RegisterMagicSkills();
void RegisterFlashAssaultSkills();
void RegisterChargeSkills();
void RegisterRoarSkills();
void RegisterBuffCastSkills();
void RegisterStrikeSkills();
void RegisterFireSkills();
void RegisterFlyingSkills();
void RegisterLastingSkills();
void RegisterBossSummonSkills();
void RegisterBossChargeSkills();
void RegisterBossAreaSkills();
void RegisterSkyMountSkills();
void RegisterVehicleGunSkills();
void RegisterLeapSkills();
void RegisterComboSkills();
void RegisterThrowSkills();
void RegisterFogSkills();
void RegisterGroundStrikeSkills();
void RegisterBurningSkills();
void RegisterSupportSkills();
void RegisterLinkSkills();
void RegisterSlamSkills();
void RegisterBlinkSkills();
void RegisterTeleportSkills();
void RegisterScorpionSkills();
void RegisterLaserSkills();
void RegisterMeleeAIs();
void RegisterRangedAIs();
void RegisterFlyingAIs();
void RegisterCompanionAIs();
void RegisterFinisherBossAIs();
void RegisterStagedBossAIs();
void RegisterDragonBossAI();
