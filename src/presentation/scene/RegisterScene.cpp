/*
 * Enters the scene's logic objects and components in the class registry under text names, each
 * with its direct base except the root CsObj.
 */
#include "base/ClassRegistry.h"
#include "engine/render/Particles.h"
#include "engine/render/Terrain.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/scene/CsMagic.h"
#include "presentation/scene/KemoObj.h"
#include "presentation/scene/Register.h"
#include "presentation/scene/SceneCuller.h"
#include "render/materials/SurfaceEffects.h"

void RegisterScene() {
    using namespace Engine;
    using namespace Engine::Scene::CsObject;
    using Classes = base::ClassRegistry;

    Classes::Register<CsObj>("Engine.Scene.CsObject.CsObj");
    Classes::Register<CsLogicObj>("Engine.Scene.CsObject.CsLogicObj").Base<CsObj>();
    Classes::Register<CsAvatar>("Engine.Scene.CsObject.CsAvatar").Base<CsLogicObj>();
    // The text is independent of the C++ scope: this class is registered without the
    // "Scene.CsObject" part that its neighbours have. Renaming a class therefore must not change
    // its text by accident.
    Classes::Register<CsLocalAvatar>("Engine.CsLocalAvatar").Base<CsAvatar>();
    Classes::Register<CsMagic>("Engine.Scene.CsObject.CsMagic").Base<CsLogicObj>();

    Classes::Register<Scene::StaticObj>("StaticObj").Base<engine::Component>();
    Classes::Register<KemoObj>("KemoObj").Base<engine::Component>();
    Classes::Register<GrassObj>("GrassObj").Base<KemoObj>();
    Classes::Register<TerrainObj>("TerrainObj").Base<KemoObj>();
    Classes::Register<ParticleObj>("ParticleObj").Base<KemoObj>();
    // The base of these two is EffectComponent, not KemoObj, so they take no part in the render
    // quality registry.
    Classes::Register<SimpleUVAnimation>("SimpleUVAnimation").Base<EffectComponent>();
    Classes::Register<BloodPlane>("BloodPlane").Base<EffectComponent>();
}
