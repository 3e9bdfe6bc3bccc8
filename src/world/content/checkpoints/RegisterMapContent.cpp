/*
 * Gathers the content of particular maps behind one call: each family registers through a function
 * of its own, while the three stage classes included here register through their static
 * RegisterClass.
 */
#include "world/content/checkpoints/Register.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi1.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi2.h"
#include "world/content/dungeons/CheckpointXiagulieche_paotai.h"

void RegisterMapContent() {
    RegisterHarmfulMechanisms();
    RegisterMovingMechanisms();
    RegisterBossFights();
    RegisterLavaCrossing();

    CheckpointLonghaihuangdi1::RegisterClass();
    CheckpointLonghaihuangdi2::RegisterClass();
    CheckpointXiagulieche_paotai::RegisterClass();
    RegisterSkyFlight();
    RegisterVehicleSkills();
    RegisterBeamSkills();
}
