#pragma once

#include "common/pools/IPoolObject.h"
#include "engine/core/Node.h"

#include <unordered_map>

class RoleModelInfo;
namespace engine {
class Animator;
class CharacterController;
class ParticleSystem;
class Renderer;
class Terrain;
} // namespace engine
namespace Common {
class MarkObject;
}
namespace KemoComponents {
class PrefabGOInfo;
}

namespace Engine {

class ParticleObj;
namespace Render {
struct LightMapData;
}

/// The body of a scene object: a node made from a template, or an empty one (id 0), with what it takes to use it again.
/// Others may destroy the node, together with a parent; the body is then without one.
class PrefabInstance final : public base::Tracked, public Common::IPoolObject, public Common::IStaticIDObject {
public:
    template<class T>
    using Parts = std::vector<base::Ref<T>>;
    /// By the hash of the name of a renderer's node.
    using LightMaps = std::unordered_map<int, Render::LightMapData>;

    explicit PrefabInstance(int prefabID) : m_PrefabID(prefabID) {}
    PrefabInstance(int prefabID, engine::Node& go) : m_PrefabID(prefabID) { SetGO(go); }
    void SetGO(engine::Node& go);

    int ID() const override { return m_PrefabID; }
    engine::Node* GO() const { return m_GO.Get(); }
    engine::Node* Trans() const { return GO(); }
    bool Valid() const { return m_Valid; }
    /// The instance has not got its node yet.
    bool IsOrign() const { return m_IsOrign; }
    float OrignScale() const { return m_OrignScale; }

    /// Null for the parent that it returns to.
    void SetParent(engine::Node* parent);
    void SetOrignParent(engine::Node* orign) { m_OrignParent = orign; }
    /// For how long the template stays loaded after the node was destroyed.
    void SetResDelayTime(float time) { m_ResDelayTime = time; }
    /// So that its colliders lead to the owner.
    void SetOwner(const base::ObjectRef& owner);
    void SetCastShadow(bool cast);
    /// Once in each life, and not when the body has that set of maps still.
    void ApplyLightMap(const LightMaps& lightMapData, int lightMapID);

    // What the node has; null for what it hasn't.
    KemoComponents::PrefabGOInfo* Info() const { return m_GOInfo.Get(); }
    RoleModelInfo* OldModelInfo() const { return m_RoleModel.Get(); }
    engine::Animator* AnimatorCom();
    engine::CharacterController* GetCharacterController();
    template<class T>
    T* GetComponent() const {
        return m_GO ? m_GO->Get<T>() : nullptr;
    }
    /// What is added here stays on the node, for the later lives of the body too.
    template<class T>
    T* AddComponent() {
        T* component = FindAddComponent<T>();
        if (!component && m_GO) m_AddComponent.emplace_back(component = m_GO->Add<T>());
        return component;
    }
    template<class T>
    T* FindAddComponent() const {
        for (const auto& added : m_AddComponent)
            if (engine::Component* component = added.Get(); component && typeid(*component) == typeid(T))
                return static_cast<T*>(component);
        return nullptr;
    }

    // Each list is empty until it was searched for, which happens once. Empty bodies have nothing.
    void FindChildRender();
    void FindChildTerrain();
    void FindParticles();
    void FindParticleCom();
    const Parts<engine::Renderer>& ChildRender() const { return m_ChildRender; }
    const Parts<engine::ParticleSystem>& ChildParticle() const { return m_ChildParticle; }
    Engine::ParticleObj* ParticleObj() const { return m_ParticleCom.Get(); }

    void Spwan() override;
    void Recycle() override;
    void Release() override;

private:
    /// Whether a search is due now; it is not again.
    bool StartSearch(bool& done) const { return m_PrefabID != 0 && m_GO && !std::exchange(done, true); }

    int m_PrefabID;
    base::Ref<engine::Node> m_GO, m_OrignParent;
    std::string m_OrignName, m_OrignTag;
    int m_OrignLayer = 0;
    float m_OrignScale = 1;
    float m_ResDelayTime = -1;
    bool m_Valid = true, m_IsOrign = true, m_CastShadow = true;

    base::Ref<KemoComponents::PrefabGOInfo> m_GOInfo;
    base::Ref<RoleModelInfo> m_RoleModel;
    base::Ref<Common::MarkObject> m_MarkCom, m_HurtMark;
    base::Ref<engine::CharacterController> m_Controller;
    base::Ref<engine::Animator> m_Animator;
    base::Ref<Engine::ParticleObj> m_ParticleCom;
    Parts<engine::Component> m_AddComponent;
    Parts<engine::Renderer> m_ChildRender;
    Parts<engine::Terrain> m_ChildTerrain;
    Parts<engine::ParticleSystem> m_ChildParticle;
    bool m_RenderFinded = false, m_TerrainFinded = false, m_ParticleFinded = false, m_particleComFinded = false;

    bool m_LightMapApplyed = false;
    std::optional<int> m_LastLightMapID;
};

/// Hears once of the body that it asked for; null when none could be made. The body is its own from then on.
class IPrefabInstanceReqEvent {
public:
    virtual ~IPrefabInstanceReqEvent() = default;
    virtual base::Life Life() const = 0;
    virtual void OnCreatPrefabInstance(std::unique_ptr<PrefabInstance> ins) = 0;
};

} // namespace Engine
