#pragma once

#include "base/Text.h"

namespace engine {

/// Names an animator's state or parameter, or a value of a shader ("_Color"), by its text or by the hash of the text,
/// which is what stored data holds. 0 names none.
class NameId {
public:
    constexpr NameId(int id) : id_(id) {}
    NameId(std::string_view name) : id_(name.empty() ? 0 : base::StringHash(name)) {}
    NameId(const std::string& name) : NameId(std::string_view(name)) {}
    NameId(const char* name) : NameId(std::string_view(name)) {}
    constexpr operator int() const { return id_; }

private:
    int id_;
};

} // namespace engine
