#pragma once

#include "base/Tracked.h"

#include <string>

/// Base of the managers of the local world. The framework makes them by their class names, calls their hooks and owns
/// them to the end of the program. Hooks with a result give 1 for success; another one is logged, and the manager
/// stays.
class LogicObject : public base::Tracked {
public:
    virtual ~LogicObject() = default;

    /// When all managers are there.
    virtual int OnInitialize() { return 1; }
    /// When all are initialised, in order: those before this one have been created.
    virtual int OnCreate() { return 1; }
    virtual int OnUpdate() { return 1; }
    virtual void OnFixedUpdate() {} // for those that ask for it
    virtual void OnLateUpdate() {}  // for those that ask for it
    virtual void OnRelease() {}
    // Only managers themselves call these.
    virtual void OnGUI() {}
    virtual void OnDrawGizmos() {}
    virtual void OnGameRePlay() {}
    virtual void OnGamePause() {}
    virtual void OnGameQuit() {}
    virtual void OnApplicationQuit() {}

    void Initialize() { isInitialize = Succeeded(OnInitialize(), "Initialize"); }
    void Create() { isCreate = Succeeded(OnCreate(), "Create"); }
    bool IsInitialize() const { return isInitialize; }
    bool IsCreate() const { return isCreate; }
    bool IsUpdate() const { return isUpdate; }
    bool IsFixedUpdate() const { return isFixedUpdate; }
    bool IsLateUpdate() const { return isLateUpdate; }
    std::string ClassName() const;

protected:
    /// Only kept: every manager gets OnUpdate.
    void SetUpdate(bool on) { isUpdate = on; }
    void SetFixedUpdate(bool on) { isFixedUpdate = on; }
    void SetLateUpdate(bool on) { isLateUpdate = on; }

private:
    bool Succeeded(int code, const char* step) const;

    bool isInitialize = false, isCreate = false;
    bool isUpdate = false, isFixedUpdate = false, isLateUpdate = false;
};
