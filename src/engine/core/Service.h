#pragma once

#include "base/Statics.h"
#include "engine/core/Node.h"

namespace engine {

/// The one component of a class that serves the whole program, made on first use on a node that survives scene loads.
template<class T>
T& Service(const char* nodeName) {
    static base::StaticSlot<Ref<T>, base::ResetStage::Engine> slot;
    Ref<T>& service = slot.Get();
    if (!service) {
        Node* node = Node::Create(nodeName);
        node->KeepAcrossSceneLoads();
        service = node->Add<T>();
    }
    return *service;
}

} // namespace engine
