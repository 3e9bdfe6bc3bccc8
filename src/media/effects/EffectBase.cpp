/*
 * Runs the life of an effect, which moves from Born through Live and Die to Dead, and back to Born
 * with Reborn. Each frame OnFrame advances a scaled clock, feeds the sound from it, matches the
 * canvas order and then lets the Step of the kind decide about the end. Die starts the ending and
 * Destroy completes it, through the controller if there is one. OnRelease puts changed materials
 * back and ends the sound before the effect sleeps.
 */
#include "media/effects/EffectBase.h"

#include "common/framework/Man.h"
#include "engine/canvas/CanvasGraphic.h"
#include "engine/core/Layers.h"
#include "engine/playback/Animation.h"
#include "engine/playback/Animator.h"
#include "engine/render/Renderer.h"
#include "media/effects/EffectConfig.h"
#include "media/effects/EffectObject.h"
#include "media/effects/URaycast.h"
#include "media/sound/MediaManager.h"

using namespace engine;

namespace {

/// Calls it with each colour that the material has, and stores what it has become.
template<class F>
void ChangeColors(const Ref<Material>& material, F&& change) {
    static const NameId names[] = {"_Color", "_TintColor"};
    for (const NameId name : names) {
        if (!material || !material->Has(name)) continue;
        base::Color color = material->GetColor(name);
        change(color);
        material->SetColor(name, color);
    }
}

} // namespace

void EffectBase::SetController(EffectObject* effect) { controller = effect; }

void EffectBase::InitData(const EffectData& data) {
    ID = data.ID;
    loop = data.loop;
    // A loop, or a lifeTime of 0 or less in the data, leaves lifeTime as it was.
    if (!loop && data.lifeTime > 0) lifeTime = data.lifeTime;
    soundPlayID = data.soundPlay;
}

void EffectBase::OnFrame() {
    time += DeltaTime();
    // Reborn only clears the flag, so the sounds start with the first frame after it, at the place
    // that the node has by then.
    if (!std::exchange(initedSound, true)) StartSounds();
    if (soundPlay) {
        soundPlay->SetTime(time, false);
        soundPlay->Update();
    }
    if (SortsWithUI() && engine::Time::FrameCount() % 2 == 1) CheckUIOrder();
    Step();
}

void EffectBase::Step() {
    // This kind has no ending to show: the first Step after Die destroys it.
    if (state == State::Die) Destroy();
}

void EffectBase::StartSounds() {
    if (startSound > 0 && Man::Media())
        Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, GetNode()->Position(), startSound, 1);
    if (soundPlayID <= 0) return;
    if (!soundPlay) soundPlay = std::make_unique<SoundPlay>();
    soundPlay->Init(soundPlayID, lifeTime, loop, this);
}

void EffectBase::EndSound() {
    if (soundPlay) soundPlay->End();
}

void EffectBase::Die() {
    if (state >= State::Die) return;
    // Set before OnDie, because an OnDie may call Destroy at once, and its Dead must not be
    // overwritten.
    state = State::Die;
    EndSound();
    ForgetOrder();
    OnDie();
}

void EffectBase::Destroy() {
    // Dead is stored before anything else happens, so a second call, even from within the
    // controller, stops here.
    if (std::exchange(state, State::Dead) == State::Dead) return;
    ForgetOrder();
    // A part of another body has no controller: it only switches itself off, and Reborn switches
    // it on.
    if (controller)
        controller->Destroy();
    else
        SetEnabled(false);
}

void EffectBase::OnRelease() {
    // The map is emptied first, so the next life records its materials anew.
    for (const auto& [index, material] : std::exchange(m_OriMaterial, {}))
        if (const auto& renderer = base::At(renderers, index)) renderer->SetSharedMaterial(material.Get());
    initedSound = true; // one that had no frame yet sleeps in silence too
    EndSound();
    Each(effectComponents, [](EffectComponent& component) { component.OnRelease(); });
    ForgetOrder();
}

void EffectBase::Reborn() {
    time = 0;
    initedSound = false;
    state = State::Born;
    SetEnabled(true);
    Each(animations, [](Animation& animation) {
        for (const auto& clip : animation.States()) {
            clip->enabled = true;
            clip->time = 0;
        }
    });
    animatorHash.resize(animator.size());
    for (std::size_t i = 0; i < animator.size(); ++i) {
        if (!animator[i] || !animator[i]->Controller()) continue;
        // 0 means not yet known. The state is read once and replayed in later lives, wherever the
        // animator stopped.
        if (animatorHash[i] == 0) animatorHash[i] = animator[i]->CurrentState();
        if (animatorHash[i] != 0) animator[i]->Play(animatorHash[i]);
    }
    Each(effectComponents, [](EffectComponent& component) { component.OnSpwan(); });
    ForgetOrder();
}

void EffectBase::SetLocalTimeScale(float scale) {
    localTimeScale = scale;
    Each(animations, [=](Animation& animation) {
        for (const auto& clip : animation.States()) clip->speed = scale;
    });
    Each(animator, [=](Animator& one) { one.speed = scale; });
}

void EffectBase::Sample(float t) {
    time = t;
    Each(animations, [=](Animation& animation) {
        // Played only to be sampled: the pose at t is applied once and the clips stop again.
        animation.Play();
        for (const auto& clip : animation.States()) clip->time = t;
        animation.Sample();
        animation.Stop();
    });
}

void EffectBase::Stop() {
    Each(animations, [](Animation& animation) { animation.Stop(); });
    Each(animator, [](Animator& one) { one.Stop(); });
    ForgetOrder();
}

void EffectBase::EnableRender(bool enable) {
    if (std::exchange(renderEnable, enable) == enable) return;
    Each(renderers, [=](Renderer& renderer) { renderer.SetEnabled(enable && renderer.SharedMaterial()); });
}

void EffectBase::SetRenderLayer(int layer, bool clearTrail) {
    if (std::exchange(currentLayer, layer) == layer) return;
    Each(renderers, [=](Renderer& renderer) {
        renderer.GetNode()->SetLayer(layer);
        if (auto* trail = clearTrail ? dynamic_cast<TrailRenderer*>(&renderer) : nullptr) trail->Clear();
    });
}

void EffectBase::SetRenderColor(Renderer& renderer, base::Color color, bool keepAlpha) {
    for (const auto& material : renderer.OwnMaterials())
        ChangeColors(material, [=](base::Color& own) {
            own = {color.r, color.g, color.b, keepAlpha ? own.a : color.a};
        });
}

void EffectBase::SetColor(base::Color color) {
    Each(ColoredRenderers(), [=](Renderer& renderer) { SetRenderColor(renderer, color); });
}

void EffectBase::SetColorIgnoreAlpha(base::Color color) {
    Each(ColoredRenderers(), [=](Renderer& renderer) { SetRenderColor(renderer, color, true); });
}

void EffectBase::ChangeRenderMaterial(int index, Material* material) {
    Renderer* renderer = index >= 0 && index < std::ssize(renderers) ? base::At(renderers, index).Get() : nullptr;
    if (!renderer) return;
    // Only the first material of a slot is kept: after changes from A to B and to C, OnRelease
    // still puts A back.
    m_OriMaterial.try_emplace(index, renderer->SharedMaterial());
    renderer->SetSharedMaterial(material);
}

void EffectBase::DecreaseRenderAlpha(Renderer& renderer, float speed) const {
    // In the effect's own time: at speed 2 and a delta of 0.1 an alpha of 0.5 falls to 0.3, and
    // one of 0.1 stops at 0.
    const float step = DeltaTime() * speed;
    for (const auto& material : renderer.OwnMaterials())
        ChangeColors(material, [=](base::Color& color) { color.a = std::max(0.0f, color.a - step); });
}

// What has no colour has nothing to fade.
bool EffectBase::IsRenderAlphaZero(const Renderer& renderer) {
    bool hasColor = false, isZero = false;
    ChangeColors(renderer.SharedMaterial(), [&](base::Color& color) {
        hasColor = true;
        // One transparent colour is enough, even if the other one still shows.
        isZero |= color.a <= 0;
    });
    return isZero || !hasColor;
}

void EffectBase::SetEffectOrder(int order) {
    Each(renderers, [=](Renderer& renderer) { renderer.sortingOrder = order; });
}

void EffectBase::ForgetOrder() {
    // No order is known now, so the next CheckUIOrder looks for the canvas again and compares its
    // order anew.
    sortingOrder = NoOrder;
    uGraphic = nullptr;
}

// The node above its effect object belongs to a panel, and a graphic there knows the canvas.
void EffectBase::CheckUIOrder() {
    constexpr int UILayer = static_cast<int>(Layer::UI);
    constexpr float InFront = -10;
    if (currentLayer != UILayer) return;
    if (!uGraphic || !uGraphic->GetCanvas()) {
        Node* holder = GetNode()->Parent() ? GetNode()->Parent()->Parent() : nullptr;
        // A graphic found here is used from the next check on. Without one, only a holder on the
        // UI layer gets its own, which takes no input.
        if (!holder || (uGraphic = holder->Get<Graphic>()) || holder->Layer() != UILayer) return;
        uGraphic = holder->Add<URaycast>();
        uGraphic->raycastTarget = false;
    }
    const Canvas* canvas = uGraphic->GetCanvas();
    if (!canvas || canvas->sortingOrder == sortingOrder) return;
    SetEffectOrder(sortingOrder = canvas->sortingOrder);
    const Vec3 place = GetNode()->LocalPosition();
    GetNode()->SetLocalPosition({place.x, place.y, InFront});
}
