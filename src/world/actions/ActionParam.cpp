/*
 * Lends parameter blocks from one pool shared by all controllers and takes them back.
 */
#include "world/actions/ActionParam.h"

#include "base/Statics.h"
#include "common/pools/GeneralPool.h"

namespace Com::GameAction {

namespace {
Common::GeneralPool<ActionParam>& Pool() {
    static base::StaticSlot<Common::GeneralPool<ActionParam>, base::ResetStage::Presentation> pool;
    return pool.Get(10);
}
} // namespace

std::unique_ptr<ActionParam> ActionParam::Creat() { return Pool().Create(); }
void ActionParam::Recycle(std::unique_ptr<ActionParam>& param) { Pool().Release(std::move(param)); }
void ActionParam::ClearPool() { Pool().Clear(); }

void ActionParam::Reset() {
    // Assigning a fresh value would drop the object too, so it is moved aside and put back.
    base::ObjectRef kept = std::move(ObjectParam);
    *this = {};
    ObjectParam = std::move(kept);
}

} // namespace Com::GameAction
