#include "support/base/StoredClasses.h"

/// Reads any bytes as an object graph and writes back what came out. Objects that hold each other never go: run it with
/// -detect_leaks=0.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    static const bool isRegistered = (stored::RegisterStoredClasses(), true);
    try {
        if (isRegistered) base::WriteObjectGraph(base::ReadObjectGraph({data, size}));
    } catch (const base::Error&) {
    }
    return 0;
}
