#pragma once

/// The scripts that tables choose by name. After their bases.
void RegisterContent();

// One for each family, in the file of its name.
void RegisterOnceAttackSkills();
void RegisterMultipleAttackSkills();
void RegisterRushSkills();
