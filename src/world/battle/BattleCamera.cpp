// Stand-in: the camera of fights.
#include "world/battle/Battle.h"

int Battle::StartShake(const Role*, float, base::Vec3, float, float, bool) { return 0; }
int Battle::StartShake(const Role*, int, base::Vec3) { return 0; }
void Battle::StopShake(const Role*, int, float) {}
void Battle::StartZoom(const Role*, float, float, engine::EaseType) {}
void Battle::StopZoom(const Role*) {}
void Battle::StartRadialBlur(const Role*, float, float) {}
void Battle::StopRadialBlur(const Role*, float) {}
void Battle::SetCameraFollow(Role*) {}
