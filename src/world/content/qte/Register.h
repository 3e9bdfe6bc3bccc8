#pragma once

/// Names the scripts of the quick-time events and their rows to the class registry. Safe to repeat.
void RegisterQTEScripts();

// Its parts.
void RegisterStrikeQTE();
void RegisterTwoSetUpQTE();
