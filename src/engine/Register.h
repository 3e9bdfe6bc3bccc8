#pragma once

namespace engine {

/// Names the classes of the engine to the class registry, for templates, scripts and calls by name. Safe to repeat.
void RegisterEngine();

// One for each group of classes; RegisterEngine calls them in order.
void RegisterCore();
void RegisterPhysics();
void RegisterNavigation();
void RegisterAnimation();
void RegisterAudio();
void RegisterRender();
void RegisterCanvas();

} // namespace engine
