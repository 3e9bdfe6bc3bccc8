#pragma once

/// Names the managers and records of the local world's framework to the class registry. Safe to repeat.
void RegisterWorldFramework();

// Its parts.
void RegisterRoles();
void RegisterInputSchemes();
void RegisterRoleTables();
void RegisterBehaviour();
