#include "resources/storage/DataFiles.h"

#include "base/Statics.h"
#include "engine/Application.h"
#include "engine/Web.h"

namespace Com::Res {

namespace {

void ReadFromPackage(const std::string& path, const DataFiles::Done& done) {
    const base::Path file = engine::Application::Get().streamingFolder / "Android" / path;
    engine::WebRequest::Get("file://" + file.string(), [done](engine::WebRequest& request) {
        done(request.Error().empty() ? std::optional(request.Bytes()) : std::nullopt);
    });
}

base::StaticSlot<DataFiles::Reader, base::ResetStage::Resources> reader;

} // namespace

void DataFiles::Read(const std::string& path, Done done) {
    const Reader& own = reader.Get();
    own ? own(path, std::move(done)) : ReadFromPackage(path, done);
}

void DataFiles::SetReader(Reader own) { reader.Get() = std::move(own); }

} // namespace Com::Res
