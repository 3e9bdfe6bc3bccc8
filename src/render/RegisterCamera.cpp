/*
 * Enters the classes of camera shakes, configured paths and render effects in the class registry,
 * each under a text name and, where it has one, with its base class. The engine's own classes and
 * the world tables are registered first.
 */
#include "engine/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "render/Register.h"
#include "render/camera/ShakeConfig.h"
#include "render/effects/BlockComponent.h"
#include "render/effects/ScreenEffects.h"
#include "render/effects/ShadowManager.h"
#include "render/effects/WaterRefraction.h"
#include "render/paths/GoDummyPath.h"
#include "resources/tables/Register.h"

void RegisterCamera() {
    using Classes = base::ClassRegistry;
    using engine::Component;
    engine::RegisterEngine();
    RegisterWorldConfig();

    Classes::Register<ShakeConfig>("ShakeConfig").Base<ILocalConfig>();
    Classes::Register<ShakeData>("ShakeData");
    Classes::Register<ShakePlayConfig>("ShakePlayConfig").Base<ILocalConfig>();
    Classes::Register<ShakePlayData>("ShakePlayData");

    // Within this group each base comes before the classes that name it: GoATweenConfigItem before
    // the delay and tween items, GoDummyPath before GoCameraPath. Keep that order when adding a
    // class.
    Classes::Register<GoPathConfig>("GoPathConfig").Base<ILocalConfig>();
    Classes::Register<GoPathConfigItem>("GoPathConfigItem");
    Classes::Register<GoATweenConfigItem>("GoATweenConfigItem");
    Classes::Register<GoDelayConfigItem>("GoDelayConfigItem").Base<GoATweenConfigItem>();
    Classes::Register<GoTweenConfigItem>("GoTweenConfigItem").Base<GoATweenConfigItem>();
    Classes::Register<GoDummyPath>("GoDummyPath").Base<Component>();
    Classes::Register<GoCameraPath>("GoCameraPath").Base<GoDummyPath>();

    // The registered name is a text of its own and carries the namespace with dots, unlike the
    // plain names around it.
    Classes::Register<Engine::Render::ShadowObj>("Engine.Render.ShadowObj").Base<Component>();
    Classes::Register<ShadowCaster>("ShadowCaster").Base<Component>();
    Classes::Register<ScreenDarkBorder>("ScreenDarkBorder").Base<Component>();
    Classes::Register<ScreenDepth>("ScreenDepth").Base<Component>();
    Classes::Register<WaterRefraction>("WaterRefraction").Base<Component>();
    Classes::Register<BlockComponent>("BlockComponent").Base<Component>();
}
