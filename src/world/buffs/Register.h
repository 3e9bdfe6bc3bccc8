/*
 * Registers buff classes by name as kinds of BuffBase, through one function per group.
 */
#pragma once

#include "world/buffs/BuffBase.h"

template<class Kind>
void RegisterBuff(const char* name) {
    base::ClassRegistry::Register<Kind>(name).template Base<BuffBase>();
}

void RegisterControlBuffs();
void RegisterHarmModifierBuffs();
void RegisterShieldBuffs();
void RegisterHealthBuffs();
