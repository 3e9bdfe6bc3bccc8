#pragma once

#include "base/OrderedMap.h"
#include "common/objects/Singleton.h"
#include "engine/core/Component.h"

namespace engine {
class ParticleSystem;
class Terrain;
} // namespace engine

namespace Engine {

/// A component that follows the render quality, from 0 to 1.
class KemoObj : public engine::Component {
public:
    /// The component belongs to the map, and leaves the registry with all others when the map changes.
    bool isStatic = false;

    virtual void SetQuality(float /*quality*/) {}

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("isStatic", isStatic);
    }

protected:
    virtual void OnAwake() {}
    virtual void OnRelease() {}

private:
    void OnAdded() override;
    void OnDestroyed() override;
};

/// Shows from half quality on.
class GrassObj final : public KemoObj {
public:
    void SetQuality(float quality) override;
};

class TerrainObj final : public KemoObj {
public:
    base::Ref<engine::Terrain> terrain;
    float orignDis = 0, orignDensity = 0; // of its details, at full quality

    void SetQuality(float quality) override;

    template<class V>
    void Fields(V& v) {
        KemoObj::Fields(v);
        v("terrain", terrain);
        v("orignDis", orignDis);
        v("orignDensity", orignDensity);
    }
};

/// Scales the amounts of the particle systems at and below its node by the render quality and a quality of its own.
class ParticleObj final : public KemoObj {
public:
    // Searched for at first need, unless the template names them.
    std::vector<base::Ref<engine::ParticleSystem>> particles;
    std::vector<int> orignAmount;
    std::vector<base::Ref<engine::Node>> UVObjList;

    void SetQuality(float quality) override;
    void SetSelfQuality(float self);
    /// The nodes of the particle systems.
    void Active(bool active);
    /// The nodes of UVObjList.
    void SetActiveEffect(bool active);
    void SetRenderOrder(int order);

    template<class V>
    void Fields(V& v) {
        KemoObj::Fields(v);
        v("particles", particles);
        v("UVObjList", UVObjList);
        v("orignAmount", orignAmount);
    }

private:
    void UpdateQuality();

    bool finded = false;
    float selfQuality = 1, globleQuality = 1;
    bool selfActive = true, selfEffectActive = true;
};

/// All components that follow the render quality.
class SceneKemoObjManager : public Common::Singleton<SceneKemoObjManager, base::ResetStage::Presentation> {
public:
    /// The component is told the quality at once.
    void Regeist(KemoObj& obj);
    void Deregeist(const KemoObj& obj) { m_ObjDic.Remove(obj.InstanceId()); }
    void SetQuality(float quality);
    void Clear() { m_ObjDic.clear(); }

private:
    base::OrderedMap<int, base::Ref<KemoObj>> m_ObjDic;
    float m_Quality = 1;
};

} // namespace Engine
