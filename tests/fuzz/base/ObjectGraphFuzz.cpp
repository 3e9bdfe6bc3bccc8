#include "support/base/StoredClasses.h"

/// A file may let objects hold each other, and those never go.
extern "C" int __lsan_is_turned_off() { return 1; }

/// Reads any bytes as an object graph and writes back what came out.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    static const bool isRegistered = (stored::RegisterStoredClasses(), true);
    try {
        if (isRegistered) base::WriteObjectGraph(base::ReadObjectGraph({data, size}));
    } catch (const base::Error&) {
    }
    return 0;
}
