/*
 * Enters two families of classes in the registry: plain records that describe parts of a prefab,
 * and components that sit on nodes. The records mostly go back to ComponentInfo, the components to
 * engine::Component. Each base is listed ahead of the classes that name it, an order to keep when
 * adding one.
 */
#include "base/ClassRegistry.h"
#include "common/Register.h"
#include "common/nodes/EngineParts.h"
#include "common/nodes/PrefabInfo.h"
#include "engine/Register.h"

void RegisterUtil() {
    using Classes = base::ClassRegistry;
    using namespace KemoComponents;
    engine::RegisterEngine();
    Classes::Register<DetectCol>("DetectCol").Base<engine::Component>();

    Classes::Register<ComponentInfo>("KemoComponents.ComponentInfo");
    Classes::Register<AnimationInfo>("KemoComponents.AnimationInfo").Base<ComponentInfo>();
    // Has no base, like MaterialInfo below: neither is registered as a ComponentInfo.
    Classes::Register<AnimatorStateInfo>("KemoComponents.AnimatorStateInfo");
    Classes::Register<AnimatorInfo>("KemoComponents.AnimatorInfo").Base<ComponentInfo>();
    Classes::Register<ParticleInfo>("KemoComponents.ParticleInfo").Base<ComponentInfo>();
    Classes::Register<TransformInfo>("KemoComponents.TransformInfo").Base<ComponentInfo>();
    Classes::Register<MaterialInfo>("KemoComponents.MaterialInfo");
    Classes::Register<RenderInfo>("KemoComponents.RenderInfo").Base<ComponentInfo>();
    // Reaches ComponentInfo in two steps, through RenderInfo, as the two after it do.
    Classes::Register<MeshRenderInfo>("KemoComponents.MeshRenderInfo").Base<RenderInfo>();
    Classes::Register<SkinnedMeshRenderInfo>("KemoComponents.SkinnedMeshRenderInfo").Base<RenderInfo>();
    Classes::Register<TrailRenderInfo>("KemoComponents.TrailRenderInfo").Base<RenderInfo>();

    Classes::Register<PrefabGOInfo>("KemoComponents.PrefabGOInfo").Base<engine::Component>();
    // A component by way of PrefabGOInfo, so engine::Component isn't named again.
    Classes::Register<PrefabCharactorInfo>("KemoComponents.PrefabCharactorInfo").Base<PrefabGOInfo>();
    Classes::Register<GODestroy>("KemoComponents.GODestroy").Base<engine::Component>();
    Classes::Register<AnimatorIK>("KemoComponents.AnimatorIK").Base<engine::Component>();
}
