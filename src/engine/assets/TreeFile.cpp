/*
 * Turns json into trees of template nodes and such trees back into json. Reading takes two steps:
 * Add builds nodes and components and notes their ids, then Finish fills the fields, when every id
 * is known and a reference may point forward. Writing also passes over the trees twice, first to
 * number the objects and then to write them. Until Finish hands the roots over, the reader owns
 * them.
 */
#include "engine/assets/TreeFile.h"

#include "engine/core/Layers.h"
#include "engine/core/RectTransform.h"

namespace engine {

using base::FormatError;

namespace {

template<class T>
T Read(const JsonReader& reader, const Json& value) {
    T result{};
    reader.Read(base::TypeOf<T>(), &result, value);
    return result;
}

} // namespace

TreeReader::~TreeReader() {
    // Empty after a Finish that succeeded. When Add or Finish throws, the half-built trees are
    // still listed and go here.
    for (Node* root : roots_) DestroyNow(root);
}

Node* TreeReader::Add(const Json& json) {
    // Listed before it is read, so that a throw from ReadNode leaves it to the destructor.
    Node* root = roots_.emplace_back(Node::CreateTemplate(""));
    ReadNode(json, *root);
    return root;
}

void TreeReader::Name(const Json& json, Object* object) {
    // Nodes and components of all trees added to this reader share one set of ids. emplace keeps
    // the first holder and reports false for the second.
    if (!byId_.emplace(Read<std::string>({}, json), object).second)
        throw FormatError("two objects have the id " + json.dump());
}

void TreeReader::ReadNode(const Json& json, Node& node) {
    if (!json.is_object()) throw FormatError("expected a node");
    const JsonReader plain;
    for (const auto& [key, value] : json.items()) {
        if (key == "name") {
            node.SetName(Read<std::string>(plain, value));
        } else if (key == "id") {
            Name(value, &node);
        } else if (key == "active") {
            node.SetActive(Read<bool>(plain, value));
        } else if (key == "layer") {
            node.SetLayer(static_cast<int>(Read<Layer>(plain, value)));
        } else if (key == "tag") {
            node.SetTag(Read<std::string>(plain, value));
        } else if (key == "position") {
            node.SetLocalPosition(Read<Vec3>(plain, value));
        } else if (key == "rotation") {
            // The number of parts decides: [0, 90, 0] is read as angles, while [0, 0, 0, 1], the
            // form that WriteTrees gives, is taken as it is.
            node.SetLocalRotation(value.size() == 4 ? Read<Quat>(plain, value) : Quat::Euler(Read<Vec3>(plain, value)));
        } else if (key == "scale") {
            node.SetLocalScale(Read<Vec3>(plain, value));
        } else if (key == "components") {
            for (const Json& entry : value) ReadComponent(entry, node);
        } else if (key == "children") {
            // Each child is created under its parent at once, so only the root has to be listed.
            for (const Json& child : value) ReadNode(child, *Node::Create("", &node));
        } else {
            throw FormatError("a node has no member " + key);
        }
    }
}

void TreeReader::ReadComponent(const Json& json, Node& node) {
    if (!json.is_object() || !json.contains("class")) throw FormatError("expected a component with its class");
    const auto name = Read<std::string>({}, json["class"]);
    const base::ClassInfo* type = base::ClassRegistry::Find(name);
    if (!type) throw FormatError((node.Name().empty() ? "" : node.Name() + ": ") + "unknown class " + name);
    Component* component = node.Add(*type);
    if (json.contains("id")) Name(json["id"], component);
    // Fields wait for Finish, since they may name ids that are not read yet. The entry points into
    // the caller's json instead of copying it.
    if (json.contains("fields")) unfilled_.push_back({component, type, &json["fields"]});
}

std::vector<Node*> TreeReader::Finish() {
    // "#hurt" is looked up as "hurt" among the ids; a name without the sign goes to findAsset_
    // together with the wanted type.
    const auto resolve = [this](const std::string& name, const base::ClassInfo* type) -> Object* {
        if (!name.starts_with('#')) return findAsset_(name, type);
        const auto found = byId_.find(name.substr(1));
        if (found == byId_.end()) throw FormatError("nothing has the id " + name);
        return found->second;
    };
    const JsonReader reader{resolve, makeAsset_};
    for (const auto& [component, type, fields] : unfilled_) {
        try {
            // The cast to void* gives the start of the whole object, whatever its bases are, and
            // the fields of the actual class are reckoned from there.
            reader.ReadFields(type->Fields(), dynamic_cast<void*>(component), *fields);
        } catch (const std::exception& error) {
            throw FormatError(component->Name() + ", " + type->ShortName() + ", " + error.what());
        }
    }
    for (Node* root : roots_) RectTransform::PlaceAll(*root);
    // Leaves the list empty, so the destructor no longer touches what the caller now owns.
    return std::exchange(roots_, {});
}

namespace {

// Collect must have seen every tree before the first Write. Otherwise a reference to a later tree
// would be written as an asset name, and ids_.at would throw for an object without a number.
class TreeWriter {
public:
    void Collect(const Node& node) {
        Name(node);
        for (const Component* component : node.Components()) Name(*component);
        for (const Node* child : node.Children()) Collect(*child);
    }

    Json Write(const Node& node) const {
        Json json{{"id", ids_.at(&node)}, {"name", node.Name()}};
        if (!node.ActiveSelf()) json["active"] = false;
        if (node.Layer() != 0) json["layer"] = node.Layer();
        if (!node.Tag().empty()) json["tag"] = node.Tag();
        const Vec3 position = node.LocalPosition(), scale = node.LocalScale();
        const Quat rotation = node.LocalRotation();
        json["position"] = {position.x, position.y, position.z};
        json["rotation"] = {rotation.x, rotation.y, rotation.z, rotation.w};
        json["scale"] = {scale.x, scale.y, scale.z};
        for (const Component* component : node.Components()) json["components"].push_back(Write(*component));
        for (const Node* child : node.Children()) json["children"].push_back(Write(*child));
        return json;
    }

private:
    // Numbers follow the order of collecting: a root with two components gets 0, they get 1 and 2,
    // and its first child gets 3.
    void Name(const Object& object) { ids_.emplace(&object, std::to_string(ids_.size())); }

    Json Write(const Component& component) const {
        // typeid of the reference gives the actual class of the component, not the base it is
        // passed as.
        const base::ClassInfo* type = base::ClassRegistry::OfType(typeid(component));
        if (!type)
            throw base::InvalidOperation(std::string("the class is not registered: ") + typeid(component).name());
        const JsonWriter writer{[this](const Object& object) {
            const auto inside = ids_.find(&object);
            return inside == ids_.end() ? object.Name() : '#' + inside->second;
        }};
        return {{"id", ids_.at(&component)},
                {"class", type->FullName()},
                {"fields", writer.WriteFields(type->Fields(), dynamic_cast<const void*>(&component))}};
    }

    std::unordered_map<const Object*, std::string> ids_;
};

} // namespace

Json WriteTrees(std::span<const Node* const> roots) {
    TreeWriter writer;
    for (const Node* root : roots) writer.Collect(*root);
    Json json = Json::array();
    for (const Node* root : roots) json.push_back(writer.Write(*root));
    return json;
}

} // namespace engine
