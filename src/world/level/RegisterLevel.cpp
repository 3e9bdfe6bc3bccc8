/*
 * Tells the class registry the types that make up level scripts, with the base of those that have
 * one and the methods that can be called by name. RegisterLevel runs straight through and keeps no
 * state of its own. It takes checkpoints and timelines first, then the plain config items, then
 * scene objects and triggers.
 */
#include "engine/render/Renderer.h"
#include "world/level/CheckpointBase.h"
#include "world/level/HurtItems.h"
#include "world/level/LevelTriggers.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/level/NPCControl.h"
#include "world/level/Register.h"
#include "world/level/SpawnMonsters.h"
#include "world/level/Timelines.h"

void RegisterLevel() {
    using Classes = base::ClassRegistry;
    using engine::Component;

    Classes::Register<CheckpointConfig>("CheckpointConfig").Base<ILocalConfig>();
    Classes::Register<CheckpointMapConfigItem>("CheckpointMapConfigItem");
    Classes::Register<CheckpointConfigItem>("CheckpointConfigItem");
    Classes::Register<CheckpointBase>("CheckpointBase")
        .Base<Component>()
        .Operation("Cleanup", &CheckpointBase::Cleanup); // for bosses who end what endangers their arena
    Classes::Register<CheckpointMap>("CheckpointMap").Base<Component>();
    CheckpointTimeline::Register<CheckpointTimeline>("CheckpointTimeline")
        .Operation("Active", &CheckpointTimeline::Active)
        .Operation("Disactive", &CheckpointTimeline::Disactive);
    CheckpointTimelineRecycle::Register<CheckpointTimelineRecycle>("CheckpointTimelineRecycle")
        .Operation("Active", &CheckpointTimelineRecycle::Active)
        .Operation("Disactive", &CheckpointTimelineRecycle::Disactive);

// The macro turns the identifier into the name, so REGISTER_ITEM(Tran) becomes
// Classes::Register<Tran>("Tran"). Renaming a struct therefore changes its registered name too,
// and data that still uses the old name would no longer match.
#define REGISTER_ITEM(Item) Classes::Register<Item>(#Item)
    REGISTER_ITEM(ActiveConfigItem);
    REGISTER_ITEM(MoveConfigItem);
    REGISTER_ITEM(TranConfigItem);
    REGISTER_ITEM(Tran);
    REGISTER_ITEM(SoundPairConfigItem);
    REGISTER_ITEM(EffectPairConfigItem);
    REGISTER_ITEM(AnimationPairConfigItem);
    REGISTER_ITEM(CheckpointActiveConfigItem);
    REGISTER_ITEM(CheckpointActiveLineConfigItem);
    REGISTER_ITEM(HurtInfoConfigItem);
    REGISTER_ITEM(EffectHurtIntervalConfigItem);
    REGISTER_ITEM(EffectHurtTimepointConfigItem);
    REGISTER_ITEM(CheckpointHurtConfigItem);
    REGISTER_ITEM(MarkSceneObjectIntervalHurtConfigItem);
    REGISTER_ITEM(TimelineFrameConfigItem);
    REGISTER_ITEM(TimelineConfigItem);
    REGISTER_ITEM(TimelineRecycleConfigItem);
    REGISTER_ITEM(SpawnMonsterConfigItem);
    REGISTER_ITEM(SpawnMonsterCircleConfigItem);
    REGISTER_ITEM(SpawnMonsterScenePointsConfigItem);
    // The next four are members of NPCControlConfigItem, whose Fields hands each of them to the
    // visitor, so an item for a further kind of control belongs in this list as well.
    REGISTER_ITEM(NPCMovetoConfigItem);
    REGISTER_ITEM(NPCAnimConfigItem);
    REGISTER_ITEM(NPCWaitForPlayerConfigItem);
    REGISTER_ITEM(NPCRotatetoConfigItem);
    REGISTER_ITEM(NPCControlConfigItem);
#undef REGISTER_ITEM

    // The operation called SetActive runs SetActiveByText; the other three carry the names of
    // their methods.
    Classes::Register<MarkSceneObject>("MarkSceneObject")
        .Base<Component>()
        .Operation("SetActive", &MarkSceneObject::SetActiveByText)
        .Operation("Active", &MarkSceneObject::Active)
        .Operation("Init", &MarkSceneObject::Init)
        .Operation("Cleanup", &MarkSceneObject::Cleanup);
    Classes::Register<MarkSceneHurtObject>("MarkSceneHurtObject").Base<MarkSceneObject>();
    // OnSpawn and StopTask act on a running map, while the other five serve designers who lay out
    // points. ApplyModifiedProperties destroys the old point nodes first, whereas
    // ApplyMobSpawnModified reuses those whose names still fit.
    Classes::Register<MobSpawnTrigger>("MobSpawnTrigger")
        .Base<SceneAction>()
        .Operation("OnSpawn", &MobSpawnTrigger::OnSpawn)
        .Operation("StopTask", &MobSpawnTrigger::StopTask)
        .Operation("ClearAllMobPoint", &MobSpawnTrigger::ClearAllMobPoint)
        .Operation("RanPositon", &MobSpawnTrigger::RanPositon)
        .Operation("ApplyModifiedProperties", &MobSpawnTrigger::ApplyModifiedProperties)
        .Operation("ApplyMobSpawnModified", &MobSpawnTrigger::ApplyMobSpawnModified)
        .Operation("AutoSetToMap", &MobSpawnTrigger::AutoSetToMap);
    Classes::Register<MobTriggerArea>("MobTriggerArea").Base<Component>();
    // DoTrigger is listed here on the shared base of ActiveTrigger and AnimationTrigger.
    // CameraTrigger builds on TriggerBase directly and so has no part in it.
    Classes::Register<RepeatingTrigger>("RepeatingTrigger")
        .Base<TriggerBase>()
        .Operation("DoTrigger", &RepeatingTrigger::DoTrigger);
    Classes::Register<ActiveTrigger>("ActiveTrigger").Base<RepeatingTrigger>();
    Classes::Register<AnimationTrigger>("AnimationTrigger").Base<RepeatingTrigger>();
    Classes::Register<CameraTrigger>("CameraTrigger").Base<TriggerBase>();
    Classes::Register<RadiationAreaTrigger>("RadiationAreaTrigger").Base<Component>();
}
