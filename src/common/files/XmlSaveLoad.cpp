/*
 * Moves objects between files and memory, leaving the conversion of XML nodes to the header's
 * templates. SaveElement lets a callback fill an empty document, prints it to a string and hands
 * that to Write; LoadElement parses what Read returns. Failures are thrown, and Try, wrapped
 * around loads but not saves, turns them into warnings.
 */
#include "common/files/XmlSaveLoad.h"

#include "base/Files.h"

#include <sstream>

namespace Assets::Scripts::Utility {

namespace {

/// Stops at files that are nested so deeply that reading them could use up the stack.
struct DepthCheck : pugi::xml_tree_walker {
    // Returning false ends the walk and makes traverse return false. The root element has depth 0,
    // so 100 nested levels pass and the next one fails.
    bool for_each(pugi::xml_node&) override { return depth() < 100; }
};

} // namespace

std::shared_ptr<XmlDataItem> XmlDataItem::Clone() const {
    return base::ReadObjectGraphAs<XmlDataItem>(
        base::WriteObjectGraph(base::ObjectRef(const_cast<XmlDataItem*>(this))));
}

void XmlSaveLoad::Write(const std::string& path, std::string_view content) {
    if (!base::WriteFile(path, content)) throw base::InvalidOperation("can't write " + path);
}

std::string XmlSaveLoad::Read(const std::string& path) {
    auto content = base::ReadFile(path);
    if (!content) throw base::InvalidOperation("can't read " + path);
    return std::move(*content);
}

void XmlSaveLoad::Try(const std::function<void()>& load) {
    try {
        load();
    } catch (const std::exception& error) {
        ClientLogic::Debug::LogWarning(error.what());
    }
}

void XmlSaveLoad::SaveElement(const std::string& path, const std::function<void(pugi::xml_node)>& write) {
    pugi::xml_document document;
    write(document);
    std::ostringstream text;
    document.save(text);
    Write(path, text.str());
}

std::unique_ptr<pugi::xml_document> XmlSaveLoad::LoadElement(const std::string& path) {
    auto document = std::make_unique<pugi::xml_document>();
    const std::string content = Read(path);
    // White space that is the only content of an element is kept, so a text of blanks survives
    // loading. pugixml copies the buffer, so the document may outlive `content`.
    const auto result =
        document->load_buffer(content.data(), content.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    if (!result) throw base::FormatError(path + ": " + result.description());
    DepthCheck check;
    if (!document->traverse(check)) throw base::FormatError(path + " is nested too deeply");
    return document;
}

} // namespace Assets::Scripts::Utility
