#pragma once

/// The scripts of skills.
void RegisterSkillScripts();

// One for each family, in the file of its name. On Skill itself:
void RegisterBlinkSkills();
void RegisterBurningSkills();
void RegisterFogSkills();
void RegisterGroundStrikeSkills();
void RegisterLaserSkills();
void RegisterLinkSkills();
void RegisterMultipleAttackSkills();
void RegisterOnceAttackSkills();
void RegisterRushSkills();
void RegisterScorpionSkills();
void RegisterSlamSkills();
void RegisterSupportSkills();
void RegisterTeleportSkills();

// On SkillLogicBasePro, as chains of actions:
void RegisterBossAreaSkills();
void RegisterBossChargeSkills();
void RegisterBossSummonSkills();
void RegisterBuffCastSkills();
void RegisterChargeSkills();
void RegisterComboSkills();
void RegisterFireSkills();
void RegisterFlashAssaultSkills();
void RegisterFlyingSkills();
void RegisterLastingSkills();
void RegisterLeapSkills();
void RegisterMagicSkills();
void RegisterPlainAttackSkills();
void RegisterRoarSkills();
void RegisterSkyMountSkills();
void RegisterStrikeSkills();
void RegisterThrowSkills();
void RegisterVehicleGunSkills();

// On SKillLogicBase; they step their casts themselves:
void RegisterAreaBuffSkills();
void RegisterBodyChangeSkills();
void RegisterBreathSkills();
void RegisterBulletRainSkills();
void RegisterChannelledSkills();
void RegisterDragonAndLightSkills();
void RegisterGhostDashSkills();
void RegisterKingSkills();
void RegisterLaneSkills();
void RegisterMonsterFlightSkills();
void RegisterPullAndMudSkills();
void RegisterReaperSkills();
void RegisterRushAndShotSkills();
void RegisterSkyAndSplitSkills();
void RegisterSpitSkills();
