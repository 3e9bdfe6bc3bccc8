#pragma once

#include "base/Shared.h"
#include "common/nodes/TransformObject.h"
#include "common/objects/BaseKemoBehaviour.h"
#include "common/time/KemoUpdate.h"
#include "resources/bundles/SceneNodeManager.h"

class EffectBase;
class EffectManager;
struct EffectData;

/// One effect as its callers see it: a node of its own that holds the effect's body. The body arrives some frames
/// later, and is then told all that was set meanwhile.
class EffectObject final : public Com::Base::BaseKemoBehaviour,
                           public Common::IPoolObject,
                           public Common::IStaticIDObject,
                           public Com::Res::ISceneNodeRequester {
    using Vec3 = base::Vec3;

public:
    using CreatHandle = base::Delegate<void(EffectBase& body, const base::Variant& par)>;
    static constexpr Vec3 RecyclePos{0, -1000, 0};

    EffectObject() { Wants(EachFrame); }
    base::Life Life() const override { return Tracked::Life(); }

    int ID() const override { return effectID; }
    int UniqueID() const { return uniqueID; }
    /// Null until it has arrived.
    EffectBase* EffectCom() const { return effectBase.Get(); }
    engine::Node* Trans() const { return GetNode(); }
    bool IsLoop() const;
    bool IsLive() const { return currentState == State::Live; }
    /// Living or dying.
    bool IsActive() const override { return currentState <= State::Dying; }
    bool IsInRecycle() const { return !IsActive(); }
    /// The age of its body.
    float Time() const;
    float CurrentScale() const { return currentScale; }
    float GetQuality() const { return selfQuality * settingQuality; }

    void SetPos(Vec3 position) { GetNode()->SetPosition(position); }
    void SetAngle(Vec3 degrees) { GetNode()->SetEulerAngles(degrees); }
    void SetParent(engine::Node* parent) { GetNode()->SetParent(parent); }
    void ClearParent();
    /// From now on; the offsets are in the target's space.
    void SetFollowTrans(base::Ref<Common::ITransformObject> target, Vec3 posOffset, bool rotate) {
        SetFollowTrans(target, posOffset, {}, rotate);
    }
    void SetFollowTrans(base::Ref<Common::ITransformObject> target, Vec3 posOffset, Vec3 angleOffset, bool rotate);
    void SetFollowTrans(engine::Node* target, Vec3 posOffset, bool rotate);
    void Scale(float scale);
    void Scale(Vec3 scale) { GetNode()->SetLocalScale(scale); }
    /// Trails stay in any case.
    void SetLayer(int newLayer, bool clearTrail = false);
    /// Hidden, its time stands still.
    void SetActive(bool isactive) override;
    /// Only the renderers.
    void EnableEffect(bool enable);

    /// With its ending; at once on a map of the server, or without a body.
    void Die();
    void Destroy();
    /// In seconds; 0 or less for one that lasts until it is ended.
    void SetLifeTime(float seconds);

    void SetColor(base::Color color);
    void SetQuality(float value);
    void SetSelfQuality(float value);
    void SetMinParticle(int count);
    /// Calls a registered operation on the body's node, or with `child` on the nodes of its effect components.
    void SendEffectMessage(const std::string& funcName, const base::Variant& value = {}, bool child = false);
    /// Called with the body: at once when that is there.
    void SetEffectBaseCreatHandle(CreatHandle handle, const base::Variant& par = {});
    /// A component on its node that goes when the effect ends.
    template<class T>
    T* AddKemoComponent() {
        T* component = GetNode()->GetOrAdd<T>();
        addKemo.emplace_back(component);
        return component;
    }

    float ResKeepTime = -1; // seconds that it sleeps, and that its template stays after that; below 0 the usual

    base::Delegate<void()> OnRecycled; // once, when it ends: for whoever has changed its node

    // For the pools.
    void Spwan() override;
    void Recycle() override;
    void Release() override;

private:
    friend class EffectManager;
    enum class State { Live, Dying, Dead /* asleep */, NotExist /* without a body */ };
    static constexpr int EffectLayer = 17;

    void Creat(EffectManager& manager, base::Shared<EffectData> data);
    void BeginLife();
    void OnGetSceneNode(engine::Node* node, int id) override;
    void Install(engine::Node& node);
    void ApplyWishes(EffectBase& body);
    void ApplyQuality();
    void ApplyLifeTime();
    void ClearRefrence();
    void UpdateFollow();
    void OnFrame() override;
    void OnDestroyed() override;

    base::Ref<EffectManager> manager_;
    base::Shared<EffectData> effectData;
    base::Ref<EffectBase> effectBase;
    int effectID = 0, uniqueID = 0, m_RequestId = 0;
    State currentState = State::NotExist;
    float delayDeactiveTime = 0; // real seconds asleep, or without a body
    bool selfActive = true;

    std::optional<float> lifeTime; // instead of the row's
    float bodyLifeTime = 0;        // what row and template gave
    std::optional<base::Color> effectColor;
    float settingQuality = 1, selfQuality = 1, currentScale = 1;
    int layer = EffectLayer, m_MinParticle = 0;
    bool enableEffectRender = true;
    CreatHandle OnFirstCreatEffectBase;
    base::Variant creatPar;
    std::vector<KemoMessageData> messageData;
    std::vector<base::Ref<engine::Component>> addKemo;

    base::Ref<Common::ITransformObject> followTrans;
    TransformObject followedNode_; // for a target that is a plain node
    Vec3 followPosOffset;
    base::Quat followAngleOffset;
    bool followRotate = false;
};
