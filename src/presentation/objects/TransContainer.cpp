#include "presentation/objects/TransContainer.h"

#include "base/Statics.h"
#include "common/pools/GeneralPool.h"

namespace Engine {

namespace {
Common::GeneralPool<TransContainer>& Pool() {
    static base::StaticSlot<Common::GeneralPool<TransContainer>, base::ResetStage::Presentation> pool;
    return pool.Get(50);
}
} // namespace

std::unique_ptr<TransContainer> TransContainer::Creat() { return Pool().Create(); }
void TransContainer::Recycle(std::unique_ptr<TransContainer>& trans) { Pool().Release(std::move(trans)); }

} // namespace Engine
