#pragma once

/// The scripts that step their casts themselves, one file for each family.
namespace paced {

void RegisterSkills();

void RegisterKingSkills();
void RegisterChannelledSkills();
void RegisterAreaBuffSkills();
void RegisterSpitSkills();
void RegisterRushAndShotSkills();
void RegisterGhostDashSkills();
void RegisterBulletRainSkills();
void RegisterDragonAndGiantSkills();
void RegisterLaneSkills();
void RegisterMonsterFlightSkills();
void RegisterBreathSkills();
void RegisterPullAndMudSkills();
void RegisterReaperSkills();
void RegisterSkyAndSplitSkills();

} // namespace paced
