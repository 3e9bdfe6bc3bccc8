/*
 * Lets plain callbacks take part in the frame by wrapping them in components, each on a node of
 * its own below one shared node, which is made when first needed.
 */
#include "common/time/KemoUpdate.h"

#include "engine/core/Node.h"

engine::Node& KemoUpdate::Top() {
    static base::Ref<engine::Node> top;
    if (!top) {
        top = engine::Node::Create("Controller_Collection");
        top->KeepAcrossSceneLoads();
    }
    return *top;
}

KemoUpdate* KemoUpdate::Creat(CallBack update, std::string name, CallBack OnLate, CallBack OnFixed, CallBack onRelease,
                              FramePriority priority) {
    auto* host = engine::Node::Create(std::move(name), &Top())->Add<KemoUpdate>();
    host->SetPriority(static_cast<std::int16_t>(priority));
    // This must come before the moves below, which take the callbacks out of the parameters tested
    // here.
    host->Wants((update ? EachFrame : 0) | (OnLate ? EachLateFrame : 0) | (OnFixed ? EachFixedStep : 0));
    host->OnUpdate = std::move(update);
    host->OnLateUpdate = std::move(OnLate);
    host->OnFixedUpdate = std::move(OnFixed);
    host->OnRelease = std::move(onRelease);
    return host;
}
