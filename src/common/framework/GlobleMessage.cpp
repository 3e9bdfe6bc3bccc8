#include "common/framework/GlobleMessage.h"

#include "base/Log.h"
#include "logic/support/Debug.h"

#include <algorithm>

ArgsCreator::ArgsCreator() {
    using enum GlobleMSGType;
    for (const auto type :
         {RoleBorn, RoleDie, PlayerCreated, PlayerBaseInfoUpdate, PlayerDetailInfoUpdate, PlayerUpdate})
        argsTypeCollection[static_cast<std::size_t>(type)] = &typeid(ArgsRole);
    for (const auto type : {SceneLoad, SceneLoadEnd})
        argsTypeCollection[static_cast<std::size_t>(type)] = &typeid(ArgsSceneLoad);
}

bool ArgsCreator::IsArgsType(GlobleMSGType type, const std::type_info& args) const {
    const std::type_info* expected = base::At(argsTypeCollection, type);
    if (expected && *expected == args) return true;
    ClientLogic::Debug::LogError("args type error");
    return false;
}

void GlobleMessage::Register(GlobleMSGType type, MessageHandle handle) {
    base::At(center, type).push_back(std::move(handle));
}

void GlobleMessage::Remove(GlobleMSGType type, const MessageHandle& handle) {
    auto& handles = base::At(center, type);
    const auto found = std::find(handles.begin(), handles.end(), handle);
    if (found != handles.end()) handles.erase(found);
}

void GlobleMessage::Send(const base::ObjectRef& sender, std::unique_ptr<MSGArgs> args) {
    const auto& handles = base::At(center, base::Deref(args).ArgsType()); // may change during the calls
    for (std::size_t i = 0; i < handles.size(); ++i) {
        const MessageHandle handle = handles[i];
        base::Guard("message", [&] { handle(sender, *args); });
    }
    argsCreator.DestroyArgs(std::move(args));
}
