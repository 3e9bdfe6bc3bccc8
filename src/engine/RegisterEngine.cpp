/*
 * Fills the class registry group by group, the core first, because later groups such as rendering
 * name Asset, Component and Texture as bases. The bundle code runs this before it opens an
 * archive, since it finds the types of entries in the registry.
 */
#include "base/ClassRegistry.h"
#include "engine/Register.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundle.h"
#include "engine/core/Node.h"

namespace engine {

void RegisterEngine() {
    RegisterCore();
    RegisterPhysics();
    RegisterNavigation();
    RegisterAnimation();
    RegisterAudio();
    RegisterRender();
    RegisterCanvas();
}

void RegisterCore() {
    using Classes = base::ClassRegistry;
    // Object comes first, as the root that the next three name as their base.
    Classes::Register<Object>("engine.Object");
    Classes::Register<Asset>("engine.Asset").Base<Object>();
    Classes::Register<Node>("engine.Node").Base<Object>();
    Classes::Register<Component>("engine.Component").Base<Object>();

    Classes::Register<BundleManifest>("engine.BundleManifest").Base<Asset>();
    Classes::Register<TextAsset>("engine.TextAsset").Base<Asset>();
    Classes::Register<Texture>("engine.Texture").Base<Asset>();
    Classes::Register<Sprite>("engine.Sprite").Base<Asset>();
    Classes::Register<SpriteAtlas>("engine.SpriteAtlas").Base<Asset>();
    Classes::Register<Mesh>("engine.Mesh").Base<Asset>();
    Classes::Register<AudioClip>("engine.AudioClip").Base<Asset>();
}

} // namespace engine
