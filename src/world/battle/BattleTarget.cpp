/*
 * Enters the target in the shared TargetCollector and takes it out again.
 */
#include "world/battle/BattleTarget.h"

#include "world/targeting/TargetCollector.h"

void BattleTarget::Regist() { TargetCollector::Instance().Add(*this); }
void BattleTarget::RemoveRegist() { TargetCollector::Instance().Remove(*this); }
