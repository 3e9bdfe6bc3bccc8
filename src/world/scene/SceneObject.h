#pragma once

#include "base/OrderedMap.h"
#include "base/Variant.h"
#include "common/nodes/TransformObject.h"
#include "common/objects/Singleton.h"
#include "engine/core/Component.h"

class MobSpawnTrigger;
enum class EventDefine : int;

/// Something that a designer has placed in a map, and whose operations the event "SceneObject(id,Operation,…)" calls.
class SceneObject : public engine::Component {
public:
    int ID = 0;
    bool CanUse = true;

    void Reset() { OnReset(); }
    /// By the first value: "true" or 1, "false" or 0. Anything else changes nothing.
    void SetCanUse(const base::Variant& data);

    // What its kind does then. Events call these, too.
    virtual void OnAwake() {}
    virtual void OnRelease() {}
    virtual void OnReset() {}

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("ID", ID);
        v("CanUse", CanUse);
    }

private:
    void OnAdded() final;
    void OnDestroyed() final;
};

/// A scene object that does something when it is activated.
class SceneAction : public SceneObject, public Common::ITransformObject {
public:
    bool StartActive = false;

    void Active() {
        if (CanUse) OnActive();
    }
    /// What its kind does then, also while it may not be used.
    virtual void OnActive() {}
    /// The resources that it uses.
    virtual std::vector<int> GetResID() const;
    base::Life Life() const final { return Tracked::Life(); }
    engine::Node* GetTrans() const final { return GetNode(); }

    template<class V>
    void Fields(V& v) {
        SceneObject::Fields(v);
        v("StartActive", StartActive);
    }

private:
    void OnFirstFrame() final {
        if (StartActive) Active();
    }
};

/// The scene objects of the present map, by id.
class SceneObjectManager : public Common::Singleton<SceneObjectManager>, public base::Tracked {
public:
    SceneObjectManager();

    /// The first one of an id stays.
    void Regist(SceneObject& obj);
    void UnRegist(const SceneObject& obj);

    /// Null when the id is none's, or another kind's.
    MobSpawnTrigger* GetMobSpawnTrigger(int id) const;
    std::vector<base::Ref<MobSpawnTrigger>> GetAllMobSpawnTrigger() const;
    /// How many all spawn triggers of the map make.
    int GetMonsterCount() const;
    /// For an object of any kind.
    void SetMobSpawnEnable(int id, bool enable);
    void SetAllMobSpawnEnable(bool enable);
    void SetMobSpawnTransParent(engine::Node* trans, int id);

private:
    SceneObject* Find(int id) const;
    void OnSceneObject(EventDefine id, const base::VariantList& param);

    std::map<int, base::Ref<SceneObject>> collection;
};

/// Lists what a scene uses, for the tools that pack it.
class SceneResourceCollction final : public engine::Component {
public:
    std::vector<int> RoleID, BuffID, EffectID, TineLineEventID, StoryID;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("RoleID", RoleID);
        v("BuffID", BuffID);
        v("EffectID", EffectID);
        v("TineLineEventID", TineLineEventID);
        v("StoryID", StoryID);
    }
};
