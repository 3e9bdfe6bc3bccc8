#pragma once

/// Names the kinds of checkpoints, with their rows and the operations that level scripts call, to the class registry.
/// Safe to repeat.
void RegisterCheckpoints();

/// The checkpoints of particular maps, the special stages, and the skills of their vehicles.
void RegisterMapContent();

// One for each family, in the file of its name.
void RegisterHarmfulMechanisms();
void RegisterMovingMechanisms();
void RegisterBossFights();
void RegisterLavaCrossing();
void RegisterSkyFlight();
void RegisterVehicleSkills();
void RegisterBeamSkills();
