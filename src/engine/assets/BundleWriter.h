#pragma once

#include "engine/core/Node.h"

#include <initializer_list>
#include <string>
#include <vector>

namespace engine {

/// Writes bundles in the form that Bundle reads, in order of the calls.
class BundleWriter {
public:
    /// Any entry with its full name: a text, or an asset file written by hand (or damaged on purpose).
    BundleWriter& File(std::string name, std::string content);
    /// An asset of a registered class, or a node as template, under its name. References to other assets become their
    /// names.
    BundleWriter& Add(const Object& asset);
    /// Adds the asset under a path of its own: "UI/Default/Panel/Login".
    BundleWriter& Add(const Object& asset, const std::string& path);
    BundleWriter& Scene(const std::string& name, std::initializer_list<const Node*> nodes);
    /// What is loaded from it later takes so many frames.
    BundleWriter& Slow(int frames);

    std::string Bytes() const;

private:
    std::vector<std::pair<std::string, std::string>> files_;
    int frames_ = 1;
};

} // namespace engine
