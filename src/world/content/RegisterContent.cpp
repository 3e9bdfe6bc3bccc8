#include "world/content/Register.h"

void RegisterContent() {
    RegisterOnceAttackSkills();
    RegisterMultipleAttackSkills();
    RegisterRushSkills();
}
