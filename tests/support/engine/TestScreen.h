#pragma once

#include "engine/device/Device.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

/// The screen for which the widgets of a test are laid out.
constexpr base::Vec2 UsualScreen{1280, 720};

/// Makes the screen as large as that, or as the environment says: SCREEN=2048x1536 plays a test on a tablet.
inline void UseTestScreen() {
    int width = static_cast<int>(UsualScreen.x), height = static_cast<int>(UsualScreen.y);
    if (const char* size = std::getenv("SCREEN")) std::sscanf(size, "%dx%d", &width, &height);
    engine::Screen::Get().SetResolution(width, height, true);
}

/// The pixel where a point of the usual screen lies now: a canvas that is laid out for that one keeps it in the middle,
/// as large as it can be seen whole.
inline base::Vec2 OnScreen(base::Vec2 point) {
    const base::Vec2 size{static_cast<float>(engine::Screen::Get().width),
                          static_cast<float>(engine::Screen::Get().height)};
    const float scale = std::min(size.x / UsualScreen.x, size.y / UsualScreen.y);
    return size / 2 + (point - UsualScreen / 2) * scale;
}
