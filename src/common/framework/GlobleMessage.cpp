/*
 * Delivers messages to the handlers of their type inside the sender's call. The constructor fixes
 * which class of arguments a type carries, and CreatArgs asks that table through IsArgsType before
 * it takes anything from the pool. Send picks the handlers by the type stored in the arguments,
 * then gives the arguments back.
 */
#include "common/framework/GlobleMessage.h"

#include "logic/support/Debug.h"

ArgsCreator::ArgsCreator() {
    using enum GlobleMSGType;
    for (const auto type :
         {RoleBorn, RoleDie, PlayerCreated, PlayerBaseInfoUpdate, PlayerDetailInfoUpdate, PlayerUpdate})
        argsTypeCollection[static_cast<std::size_t>(type)] = &typeid(ArgsRole);
    for (const auto type : {SceneLoad, SceneLoadEnd})
        argsTypeCollection[static_cast<std::size_t>(type)] = &typeid(ArgsSceneLoad);
}

bool ArgsCreator::IsArgsType(GlobleMSGType type, const std::type_info& args) const {
    // PlayerEnterPortal has no entry in the table, so its null pointer refuses any class and
    // CreatArgs gives null for it.
    const std::type_info* expected = base::At(argsTypeCollection, type);
    if (expected && *expected == args) return true;
    ClientLogic::Debug::LogError("args type error");
    return false;
}

void GlobleMessage::Register(GlobleMSGType type, MessageHandle handle) {
    base::At(center, type).Add(std::move(handle));
}

void GlobleMessage::Remove(GlobleMSGType type, const MessageHandle& handle) { base::At(center, type).Remove(handle); }

void GlobleMessage::Send(const base::ObjectRef& sender, std::unique_ptr<MSGArgs> args) {
    base::At(center, base::Deref(args).ArgsType()).Raise(sender, *args);
    // Only after Raise, because the handlers work on a reference to these arguments.
    argsCreator.DestroyArgs(std::move(args));
}
