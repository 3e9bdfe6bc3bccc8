/*
 * Sorts objects by interface and serves them in lists, one list for each controller. Registration
 * casts the object to the interface and stores a reference that turns null when the object ends.
 * Update first clears such entries and then calls the hook of the derived class, which usually
 * walks the list with ForEach. Late update and gizmos clear nothing and rely on ForEach to skip
 * null entries.
 */
#pragma once

#include "common/objects/Lists.h"
#include "common/objects/ObjectInterfaces.h"

#include <typeinfo>

namespace Engine {

/// Does one job in each frame for all registered objects of one interface.
class IInterfaceController {
public:
    virtual ~IInterfaceController() = default;
    virtual void Init() = 0;
    virtual void Update(float delta) = 0;
    virtual void LateUpdate(float delta) = 0;
    virtual void DrawGizmos() = 0;
    virtual void Release() = 0;
    virtual const std::type_info& GetObjectType() const = 0;
    bool IsMyType(const std::type_info& type) const { return type == GetObjectType(); }
    virtual bool IsMyBoy(Common::IControlledObject* obj) const = 0;
    virtual void Register(Common::IControlledObject* obj) = 0;
    virtual void Deregister(Common::IControlledObject* obj) = 0;
};

/// Keeps its objects in order of registration; one that was registered twice is served twice.
template<class T>
class InterfaceController : public IInterfaceController {
public:
    using Objects = Common::OutList<base::Ref<T>>;

    void Init() override {
        outLst.SetList(collection);
        OnInit();
    }
    // Clearing comes before the switch is looked at, so a controller with updates off does not
    // gather dead entries.
    void Update(float delta) override {
        ForgetEnded();
        if (enableUpdate) OnUpdate(delta);
    }
    void LateUpdate(float delta) override { OnLateUpdate(delta); }
    void DrawGizmos() override { OnDrawGizmos(); }
    void Release() override { OnRelease(); }

    bool EnableUpdate() const { return enableUpdate; }
    void SetEnableUpdate(bool enable) { enableUpdate = enable; }
    const Objects& GetObjects() const { return outLst; }

    const std::type_info& GetObjectType() const override { return typeid(T); }
    // A null object fits no controller, as the cast of null gives null.
    bool IsMyBoy(Common::IControlledObject* obj) const override { return dynamic_cast<T*>(obj); }
    // Casting to a reference throws std::bad_cast when the object lacks the interface, so ask
    // IsMyBoy first, and never pass null.
    void Register(Common::IControlledObject* obj) override { OnAddObj(dynamic_cast<T&>(*obj)); }
    void Deregister(Common::IControlledObject* obj) override { OnRemoveObj(dynamic_cast<T&>(*obj)); }

protected:
    virtual void OnInit() {}
    virtual void OnUpdate(float /*delta*/) {}
    virtual void OnLateUpdate(float /*delta*/) {}
    virtual void OnRelease() {}
    virtual void OnDrawGizmos() {}
    virtual void OnAddObj(T& t) { collection.emplace_back(&t); }
    // Takes out only the first entry, so an object registered twice needs two calls. One that is
    // not listed is ignored.
    virtual void OnRemoveObj(T& t) {
        const auto found = std::ranges::find(collection, &t, &base::Ref<T>::Get);
        if (found != collection.end()) collection.erase(found);
    }

    /// Objects may come and go meanwhile: a new one is reached, one that moves up into the present place is not.
    template<class F>
    void ForEach(F&& serve) {
        // The size is read anew in each round because serving may change the list. With A, B, C,
        // if A deregisters itself at index 0, B moves to 0 and the loop goes on with C at 1; B
        // waits for the next pass.
        for (std::size_t i = 0; i < collection.size(); ++i)
            if (T* object = collection[i].Get()) serve(*object);
    }
    /// Drops the objects whose life ended while they were registered.
    void ForgetEnded() { std::erase(collection, nullptr); }

    std::vector<base::Ref<T>> collection;

private:
    Objects outLst;
    // Stops OnUpdate only; late update and gizmos go on.
    bool enableUpdate = true;
};

class TickController final : public InterfaceController<Common::ITickObject> {
    void OnUpdate(float delta) override {
        ForEach([=](Common::ITickObject& object) { object.Tick(delta); });
    }
};

class TickLateController final : public InterfaceController<Common::ITickLateObject> {
    void OnLateUpdate(float delta) override {
        ForEach([=](Common::ITickLateObject& object) { object.TickLate(delta); });
    }
};

class GizmosController final : public InterfaceController<Common::IGrawGizmosObject> {
    void OnDrawGizmos() override {
        ForEach([](Common::IGrawGizmosObject& object) { object.OnGrawGizmos(); });
    }
};

} // namespace Engine
