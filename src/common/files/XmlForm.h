#pragma once

#include "base/ClassRegistry.h"

#include <pugixml.hpp>
#include <string>

namespace Utility {

// Values as XML: an element with the name of its type ("int", "string", "Item") holds a text, the described members as
// elements, the elements of a list, or for each pair of a map an "item" with a "key" and a "value".

std::string XmlNameOf(const base::TypeInfo& type);
void WriteXml(pugi::xml_node element, const base::TypeInfo& type, const void* value);
/// FormatError for an element of another form. Members without an element keep what their class gives them.
void ReadXml(pugi::xml_node element, const base::TypeInfo& type, void* value);

} // namespace Utility
