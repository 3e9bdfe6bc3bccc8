#include "ui/Register.h"

void RegisterUICharacterScripts(script::State&) {} // Stand-in: waits for the characters
