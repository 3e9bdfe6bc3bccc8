#pragma once

#include "base/ClassRegistry.h"
#include "base/Tracked.h"
#include "engine/core/Node.h"
#include "logic/support/Debug.h"

#include <algorithm>
#include <string>
#include <vector>

namespace Common {

/// Components of one class, each on a node of its own. Idle ones are parked under the node of the pool; the one that
/// has waited longest goes out first. The node belongs to the scene in which the pool was made, unless the owner moves
/// it.
template<class T>
class ComponentPool {
public:
    struct Parked {
        base::Ref<T> component; // null when others destroyed it
        float life;             // seconds; never ends below 0
    };

    virtual ~ComponentPool() = default;

    engine::Node& Top() const { return *poolTop; }
    const std::vector<Parked>& PoolLst() const { return poolLst; }

    /// Destroys the oldest ones where there are more.
    void SetMaxCount(int count) {
        maxCount = std::max(count, 0);
        Shrink(maxCount);
    }
    /// A new component is enabled on an active node.
    base::Ref<T> Creat() {
        if (!poolLst.empty()) {
            const base::Ref<T> component = poolLst.front().component;
            poolLst.erase(poolLst.begin());
            if (component) {
                Wake(*component);
                return component;
            }
            ClientLogic::Debug::LogWarning(missingWarning);
        }
        return NewNode()->template Add<T>();
    }
    /// The node stays where it is in the world.
    void Release(base::Ref<T> obj) {
        if (!obj) return;
        T& component = *obj;
        Rest(component);
        if (Count() >= maxCount) return engine::Destroy(component.GetNode());
        component.GetNode()->SetParent(poolTop.Get());
        component.EndLife();
        Park(component);
    }
    /// Makes components, or destroys the oldest ones, until `count` of them wait.
    void PreWarm(int count) {
        count = std::clamp(count, 0, maxCount);
        Shrink(count);
        while (Count() < count) {
            engine::Node* node = NewNode();
            if (!isShownIdle) node->SetActive(false);
            T* component = node->template Add<T>();
            if (isShownIdle) component->SetEnabled(false);
            Park(*component);
        }
    }
    void Clear() { Shrink(0); }

protected:
    /// With `shownIdle` a parked component is disabled on an active node, else its node is inactive.
    ComponentPool(
        int max, bool shownIdle,
        const char* warning = "SimpleGOPool pool list have null item,the item was destroyed by others,check logic")
        : missingWarning(warning), isShownIdle(shownIdle), maxCount(std::max(max, 0)) {
        const std::string name = base::ClassRegistry::NameOf(typeid(T));
        defaultName = name.substr(name.rfind('.') + 1);
        poolTop = engine::Node::Create(defaultName + "_Pool");
    }

    virtual void Wake(T& component) = 0;
    virtual void Rest(T& component) = 0;

    int Count() const { return static_cast<int>(poolLst.size()); }
    void DestroyAt(std::size_t index) {
        const base::Ref<T> component = poolLst[index].component;
        poolLst.erase(poolLst.begin() + static_cast<std::ptrdiff_t>(index));
        if (component) engine::Destroy(component->GetNode());
    }

    std::vector<Parked> poolLst;
    float maxLife = -1;

private:
    engine::Node* NewNode() const { return engine::Node::Create(defaultName, poolTop.Get()); }
    void Park(T& component) { poolLst.push_back({&component, maxLife}); }
    void Shrink(int count) {
        while (Count() > count) DestroyAt(0);
    }

    const char* missingWarning;
    bool isShownIdle;
    std::string defaultName;
    base::Ref<engine::Node> poolTop;
    int maxCount;
};

/// Parks components disabled, on nodes that stay active.
template<class T>
class SimpleGOPool final : public ComponentPool<T> {
public:
    explicit SimpleGOPool(int max) : ComponentPool<T>(max, true) {}

private:
    void Wake(T& component) override {
        component.SetEnabled(true);
        component.GetNode()->SetActive(true);
    }
    void Rest(T& component) override { component.SetEnabled(false); }
};

/// Parks components on inactive nodes and destroys those that have waited too long.
template<class T>
class SimpleTimerGOPool final : public ComponentPool<T> {
public:
    explicit SimpleTimerGOPool(int max) : ComponentPool<T>(max, false) { SetMaxLife(60); }
    /// Seconds, for those parked from now on. Below 0: for ever.
    void SetMaxLife(float life) { this->maxLife = life; }
    /// For the owner, once per frame. One component ends at most; those behind it don't age in that frame.
    void Tick(float delta) {
        for (std::size_t i = 0; i < this->poolLst.size(); ++i) {
            float& life = this->poolLst[i].life;
            if (life < 0) continue;
            life = std::max(life - delta, 0.0f);
            if (life == 0) return this->DestroyAt(i);
        }
    }

private:
    void Wake(T& component) override { component.GetNode()->SetActive(true); }
    void Rest(T& component) override { component.GetNode()->SetActive(false); }
};

/// Parks components that are pool objects on inactive nodes. They are told with Spwan and Release.
template<class T>
class KemoObjectPool final : public ComponentPool<T> {
public:
    explicit KemoObjectPool(int max)
        : ComponentPool<T>(max, false,
                           "KemoObject pool list have null item,the item was destroyed by others,check logic") {}

private:
    void Wake(T& component) override {
        component.Spwan();
        component.GetNode()->SetActive(true);
    }
    void Rest(T& component) override {
        component.Release();
        component.GetNode()->SetActive(false);
    }
};

} // namespace Common
