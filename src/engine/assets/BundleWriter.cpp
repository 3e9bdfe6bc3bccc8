/*
 * Gathers named entries in memory and packs them into one zip archive on demand. Assets and nodes
 * become JSON text at the moment they are added, so later changes to them don't reach the bundle.
 * The extension given to each entry tells the reader which class it holds.
 */
#include "engine/assets/BundleWriter.h"

#include "engine/assets/TreeFile.h"

#include <zip.h>

namespace engine {

BundleWriter& BundleWriter::File(std::string name, std::string content) {
    files_.emplace_back(std::move(name), std::move(content));
    return *this;
}

BundleWriter& BundleWriter::Add(const Object& asset) { return Add(asset, asset.Name()); }

BundleWriter& BundleWriter::Add(const Object& asset, const std::string& path) {
    if (const auto* node = dynamic_cast<const Node*>(&asset))
        return File(path + ".Node.json", WriteTrees({&node, 1}).front().dump(1));
    // The class is looked up by the dynamic type, so an asset passed as a base reference is still
    // written with its own class and members.
    const base::ClassInfo& type =
        base::Deref(base::ClassRegistry::OfType(typeid(asset)), "the class is not registered");
    const JsonWriter writer{[](const Object& object) { return object.Name(); }};
    return File(path + "." + type.ShortName() + ".json",
                writer.WriteFields(type.Fields(), dynamic_cast<const void*>(&asset)).dump(1));
}

BundleWriter& BundleWriter::Scene(const std::string& name, std::initializer_list<const Node*> nodes) {
    return File(name + ".Scene.json", WriteTrees({nodes.begin(), nodes.size()}).dump(1));
}

BundleWriter& BundleWriter::Slow(int frames) {
    frames_ = frames;
    return *this;
}

std::string BundleWriter::Bytes() const {
    const auto check = [](bool good) {
        if (!good) throw base::InvalidOperation("the bundle can't be written");
    };
    zip_source_t* const target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    check(target);
    // Closing the archive gives up its reference to the source; this second one keeps the buffer
    // readable afterwards, and `holder` releases it.
    zip_source_keep(target);
    const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> holder(target, zip_source_free);
    zip_t* const archive = zip_open_from_source(target, ZIP_TRUNCATE, nullptr);
    check(archive);
    for (const auto& [name, content] : files_) {
        // The content is not copied: libzip reads it in zip_close, so `files_` must stay unchanged
        // until then.
        zip_source_t* file = zip_source_buffer(archive, content.data(), content.size(), 0);
        const zip_int64_t index = zip_file_add(archive, name.c_str(), file, ZIP_FL_ENC_UTF_8);
        check(index >= 0);
        // Without the hour: an update compares digests.
        constexpr zip_uint16_t FirstDay = 1 << 5 | 1;
        // The date has the day in its low five bits and the month above them: 33 is 1 January
        // 1980, the earliest one possible.
        check(zip_file_set_dostime(archive, static_cast<zip_uint64_t>(index), 0, FirstDay, 0) == 0);
    }
    const std::string comment = std::to_string(frames_);
    if (frames_ != 1) zip_set_archive_comment(archive, comment.data(), static_cast<zip_uint16_t>(comment.size()));
    check(zip_close(archive) == 0);

    check(zip_source_open(target) == 0);
    zip_source_seek(target, 0, SEEK_END);
    std::string bytes(static_cast<std::size_t>(zip_source_tell(target)), '\0');
    zip_source_seek(target, 0, SEEK_SET);
    check(zip_source_read(target, bytes.data(), bytes.size()) == static_cast<zip_int64_t>(bytes.size()));
    zip_source_close(target);
    return bytes;
}

} // namespace engine
