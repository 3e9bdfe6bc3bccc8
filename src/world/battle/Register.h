#pragma once

/// Skills, battles, buffs, timelines, AI and quick-time events: their tables and bases. After the behaviour states.
void RegisterFighting();
