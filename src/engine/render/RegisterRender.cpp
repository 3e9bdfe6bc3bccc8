/*
 * Registers the assets and components of rendering under their "engine." names, each with its
 * direct base. Renderer comes before the classes that name it as their base.
 */
#include "base/ClassRegistry.h"
#include "engine/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Lighting.h"
#include "engine/render/Particles.h"
#include "engine/render/Terrain.h"

namespace engine {

void RegisterRender() {
    using Classes = base::ClassRegistry;
    Classes::Register<Shader>("engine.Shader").Base<Asset>();
    // Material also inherits ShaderValues, but only Asset is named as its base. The values still
    // reach a visitor, because Material's own Fields passes it on to them.
    Classes::Register<Material>("engine.Material").Base<Asset>();
    Classes::Register<RenderTexture>("engine.RenderTexture").Base<Texture>();
    Classes::Register<TerrainData>("engine.TerrainData").Base<Asset>();

    Classes::Register<Terrain>("engine.Terrain").Base<Component>();
    Classes::Register<Camera>("engine.Camera").Base<Component>();
    Classes::Register<Light>("engine.Light").Base<Component>();
    Classes::Register<Projector>("engine.Projector").Base<Component>();

    // Its constructor is protected, so only the kinds of renderer below can be made as objects.
    Classes::Register<Renderer>("engine.Renderer").Base<Component>();
    Classes::Register<MeshRenderer>("engine.MeshRenderer").Base<Renderer>();
    Classes::Register<SkinnedMeshRenderer>("engine.SkinnedMeshRenderer").Base<Renderer>();
    Classes::Register<SpriteRenderer>("engine.SpriteRenderer").Base<Renderer>();
    Classes::Register<LineRenderer>("engine.LineRenderer").Base<Renderer>();
    Classes::Register<TrailRenderer>("engine.TrailRenderer").Base<Renderer>();
    Classes::Register<ParticleRenderer>("engine.ParticleRenderer").Base<Renderer>();
    Classes::Register<MeshFilter>("engine.MeshFilter").Base<Component>();
    // Despite its name this is a plain component, without the materials and sorting order of a
    // renderer, unlike TrailRenderer.
    Classes::Register<SmoothTrail>("engine.SmoothTrail").Base<Component>();
    Classes::Register<ParticleSystem>("engine.ParticleSystem").Base<Component>();
}

} // namespace engine
