#pragma once

#include "base/OrderedMap.h"
#include "common/files/XmlForm.h"

/// A dictionary with an XML form of its own: an element "item" with "key" and "value" for each pair.
template<class TKey, class TValue>
class SerializableDictionaryEx : public base::OrderedMap<TKey, TValue> {
public:
    using Dictionary = base::OrderedMap<TKey, TValue>;
    using Dictionary::Dictionary;

    /// Adds the pairs that stand in the element. FormatError for another form and for a key that is there already; the
    /// pairs before it stay.
    void ReadXml(pugi::xml_node reader) {
        Utility::ReadXml(reader, base::TypeOf<Dictionary>(), static_cast<Dictionary*>(this));
    }
    void WriteXml(pugi::xml_node writer) const {
        Utility::WriteXml(writer, base::TypeOf<Dictionary>(), static_cast<const Dictionary*>(this));
    }
};
