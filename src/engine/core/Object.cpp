/*
 * Ends objects at once or through the frame loop's queue, and keeps the set of adopted ones.
 */
#include "engine/core/Object.h"

#include "engine/core/FrameLoop.h"

#include <limits>

namespace engine {

namespace {
int lastInstanceId = 0;
}

Object::Object() : instanceId_(++lastInstanceId) {}

void Object::RetireThis() {
    if (!Life().Exists()) return; // one of its last hooks has destroyed what it belongs to, and so itself
    ended_ = true;
    base::Retire(this);
}

void Destroy(Ref<Object> object, float delay) {
    if (!object || object->ended_) return;
    FrameLoop& loop = FrameLoop::Get();
    if (delay <= 0) object->doomed_ = true;
    // Minus infinity is due at any game time; a delayed object isn't doomed yet, so look-ups still
    // find it.
    loop.doomed.push_back({object, delay > 0 ? loop.now + delay : -std::numeric_limits<double>::infinity()});
}

void DestroyNow(Ref<Object> object) {
    if (!object || object->ended_) return;
    // Set before End, so that a hook destroying the same object again returns above.
    object->ended_ = true;
    object->End();
}

void Asset::End() {
    Disown(this);
    RetireThis();
}

void Adopt(Object* object) {
    FrameLoop& loop = FrameLoop::Get();
    loop.NeedShutdown();
    loop.adopted.insert(object);
}

void Disown(Object* object) { FrameLoop::Get().adopted.erase(object); }

} // namespace engine
