/*
 * Lends containers from one static pool that all callers share, and takes them back by moving the
 * caller's pointer into it, which ends the caller's ownership.
 */
#include "presentation/objects/TransContainer.h"

#include "base/Statics.h"
#include "common/pools/GeneralPool.h"

namespace Engine {

namespace {
Common::GeneralPool<TransContainer>& Containers() {
    static base::StaticSlot<Common::GeneralPool<TransContainer>, base::ResetStage::Presentation> pool;
    return pool.Get(50);
}
} // namespace

std::unique_ptr<TransContainer> TransContainer::Creat() { return Containers().Create(); }
void TransContainer::Recycle(std::unique_ptr<TransContainer>& trans) { Containers().Release(std::move(trans)); }

} // namespace Engine
