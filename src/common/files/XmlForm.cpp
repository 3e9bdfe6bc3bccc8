/*
 * Writes and reads values as XML by walking their type descriptions instead of having code for
 * each class. WriteXml and ReadXml switch on the kind of type and call each other again for
 * fields, list elements and mapped values. Both take an element that exists already and fill or
 * read its inside, while XmlNameOf supplies the names of nested elements, so the two directions
 * must agree on it. What has no form throws InvalidOperation, and text that doesn't fit throws
 * FormatError.
 */
#include "common/files/XmlForm.h"

#include "base/Numbers.h"

namespace Utility {

namespace {

using base::FormatError;
using base::TypeInfo;
using base::TypeKind;
using base::Variant;

[[noreturn]] void ThrowNoForm(const TypeInfo& type) {
    throw base::InvalidOperation("a " + XmlNameOf(type) + " has no form in XML");
}

/// The class of an object that is no null pointer.
const base::ClassInfo& ClassOfObject(const base::ObjectRef& object) {
    return base::Deref(object.Type(), "the class is not registered");
}

// For elements that must be there; ReadFields looks up its members itself, because they may be
// absent.
pugi::xml_node Child(pugi::xml_node parent, const std::string& name) {
    const pugi::xml_node child = parent.child(name.c_str());
    if (!child) throw FormatError(std::string(parent.name()) + " has no " + name);
    return child;
}

void WriteElement(pugi::xml_node parent, const TypeInfo& type, const void* value) {
    WriteXml(parent.append_child(XmlNameOf(type).c_str()), type, value);
}
void ReadElement(pugi::xml_node parent, const TypeInfo& type, void* value) {
    ReadXml(Child(parent, XmlNameOf(type)), type, value);
}

void WriteFields(pugi::xml_node element, const std::vector<base::FieldInfo>& fields, const void* object) {
    for (const base::FieldInfo& field : fields)
        if (field.stored) WriteXml(element.append_child(field.name.c_str()), *field.type, field.In(object));
}
// A field without an element keeps the value that the object was made with, and elements that
// match no field are passed over.
void ReadFields(pugi::xml_node element, const std::vector<base::FieldInfo>& fields, void* object) {
    for (const base::FieldInfo& field : fields)
        if (const pugi::xml_node member = element.child(field.name.c_str()); member && field.stored)
            ReadXml(member, *field.type, field.In(object));
}

// Enumerations come first, because they are read by name and not by the number kind beneath them.
// The smaller integers share the signed 64-bit parser at the end; UInt64 has its own, since values
// above 9223372036854775807 don't fit there.
Variant ReadValue(const TypeInfo& type, const std::string& text) {
    const auto check = [&](const auto& value) -> Variant {
        if (!value) throw FormatError("'" + text + "' is no " + XmlNameOf(type));
        return *value;
    };
    if (type.enumeration) return check(type.enumeration->Parse(text));
    switch (type.value) {
    case Variant::Kind::Text:
        return text;
    case Variant::Kind::Bool:
        return check(base::ParseBool(text));
    case Variant::Kind::Float:
    case Variant::Kind::Double:
        return check(base::ParseDouble(text));
    case Variant::Kind::UInt64:
        return check(base::ParseUInt64(text));
    case Variant::Kind::None:
    case Variant::Kind::Vector:
        ThrowNoForm(type);
    default:
        return check(base::ParseInt64(text));
    }
}

} // namespace

std::string XmlNameOf(const TypeInfo& type) {
    // Indexed by the number of Variant::Kind, so the order must follow that enumeration. A kind
    // put in the middle there needs its name at the same place here.
    static constexpr const char* names[] = {"anyType", "boolean",     "byte", "unsignedByte", "short", "unsignedShort",
                                            "int",     "unsignedInt", "long", "unsignedLong", "float", "double",
                                            "string",  "vector",      "list", "object"};
    switch (type.kind) {
    case TypeKind::Value:
        return std::string(type.enumeration ? type.enumeration->Name() : names[static_cast<int>(type.value)]);
    case TypeKind::Struct:
    case TypeKind::Object:
        return base::Deref(type.objectClass(), "the class is not registered").ShortName();
    case TypeKind::List:
        // Nested lists repeat the prefix: a list of lists of int is "ArrayOfArrayOfint".
        return "ArrayOf" + XmlNameOf(type.element());
    case TypeKind::Map:
        return "dictionary";
    default:
        return "value";
    }
}

void WriteXml(pugi::xml_node element, const TypeInfo& type, const void* value) {
    switch (type.kind) {
    case TypeKind::Value: {
        const Variant held = type.get(value);
        if (type.value == Variant::Kind::None || type.value == Variant::Kind::Vector) ThrowNoForm(type);
        std::string text = type.enumeration ? type.enumeration->Print(held.ToInt64()) : held.PrintExactly();
        // Replaces the general printing for truth values with the lower-case words of XML.
        if (type.value == Variant::Kind::Bool) text = held.ToBool() ? "true" : "false";
        element.text().set(text.c_str());
        return;
    }
    case TypeKind::Struct:
        return WriteFields(element, type.fields(), value);
    case TypeKind::Object: {
        const Variant held = type.get(value);
        if (held.IsNone() || !held.ToObject()) {
            // The caller has appended the element before it could know that there is no object, so
            // it is taken out again here. In a list of three with an empty one in the middle, two
            // elements are left.
            element.parent().remove_child(element); // an absent object is an absent element
            return;
        }
        return WriteFields(element, ClassOfObject(held.ToObject()).Fields(), held.ToObject().Get());
    }
    case TypeKind::List:
        // A list that gives no access by index can be neither written nor read.
        if (!type.at) ThrowNoForm(type);
        for (std::size_t i = 0; i < type.count(value); ++i)
            WriteElement(element, type.element(), type.at(const_cast<void*>(value), i));
        return;
    case TypeKind::Map:
        // Key and value each get an element named after their type within their own. For the
        // number 7 mapped to the text "a", "item" holds "key" with an "int" of 7 and "value" with
        // a "string" of a.
        type.each(value, [&](const Variant& key, const void* mapped) {
            pugi::xml_node item = element.append_child("item");
            item.append_child("key").append_child(XmlNameOf(type.key()).c_str()).text().set(key.PrintExactly().c_str());
            WriteElement(item.append_child("value"), type.element(), mapped);
        });
        return;
    default:
        ThrowNoForm(type);
    }
}

void ReadXml(pugi::xml_node element, const TypeInfo& type, void* value) {
    switch (type.kind) {
    case TypeKind::Value:
        return type.set(value, ReadValue(type, element.text().get()));
    case TypeKind::Struct:
        return ReadFields(element, type.fields(), value);
    case TypeKind::Object: {
        // The element doesn't name a class, so the declared type decides which one is made.
        const base::ClassInfo& objectClass = base::Deref(type.objectClass(), "the class is not registered");
        const std::shared_ptr<void> object = objectClass.Create();
        ReadFields(element, objectClass.Fields(), object.get());
        // Set only after all fields are read: when one of them throws, the old object stays in
        // place. The shared pointer goes along as the owner, so the new object outlives this call.
        return type.set(value, base::ObjectRef(object.get(), &objectClass, {}, object));
    }
    case TypeKind::List: {
        if (!type.at) ThrowNoForm(type);
        const std::string name = XmlNameOf(type.element());
        // Only children with the name of the element type count; others are passed over.
        const auto children = element.children(name.c_str());
        // The places must exist before the loop, which reads each child straight into its own.
        type.resize(value, static_cast<std::size_t>(std::distance(children.begin(), children.end())));
        std::size_t index = 0;
        for (const pugi::xml_node child : children) ReadXml(child, type.element(), type.at(value, index++));
        return;
    }
    case TypeKind::Map:
        for (const pugi::xml_node item : element.children()) {
            if (std::string_view(item.name()) != "item") throw FormatError(std::string("unexpected ") + item.name());
            const pugi::xml_node key = Child(Child(item, "key"), XmlNameOf(type.key()));
            // A count that doesn't grow shows that the key was there. The map is not cleared
            // first, so keys it held before the reading clash as well.
            const std::size_t before = type.count(value);
            void* mapped = type.insert(value, ReadValue(type.key(), key.text().get()));
            if (type.count(value) == before)
                throw FormatError(std::string("the key is there twice: ") + key.text().get());
            // The value is read straight into the place that insert gave for the key.
            ReadElement(Child(item, "value"), type.element(), mapped);
        }
        return;
    default:
        ThrowNoForm(type);
    }
}

} // namespace Utility
