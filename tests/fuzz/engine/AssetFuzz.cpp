#include "BundleListing.h"
#include "base/Statics.h"
#include "engine/assets/Scenes.h"

/// Reads all that a sound archive with any contents holds: assets of every class, templates and scenes.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    using namespace engine;
    const auto attempt = [](const auto& read) {
        try {
            read();
        } catch (const base::Error&) {
        }
    };
    if (Bundle* bundle = listing::Open({data, size}))
        for (const std::string& name : bundle->AssetNames()) {
            attempt([&] { bundle->Load<Object>(name); });
            if (bundle->IsSceneBundle()) attempt([&] { Scenes::Load(name); });
        }
    base::Statics::Reset();
    return 0;
}
