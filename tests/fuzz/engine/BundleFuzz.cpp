#include "base/Log.h"
#include "engine/assets/Bundle.h"
#include "engine/core/Instantiate.h"
#include "support/engine/TemplateClasses.h"

/// Opens any bytes as a bundle, loads all that is in it and copies its templates.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    using namespace engine;
    static const bool isReady = [] {
        templates::RegisterTemplateClasses();
        base::Log::SetEnabled(base::LogType::Warning, false);
        return true;
    }();
    Bundle* bundle = isReady ? Bundle::Open(std::string(data, size)) : nullptr;
    if (!bundle) return 0;
    try {
        for (const Object* object : bundle->LoadAll())
            if (const auto* source = dynamic_cast<const Node*>(object)) DestroyNow(Instantiate(*source));
    } catch (const base::Error&) {
    }
    bundle->Unload(true);
    base::FreeRetired();
    return 0;
}
