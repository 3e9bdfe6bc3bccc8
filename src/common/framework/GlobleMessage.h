#pragma once

#include "base/ClassRegistry.h"
#include "base/Delegate.h"
#include "base/Enums.h"
#include "common/objects/Singleton.h"
#include "common/pools/AbstractPool.h"

#include <array>

class Role;

#define GLOBLE_MSG_TYPES(X)                                                                                            \
    X(RoleBorn, 0)                                                                                                     \
    X(RoleDie, 1)                                                                                                      \
    X(SceneLoad, 2)                                                                                                    \
    X(SceneLoadEnd, 3)                                                                                                 \
    X(PlayerCreated, 4)                                                                                                \
    X(PlayerBaseInfoUpdate, 5)                                                                                         \
    X(PlayerDetailInfoUpdate, 6)                                                                                       \
    X(PlayerUpdate, 7)                                                                                                 \
    X(PlayerEnterPortal, 8)                                                                                            \
    X(Max, 9)
BASE_ENUM(GlobleMSGType, int, GLOBLE_MSG_TYPES)

enum class SCENE_LOAD_STATE { ENTER = 0, EXIT = 1 };

/// What a message tells. It goes back to its pool after the last handler: nobody keeps it.
class MSGArgs : public Common::IPoolObject {
public:
    GlobleMSGType ArgsType() const { return argsType; }
    void SetArgsType(GlobleMSGType type) { argsType = type; }
    /// Whether the arguments wait in their pool.
    bool Free() const { return free; }

    void Spwan() final { free = false; }
    void Recycle() final { Release(); }
    void Release() final {
        Clear();
        free = true;
    }

protected:
    virtual void Clear() {}

private:
    GlobleMSGType argsType = GlobleMSGType::RoleBorn;
    bool free = false;
};

class ArgsRole final : public MSGArgs {
public:
    const base::Ref<Role>& SourceRole() const { return role; }
    void SetData(base::Ref<Role> newRole) { role = newRole; }

private:
    void Clear() override { role = nullptr; }
    base::Ref<Role> role;
};

class ArgsSceneLoad final : public MSGArgs {
public:
    SCENE_LOAD_STATE State() const { return state; }
    /// The player leaves and enters the same map, for another of its lines: whatever is in use there stays so.
    bool IsLineChange() const { return isLineChange; }
    bool LeavesMap() const { return state == SCENE_LOAD_STATE::EXIT && !isLineChange; }
    void SetData(SCENE_LOAD_STATE newState, bool isOtherLine = false) {
        state = newState;
        isLineChange = isOtherLine;
    }

private:
    SCENE_LOAD_STATE state = SCENE_LOAD_STATE::ENTER;
    bool isLineChange = false;
};

/// Takes the arguments of each type of message from one pool.
class ArgsCreator {
public:
    ArgsCreator();

    /// Null, with an error in the log, when messages of the type have arguments of another class.
    template<class T>
    std::unique_ptr<T> CreatArgs(GlobleMSGType type) {
        if (!IsArgsType(type, typeid(T))) return nullptr;
        auto args = pool.Create<T>();
        args->SetArgsType(type);
        return args;
    }
    void DestroyArgs(std::unique_ptr<MSGArgs> args) { pool.ReleaseT(std::move(args)); }

private:
    static constexpr auto Count = static_cast<std::size_t>(GlobleMSGType::Max);
    bool IsArgsType(GlobleMSGType type, const std::type_info& args) const;

    std::array<const std::type_info*, Count> argsTypeCollection{};
    Common::AbstractPool pool;
};

/// The messages of the local world that arrive inside the sender's call: roles born and dead, scenes entered and left.
///
///     auto& messages = Man::Message();
///     auto args = messages.argsCreator.CreatArgs<ArgsRole>(GlobleMSGType::RoleDie);
///     args->SetData(role);
///     messages.Send(base::ObjectRef(role), std::move(args));
class GlobleMessage : public Common::Singleton<GlobleMessage> {
public:
    using MessageHandle = base::Delegate<void(const base::ObjectRef& sender, MSGArgs& args)>;

    /// One that was registered twice is called twice.
    void Register(GlobleMSGType type, MessageHandle handle);
    void Remove(GlobleMSGType type, const MessageHandle& handle);
    /// Handlers that are added meanwhile are called, too.
    void Send(const base::ObjectRef& sender, std::unique_ptr<MSGArgs> args);

    ArgsCreator argsCreator;

private:
    std::array<base::EventList<const base::ObjectRef&, MSGArgs&>, static_cast<std::size_t>(GlobleMSGType::Max)> center;
};
