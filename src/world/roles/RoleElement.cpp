/*
 * Leads an element of a role through its lives: Initialize ties it to the role, Spwan clears its
 * flags for a new life, and Release hides it and ends that life. The flags keep a second release
 * and a repeated render state from reaching the hooks.
 */
#include "world/roles/RoleElement.h"

void RoleElement::Initialize(Role& role) {
    flags = {.initialize = true};
    _Role = &role;
}

void RoleElement::Spwan() {
    flags = {};
    currentRenderLayer = 0;
    OnSpwan();
    renderSwitcher.ResetToDefault();
}

void RoleElement::Release() {
    if (flags.release) return;
    flags.update = false;
    // Hidden before OnRelease, so that the OnRender hook still finds what OnRelease drops.
    SetRender(false);
    OnRelease();
    flags.initialize = flags.create = flags.render = false;
    flags.release = true;
    renderSwitcher.ResetToDefault();
}

void RoleElement::SetRender(bool bIsRender) {
    if (bIsRender == flags.render) return;
    OnRender(bIsRender);
    flags.render = bIsRender;
}

void RoleElement::SetRenderLayer(int layer) {
    if (std::exchange(currentRenderLayer, layer) != layer) OnSetRenderLayer(layer);
}

void RoleElement::SetLODLevel(int lodLevel, int min, int max) {
    CurrentLOD = lodLevel;
    MinLOD = min;
    MaxLOD = max;
    OnLODChange(lodLevel, min, max);
}
