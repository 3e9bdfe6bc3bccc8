#include "resources/storage/ResourceHost.h"

#include "base/Statics.h"

namespace {

struct Slot {
    std::unique_ptr<ResourceHost> host = std::make_unique<ResourceHost>();
};
base::StaticSlot<Slot, base::ResetStage::Base> slot;

} // namespace

ResourceHost& ResourceHost::Get() { return *slot.Get().host; }
void ResourceHost::Set(std::unique_ptr<ResourceHost> host) { slot.Get().host = std::move(host); }
