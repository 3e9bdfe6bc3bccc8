/*
 * Draws event arguments from one shared pool and takes them back there after use. The overloads
 * with a value go through the one that sets just the type, then fill the single field that matches
 * the value's kind.
 */
#include "common/objects/EventParam.h"

#include "base/Statics.h"
#include "common/pools/GeneralPool.h"

namespace Com::Event {

namespace {
Common::GeneralPool<EventParam>& Event_Pool() {
    static base::StaticSlot<Common::GeneralPool<EventParam>, base::ResetStage::World> pool;
    return pool.Get(10);
}
} // namespace

std::unique_ptr<EventParam> EventParam::Creat(int type) {
    auto param = Event_Pool().Create();
    param->m_EventType = type;
    return param;
}

std::unique_ptr<EventParam> EventParam::Creat(int type, base::ObjectRef par) {
    auto param = Creat(type);
    param->ObjectParam = std::move(par);
    return param;
}

std::unique_ptr<EventParam> EventParam::Creat(int type, int par) {
    auto param = Creat(type);
    param->IntParam = par;
    return param;
}

// A double fits this overload no better than the int one and won't compile, so pass 1.5f, not 1.5.
std::unique_ptr<EventParam> EventParam::Creat(int type, float par) {
    auto param = Creat(type);
    param->FloatParam = par;
    return param;
}

void EventParam::Recycle(std::unique_ptr<EventParam> param) { Event_Pool().Release(std::move(param)); }

} // namespace Com::Event
