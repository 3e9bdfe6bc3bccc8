/*
 * Registers the classes of rendering by name: assets with Asset as base, components with
 * Component, and RenderTexture under Texture, so that a search for a texture accepts one too.
 */
#include "base/ClassRegistry.h"
#include "engine/Camera.h"
#include "engine/Graphics.h"
#include "engine/Register.h"
#include "engine/Terrain.h"

namespace engine {

void RegisterRender() {
    using Classes = base::ClassRegistry;
    Classes::Register<Shader>("engine.Shader").Base<Asset>();
    Classes::Register<Material>("engine.Material").Base<Asset>();
    Classes::Register<RenderTexture>("engine.RenderTexture").Base<Texture>();
    Classes::Register<TerrainData>("engine.TerrainData").Base<Asset>();

    Classes::Register<Terrain>("engine.Terrain").Base<Component>();
    Classes::Register<Camera>("engine.Camera").Base<Component>();
}

} // namespace engine
