/*
 * Enters the scene, trigger, point and story classes into the class registry, each under a string
 * that spells its C++ name, along with a base where one is given and the operations that can be
 * called by name. One call makes all the entries, with RegisterCamera run before them and
 * RegisterLevel after them. Reaching a further class or operation by name through the registry
 * takes an entry of its own.
 */
#include "render/Register.h"
#include "world/level/CheckpointBase.h"
#include "world/level/LevelTriggers.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/level/Register.h"
#include "world/scene/PathPoints.h"
#include "world/scene/Register.h"
#include "world/scene/ScenePointConfig.h"
#include "world/scene/SceneSounds.h"
#include "world/scene/SceneTriggers.h"
#include "world/scene/SkyCamera.h"
#include "world/story/ChatStoryConfig.h"
#include "world/story/StoryInfo.h"

void RegisterMaps() {
    using Classes = base::ClassRegistry;
    using engine::Component;
    RegisterCamera();

    // OnAwake, OnRelease and OnReset are virtual, so a call through these pointers lands in the
    // override of the object's own class; on a SceneSound, OnReset restarts its states.
    Classes::Register<SceneObject>("SceneObject")
        .Base<Component>()
        .Operation("Reset", &SceneObject::Reset)
        .Operation("OnAwake", &SceneObject::OnAwake)
        .Operation("OnRelease", &SceneObject::OnRelease)
        .Operation("OnReset", &SceneObject::OnReset)
        .Operation("SetCanUse", &SceneObject::SetCanUse);
    // With CanUse false, Active does nothing, whereas OnActive called by name still runs.
    Classes::Register<SceneAction>("SceneAction")
        .Base<SceneObject>()
        .Operation("Active", &SceneAction::Active)
        .Operation("OnActive", &SceneAction::OnActive);
    Classes::Register<SceneLoopSound>("SceneLoopSound").Base<SceneAction>();
    Classes::Register<SceneSound>("SceneSound").Base<SceneAction>();
    Classes::Register<SceneTrigger>("SceneTrigger").Base<SceneObject>();
    Classes::Register<SceneSimpleOnceTrigger>("SceneSimpleOnceTrigger").Base<SceneTrigger>();
    Classes::Register<SceneResourceCollction>("SceneResourceCollction").Base<Component>();
    Classes::Register<SkyCamera>("SkyCamera").Base<Component>();

    Classes::Register<TriggerBase>("TriggerBase").Base<Component>();
    // ScriptTrigger::OnTrigger hands the text DoScript to Repeat, so the two spellings have to
    // stay the same.
    Classes::Register<ScriptTrigger>("ScriptTrigger")
        .Base<TriggerBase>()
        .Operation("DoScript", &ScriptTrigger::DoScript);
    Classes::Register<SoundTrigger>("SoundTrigger").Base<TriggerBase>();

    Classes::Register<PathPoints>("PathPoints").Base<Component>();
    Classes::Register<PointKemo>("PointKemo").Base<Component>();
    Classes::Register<PosRotPoint>("PosRotPoint").Base<Component>();
    Classes::Register<ScenePointInspector>("ScenePointInspector").Base<Component>();
    Classes::Register<ScenePointConfig>("ScenePointConfig").Base<ILocalConfig>();
    Classes::Register<ScenePoints>("ScenePoints");
    Classes::Register<ScenePoint>("ScenePoint");

    Classes::Register<StoryConfig>("StoryConfig").Base<ILocalConfig>();
    Classes::Register<StoryInfo>("StoryInfo");
    Classes::Register<ChatStoryConfig>("ChatStoryConfig").Base<ILocalConfig>();
    Classes::Register<ChatBubbleData>("ChatBubbleData");

    RegisterLevel();
}
