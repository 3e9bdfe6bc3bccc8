#pragma once

#include "base/Files.h"
#include "base/OrderedMap.h"
#include "base/Variant.h"

namespace engine {

/// The player's key-value store, kept in one file of the private storage. Changes are written at the end of the frame;
/// without a private storage they last as long as the program. A value read as another kind counts as absent.
class Preferences {
public:
    static Preferences& Get();

    bool Has(std::string_view key) const { return values_.Contains(key); }
    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetText(std::string_view key, std::string_view fallback = {}) const;
    void SetInt(std::string_view key, int value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetText(std::string_view key, std::string_view value) { Set(key, value); }
    void Delete(std::string_view key);
    void DeleteAll();

    Preferences();
    ~Preferences();

private:
    void Set(std::string_view key, base::Variant value);
    void Load();
    void Save();

    base::OrderedMap<std::string, base::Variant> values_;
    base::Path file_;
    bool changed_ = false;
    bool failed_ = false; // the last writing; it is tried again with the next change, and at the end
};

} // namespace engine
