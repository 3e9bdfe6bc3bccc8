#pragma once

/// The scripts that tables choose by name. After their bases.
void RegisterContent();

// One for each family, in the file of its name.
void RegisterMeleeAIs();
void RegisterRangedAIs();
void RegisterFlyingAIs();
void RegisterCompanionAIs();
void RegisterPlayerAIs();
void RegisterFinisherBossAIs();
void RegisterStagedBossAIs();
void RegisterDragonBossAI();
