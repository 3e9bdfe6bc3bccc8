#pragma once

#include "engine/assets/TreeFile.h"

#include <gtest/gtest.h>

namespace engine {

/// The template as its file gives it back. That has to be written alike.
inline const Node& ReadBack(const Node& original) {
    const Node* const root = &original;
    const Json json = WriteTrees({&root, 1});
    TreeReader reader([](const std::string&, const base::ClassInfo*) { return nullptr; });
    reader.Add(json[0]);
    const Node* const read = reader.Finish()[0];
    EXPECT_EQ(WriteTrees({&read, 1}).dump(), json.dump());
    return *read;
}

} // namespace engine
