#pragma once

#include "base/ClassRegistry.h"
#include "base/Statics.h"
#include "common/objects/BaseKemoBehaviour.h"
#include "engine/core/Node.h"
#include "logic/support/Debug.h"

namespace Common {

/// Gives a component class one instance: the one that stands in the scenes, or else a new one on a node of its own that
/// survives scene loads. Once any component of the class was destroyed, which happens when the program quits, there is
/// no instance any more.
template<class T, bool IsFindLogged = false>
class SingletonKemo : public Com::Base::BaseKemoBehaviour {
public:
    static base::Ref<T> Instance();

    /// A class that overrides this hook calls it.
    void OnDestroyed() override { state_.Get().applicationIsQuitting = true; }

private:
    struct State {
        base::Ref<T> instance;
        bool applicationIsQuitting = false;
    };
    static inline base::StaticSlot<State, base::ResetStage::Base> state_;
};

template<class T, bool IsFindLogged>
base::Ref<T> SingletonKemo<T, IsFindLogged>::Instance() {
    State& state = state_.Get();
    if (state.applicationIsQuitting) {
        ClientLogic::Debug::LogWarning("[Singleton] Instance '", base::ClassRegistry::NameOf(typeid(T)),
                                       "' already destroyed on application quit. Won't create again - returning null.");
        return nullptr;
    }
    if (state.instance) return state.instance;

    const auto present = engine::Node::FindAll<T>();
    if (present.size() > 1)
        ClientLogic::Debug::LogWarning("[Singleton] Something went really wrong  - there should never be more than 1 "
                                       "singleton! Reopenning the scene might fix it.");
    else if (IsFindLogged && !present.empty())
        ClientLogic::Debug::Log("[Singleton] Using instance already created: ", present.front()->Name());
    if (!present.empty()) return state.instance = present.front();

    engine::Node* node = engine::Node::Create(base::ClassRegistry::NameOf(typeid(T)) + "(Singleton)");
    node->KeepAcrossSceneLoads();
    return state.instance = node->Add<T>();
}

} // namespace Common

namespace Com::Base {

template<class T>
using BaseSingletonKemo = Common::SingletonKemo<T, true>;

} // namespace Com::Base
