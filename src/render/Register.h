#pragma once

/// Names the components and tables of the camera, its paths and the render effects to the class registry. Safe to
/// repeat.
void RegisterCamera();
