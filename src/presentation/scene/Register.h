#pragma once

/// The components that maps and templates carry for the scene, and the objects that colliders lead to.
void RegisterScene();
