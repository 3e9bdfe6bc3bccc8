#pragma once

#include "common/nodes/TransformObject.h"
#include "common/objects/BaseKemoBehaviour.h"
#include "common/objects/ILifeObject.h"
#include "media/effects/EffectComponent.h"
#include "media/sound/SoundPlay.h"

#include <map>

namespace engine {
class Animation;
class Animator;
class Graphic;
class Material;
class Renderer;
} // namespace engine
class EffectObject;
struct EffectData;

/// The body of an effect, at the root of its template: its clock, its sounds and what it shows. The kinds differ in how
/// they end; this one lasts until it is told to.
class EffectBase : public Com::Base::BaseKemoBehaviour,
                   public ILocalTime,
                   public ILifeObject,
                   public Common::ITransformObject {
public:
    template<class T>
    using List = std::vector<base::Ref<T>>;

    EffectBase() { Wants(EachFrame); }
    base::Life Life() const override { return Tracked::Life(); }
    engine::Node* GetTrans() const override { return GetNode(); }

    float Time() const { return time; }
    float DeltaTime() const { return localTimeScale * engine::Time::Delta(); }
    float TimeScale() const override { return localTimeScale; }
    void SetLocalTimeScale(float scale) override;
    bool IsLoop() const { return loop; }
    /// Not in its ending.
    bool IsLive() const { return state != State::Die; }
    bool IsDead() const { return state == State::Dead; }
    const List<engine::Renderer>& GetRenders() const { return renderers; }
    /// The first one of a class, or null.
    template<class T>
    T* GetEffectComponent() const {
        for (const auto& component : effectComponents)
            if (T* found = dynamic_cast<T*>(component.Get())) return found;
        return nullptr;
    }

    // For its effect object.
    void SetController(EffectObject* effect);
    void Init() { orignScale = GetNode()->LocalScale(); }
    void InitData(const EffectData& data);
    void SetMinParticle(int count) { minParticle = count; }
    /// The effect is used again.
    virtual void Reborn();
    /// The effect goes to sleep.
    virtual void OnRelease();

    /// Only the first call of a life counts.
    void Die() final;
    void Destroy() final;
    virtual void Stop();
    /// Shows it as it is after so many seconds.
    virtual void Sample(float t);
    void Scale(float factor) { GetNode()->SetLocalScale(orignScale * factor); }

    virtual void SetQuality(float /*factor*/) {}
    /// A renderer without a material stays off.
    void EnableRender(bool enable);
    bool IsRendered() const { return renderEnable; }
    void SetRenderLayer(int layer, bool clearTrail);
    virtual void SetColor(base::Color color);
    void SetColorIgnoreAlpha(base::Color color);
    void SetEffectOrder(int order);
    /// Until it goes to sleep.
    void ChangeRenderMaterial(int index, engine::Material* material);
    /// By so much in a second.
    void DecreaseRenderAlpha(engine::Renderer& renderer, float speed) const;
    static bool IsRenderAlphaZero(const engine::Renderer& renderer);

    int ID = 0;
    bool loop = false;
    float lifeTime = 3;
    int soundPlayID = 0; // follows its time line
    int startSound = 0;  // plays once at its start
    List<engine::Animation> animations;
    List<engine::Animator> animator;
    List<EffectComponent> effectComponents;
    List<engine::Renderer> renderers;
    base::Ref<engine::Component> attachColliderArea; // a ColliderArea, with which magic objects hit
    bool uiOrder = false;                            // inside a panel it is sorted with that

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("ID", ID);
        v("loop", loop);
        v("lifeTime", lifeTime);
        v("soundPlayID", soundPlayID);
        v("startSound", startSound);
        v("animations", animations);
        v("animator", animator);
        v("effectComponents", effectComponents);
        v("renderers", renderers);
        v("attachColliderArea", attachColliderArea);
        v("uiOrder", uiOrder);
    }

protected:
    enum class State { Born = 0, Live = 1, Die = 2, Dead = 3 };

    /// The frame of each kind, after clock and sounds.
    virtual void Step();
    /// The start of the ending.
    virtual void OnDie() {}
    virtual bool SortsWithUI() const { return uiOrder; }
    virtual const List<engine::Renderer>& ColoredRenderers() const { return renderers; }
    /// Alive, and not for ever.
    bool Ages() const { return state == State::Live && !loop; }
    static void SetRenderColor(engine::Renderer& renderer, base::Color color, bool keepAlpha = false);
    /// Calls it for those that exist.
    template<class T, class F>
    static void Each(const List<T>& list, F&& call) {
        for (const auto& item : list)
            if (T* present = item.Get()) call(*present);
    }

    State state = State::Born;
    float time = 0;
    int minParticle = 0;

private:
    static constexpr int NoOrder = -10;

    void OnFrame() final;
    void OnDestroyed() override { EndSound(); }
    void StartSounds();
    void EndSound();
    void CheckUIOrder();
    void ForgetOrder();

    base::Ref<EffectObject> controller; // null for a part of another body
    std::unique_ptr<SoundPlay> soundPlay;
    bool initedSound = false, renderEnable = true;
    float localTimeScale = 1;
    base::Vec3 orignScale = base::Vec3::One;
    int currentLayer = 17, sortingOrder = NoOrder;
    base::Ref<engine::Graphic> uGraphic;
    std::vector<int> animatorHash; // the state with which each animator begins
    std::map<int, base::Ref<engine::Material>> m_OriMaterial;
};
