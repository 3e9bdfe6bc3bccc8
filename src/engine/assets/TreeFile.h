#pragma once

#include "engine/assets/Json.h"
#include "engine/core/Node.h"

#include <span>
#include <unordered_map>

namespace engine {

// A node in an asset file; all members but "name" may be left out:
//
//     {"id": "body", "name": "Role", "active": true, "layer": "Player", "tag": "", "position": [0, 0, 0],
//      "rotation": [0, 90, 0], "scale": [1, 1, 1],
//      "components": [{"id": "hurt", "class": "BoxCollider", "fields": {"size": [1, 2, 1]}}],
//      "children": []}
//
// A rotation has three Euler angles or the four parts of a quaternion. Fields name objects of the same file as "#hurt"
// and other assets by their names.

/// Reads trees as templates. What is read together may refer to each other.
class TreeReader {
public:
    /// Throws when there is no such asset.
    using FindAsset = std::function<Object*(const std::string& name, const base::ClassInfo* type)>;
    /// For assets that stand in place.
    using MakeAsset = std::function<Object*(const base::ClassInfo& type)>;
    explicit TreeReader(FindAsset findAsset, MakeAsset makeAsset = {})
        : findAsset_(std::move(findAsset)), makeAsset_(std::move(makeAsset)) {}
    ~TreeReader(); // destroys what Finish has not given away

    /// Gives the root of a tree that Finish completes; the json must stay until then.
    Node* Add(const Json& json);
    /// Fills the components and gives the roots in order.
    std::vector<Node*> Finish();

private:
    void ReadNode(const Json& json, Node& node);
    void ReadComponent(const Json& json, Node& node);
    void Name(const Json& json, Object* object);

    FindAsset findAsset_;
    MakeAsset makeAsset_;
    std::vector<Node*> roots_;
    std::unordered_map<std::string, Object*> byId_;
    struct Unfilled {
        Component* component;
        const base::ClassInfo* type;
        const Json* fields;
    };
    std::vector<Unfilled> unfilled_;
};

/// Writes trees in the same form. References to objects of other trees become the names of assets.
Json WriteTrees(std::span<const Node* const> roots);

} // namespace engine
