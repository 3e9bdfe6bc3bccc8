#pragma once

/// Readies the program for its first scene: names all classes to the registry, gives the logic its view of the device,
/// and lets the engine start the client once a scene is there. Before anything else.
void RegisterClient();
