#pragma once

#include "engine/core/Object.h"
#include "engine/core/Operation.h"

#include <functional>
#include <memory>

namespace engine {

/// The loading of an asset or a scene, done at the start of a later frame. What goes wrong becomes its error.
class Loading : public Operation {
public:
    /// Null until done, when it failed, and for scenes.
    Object* Result() const { return result_.Get(); }

    static std::shared_ptr<Loading> Start(int frames, std::function<Object*()> work);

private:
    friend class LoadingQueue;
    std::function<Object*()> work_;
    int frame_ = 0;
    Ref<Object> result_;
};

} // namespace engine
