/*
 * Enters the classes for sounds, effects and visuals into the class registry under their names,
 * with a base where one is given. RegisterMedia is the way in: it first runs the registrations of
 * the engine and the resources, then the three local functions. Within these, a base that is
 * registered here comes before the classes that name it, through all levels of derivation. The
 * file keeps no state of its own.
 */
#include "engine/Register.h"
#include "engine/physics/Rigidbody.h"
#include "engine/playback/Animator.h"
#include "engine/render/Lighting.h"
#include "engine/render/Particles.h"
#include "media/Register.h"
#include "media/effects/EffectComponents.h"
#include "media/effects/EffectConfig.h"
#include "media/effects/EffectDebris.h"
#include "media/effects/EffectLines.h"
#include "media/effects/EffectObject.h"
#include "media/effects/URaycast.h"
#include "media/sound/SoundConfig.h"
#include "media/sound/SoundPlayer.h"
#include "media/visuals/Decorations.h"
#include "media/visuals/FootEffectConfig.h"
#include "media/visuals/LaserLauncher.h"
#include "media/visuals/MaterialAdder.h"
#include "resources/Register.h"

namespace {

using Classes = base::ClassRegistry;
using Behaviour = Com::Base::BaseKemoBehaviour;

// The two configs name ILocalConfig as their base, while the data classes beside them are entered
// without one. SoundPlayerPro reaches Behaviour only through SoundPlayer.
void RegisterSounds() {
    Classes::Register<SoundPlayConfig>("SoundPlayConfig").Base<ILocalConfig>();
    Classes::Register<SoundPlayData>("SoundPlayData");
    Classes::Register<MusicPlayConfig>("MusicPlayConfig").Base<ILocalConfig>();
    Classes::Register<MusicData>("MusicData");
    Classes::Register<SoundPlayer>("SoundPlayer").Base<Behaviour>();
    Classes::Register<SoundPlayerPro>("SoundPlayerPro").Base<SoundPlayer>();
}

// Three families hang from Behaviour here: EffectBase, EffectComponent and EffectFadeObject. The
// Base call tells which one a class belongs to, and its name can mislead.
void RegisterEffects() {
    Classes::Register<EffectConfig>("EffectConfig").Base<ILocalConfig>();
    Classes::Register<EffectData>("EffectData");
    Classes::Register<EffectObject>("EffectObject").Base<Behaviour>();
    Classes::Register<URaycast>("URaycast").Base<engine::Graphic>();

    Classes::Register<EffectBase>("EffectBase").Base<Behaviour>();
    Classes::Register<EffectSimple>("EffectSimple").Base<EffectBase>();
    Classes::Register<EffectSimpleColorSet>("EffectSimpleColorSet").Base<EffectSimple>();
    Classes::Register<EffectParticle>("EffectParticle").Base<EffectBase>();
    Classes::Register<EffectCombine>("EffectCombine").Base<EffectBase>();
    // The base is EffectParticle, not EffectCombine. So the chain of EffectWarningAreaRect runs
    // through EffectFadeCombine, EffectParticle and EffectBase to Behaviour.
    Classes::Register<EffectFadeCombine>("EffectFadeCombine").Base<EffectParticle>();
    Classes::Register<EffectWarningAreaRect>("EffectWarningAreaRect").Base<EffectFadeCombine>();
    Classes::Register<Lighting>("Lighting").Base<EffectBase>();
    Classes::Register<LightingCombine>("LightingCombine").Base<EffectBase>();
    Classes::Register<EffectConnectChain>("EffectConnectChain").Base<EffectFadeCombine>();
    Classes::Register<EffectRigibodyPiece>("EffectRigibodyPiece").Base<EffectParticle>();

    Classes::Register<EffectComponent>("EffectComponent").Base<Behaviour>();
    Classes::Register<TrailRenderEnable>("TrailRenderEnable").Base<EffectComponent>();
    // The operation's name is a text of its own beside the pointer to the method, so renaming the
    // method in C++ leaves the registered name as it was until the text is changed too.
    Classes::Register<EffectHighLight>("EffectHighLight")
        .Base<EffectComponent>()
        .Operation("StartHighLight", &EffectHighLight::StartHighLight);
    Classes::Register<LineRenderMultPoint>("LineRenderMultPoint")
        .Base<EffectComponent>()
        .Operation("SetPoints", &LineRenderMultPoint::SetPoints);
    Classes::Register<LineRenderTwoPoint>("LineRenderTwoPoint").Base<EffectComponent>();
    Classes::Register<RectWarning>("RectWarning").Base<EffectComponent>();

    Classes::Register<EffectFadeObject>("EffectFadeObject").Base<Behaviour>();
    Classes::Register<EffectFadeAnimation>("EffectFadeAnimation").Base<EffectFadeObject>();
    Classes::Register<EffectFadeAnimator>("EffectFadeAnimator").Base<EffectFadeObject>();
    Classes::Register<EffectFadeColor>("EffectFadeColor").Base<EffectFadeObject>();
    Classes::Register<EffectFadeLight>("EffectFadeLight").Base<EffectFadeObject>();
    Classes::Register<EffectFadeMaterialProperty>("EffectFadeMaterialProperty").Base<EffectFadeObject>();
    Classes::Register<EffectFadeTrails>("EffectFadeTrails").Base<EffectFadeObject>();
    Classes::Register<EffectTrailsController>("EffectTrailsController").Base<EffectFadeTrails>();
    // EffectPiece and UVAnimation extend EffectFadeColor and with it the fade family, whereas
    // UVScrollAnimation goes straight to Behaviour.
    Classes::Register<EffectPiece>("EffectPiece").Base<EffectFadeColor>();
    Classes::Register<UVAnimation>("UVAnimation").Base<EffectFadeColor>();
    Classes::Register<UVScrollAnimation>("UVScrollAnimation").Base<Behaviour>();
}

// The components here all name Behaviour directly, so none of them depends on another's place in
// the list.
void RegisterVisuals() {
    Classes::Register<FootEffectConfig>("FootEffectConfig").Base<ILocalConfig>();
    Classes::Register<FootEffectData>("FootEffectData");
    Classes::Register<MaterialAdder>("MaterialAdder").Base<Behaviour>();
    Classes::Register<LaserLauncher>("LaserLauncher").Base<Behaviour>();
    Classes::Register<LookAtCamera>("LookAtCamera").Base<Behaviour>();
    Classes::Register<LookAtCameraY>("LookAtCameraY").Base<Behaviour>();
    Classes::Register<TransformTween>("TransformTween").Base<Behaviour>();
    Classes::Register<AnimationRandomStartTime>("AnimationRandomStartTime").Base<Behaviour>();
}

} // namespace

// No flag stops a second call: it runs all five steps again, so each step has to bear repetition,
// as must whatever is added here.
void RegisterMedia() {
    engine::RegisterEngine();
    RegisterResources();
    RegisterSounds();
    RegisterEffects();
    RegisterVisuals();
}
