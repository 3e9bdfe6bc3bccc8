#pragma once

#include "base/ObjectGraph.h"
#include "common/files/SerializableDictionaryEx.h"
#include "logic/support/Debug.h"

#include <functional>

namespace Assets::Scripts::Utility {

/// Base of the records that XmlSaveLoad keeps by their id.
class XmlDataItem {
public:
    virtual ~XmlDataItem() = default;
    /// With copies of everything in it. The object's own class has to be registered.
    std::shared_ptr<XmlDataItem> Clone() const;

    int ID = -1;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
    }
};

/// Objects of registered classes in files, as XML or as stored object graphs. Loading gives none, with a warning in the
/// log, for whatever can't be read.
class XmlSaveLoad {
public:
    template<class T>
    using CheckItem = std::function<bool(const T& item)>;
    template<class T>
    using Items = std::vector<std::shared_ptr<T>>;

    template<class T>
    static void SaveBinary(const std::string& path, const std::shared_ptr<T>& obj) {
        if (obj) Write(path, base::WriteObjectGraph(base::ObjectRef(obj)));
    }
    template<class T>
    static std::shared_ptr<T> LoadBinary(const std::string& xmlname) {
        std::shared_ptr<T> obj;
        Try([&] { obj = base::ReadObjectGraphAs<T>(Read(xmlname)); });
        return obj;
    }

    template<class T>
    static void SaveXml(const std::string& xmlname, const std::shared_ptr<T>& obj) {
        if (obj) SaveElement(xmlname, [&](pugi::xml_node root) { WriteRoot(root, obj); });
    }
    template<class T>
    static std::shared_ptr<T> LoadXml(const std::string& xmlname) {
        std::shared_ptr<T> obj;
        Try([&] { ReadRoot(LoadElement(xmlname)->first_child(), obj); });
        return obj;
    }

    /// Adds the items to those in the file, in place of older ones with the same id; nothing when the check refuses
    /// one of them.
    template<class T>
    static void SaveXmlList(const std::string& xmlname, const Items<T>& obj, const CheckItem<T>& checkItem) {
        for (const auto& item : obj)
            if (checkItem && !checkItem(*item)) return ClientLogic::Debug::LogWarning("Not check ", item->ID);
        auto stored = LoadXml<ById<T>>(xmlname);
        if (!stored) stored = std::make_shared<ById<T>>();
        for (const auto& item : obj) stored->Set(item->ID, item);
        SaveXml(xmlname, stored);
    }
    template<class T>
    static void LoadXmlList(const std::string& xmlname, Items<T>& obj) {
        obj.clear();
        if (const auto stored = LoadXml<ById<T>>(xmlname))
            for (const auto& [id, item] : *stored) obj.push_back(item);
    }
    /// The first item of each id.
    template<class T>
    static base::OrderedMap<int, std::shared_ptr<T>> ConvertTo(const Items<T>& obj) {
        base::OrderedMap<int, std::shared_ptr<T>> byId;
        for (const auto& item : obj)
            if (!byId.TryAdd(item->ID, item)) ClientLogic::Debug::LogWarning("Warning ", item->ID);
        return byId;
    }

private:
    template<class T>
    using ById = SerializableDictionaryEx<int, std::shared_ptr<T>>;

    static void Write(const std::string& path, std::string_view content);
    static std::string Read(const std::string& path);
    static void Try(const std::function<void()>& load);
    static void SaveElement(const std::string& path, const std::function<void(pugi::xml_node)>& write);
    static std::unique_ptr<pugi::xml_document> LoadElement(const std::string& path);

    template<class T>
    static void WriteRoot(pugi::xml_node document, const std::shared_ptr<T>& obj) {
        if constexpr (requires { obj->WriteXml(document); }) {
            obj->WriteXml(document.append_child("dictionary"));
        } else {
            const base::TypeInfo& type = base::TypeOf<std::shared_ptr<T>>();
            ::Utility::WriteXml(document.append_child(::Utility::XmlNameOf(type).c_str()), type, &obj);
        }
    }
    template<class T>
    static void ReadRoot(pugi::xml_node root, std::shared_ptr<T>& obj) {
        if constexpr (requires { obj->ReadXml(root); }) {
            auto dictionary = std::make_shared<T>();
            dictionary->ReadXml(root);
            obj = dictionary;
        } else {
            ::Utility::ReadXml(root, base::TypeOf<std::shared_ptr<T>>(), &obj);
        }
    }
};

} // namespace Assets::Scripts::Utility
