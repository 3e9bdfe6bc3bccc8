/*
 * Builds the managers of the local simulation and passes the frame hooks on to them. The
 * constructor subscribes to KemoUpdate, but the hooks find only empty slots until OnInitialize has
 * filled `Managers`. All hooks go through ForEach, which skips empty slots and catches what a
 * manager throws, so the others still get their call.
 */
#include "common/framework/Framework.h"

#include "base/Log.h"
#include "common/framework/TimeController.h"
#include "common/objects/NewObject.h"
#include "common/time/KemoUpdate.h"
#include "logic/support/Debug.h"

Framework::Framework() : FindClass(&base::ClassRegistry::Find) {
    KemoUpdate::Creat({this, &Framework::Update}, "Framework", {this, &Framework::LateUpdate},
                      {this, &Framework::FixedUpdate}, {this, &Framework::OnRelease}, FramePriority::LocalWorld);
}

LogicObject* Framework::Manager(ManagerType type) const {
    const auto index = static_cast<std::size_t>(type);
    return index < Managers.size() ? Managers[index].get() : nullptr;
}

template<class F>
void Framework::ForEach(F&& call) {
    if (isReleased) return;
    for (const auto& manager : Managers) {
        if (!manager) continue;
        try {
            call(*manager);
        } catch (...) {
            base::LogCaughtException(manager->ClassName().c_str());
        }
    }
}

void Framework::OnInitialize() {
    if (std::exchange(isInited, true)) return;
    // Starts at 1, so slot 0 stays empty and Manager returns null for it.
    for (int i = 1; i < static_cast<int>(ManagerType::Max); ++i) {
        const std::string_view name = base::EnumOf<ManagerType>().NameOf(i);
        auto manager = Common::NewObject<LogicObject>(FindClass(name));
        if (!manager) {
            ClientLogic::Debug::LogErrorFormat("Framework OnInitialize failed : {0} is failed!", name);
            continue;
        }
        base::Guard(name.data(), [&] { manager->Initialize(); });
        // Stored only after Initialize, so during its own Initialize a manager can look up those
        // of lower types, but not itself or later ones.
        base::At(Managers, i) = std::move(manager);
    }
    OnCreate();
}

void Framework::OnCreate() {
    ForEach([](LogicObject& manager) { manager.Create(); });
    TimeController::Instance().Register();
}

void Framework::Update() {
    ForEach([](LogicObject& manager) { manager.OnUpdate(); });
}
void Framework::FixedUpdate() {
    ForEach([](LogicObject& manager) {
        if (manager.IsFixedUpdate()) manager.OnFixedUpdate();
    });
}
void Framework::LateUpdate() {
    ForEach([](LogicObject& manager) {
        if (manager.IsLateUpdate()) manager.OnLateUpdate();
    });
}
void Framework::OnRelease() {
    ForEach([](LogicObject& manager) { manager.OnRelease(); });
    // Has to follow the loop, since ForEach does nothing once the flag is set.
    isReleased = true;
}
