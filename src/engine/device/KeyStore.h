#pragma once

#include <string>

namespace engine {

/// The device's protected store: it keeps one key of 32 random bytes for this installation. Here that is a file of the
/// private storage that only its owner may read; without a private storage the key lasts as long as the program.
class KeyStore {
public:
    /// Made when it is first asked for. Never log or send it.
    static const std::string& InstallationKey();
};

} // namespace engine
