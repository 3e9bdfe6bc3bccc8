#include "base/Log.h"
#include "engine/Frame.h"
#include "engine/Instantiate.h"
#include "engine/TreeFile.h"
#include "support/engine/TemplateClasses.h"

/// Reads any text as a template, lets a copy live for a frame, and writes and reads what came out.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    using namespace engine;
    static const bool isReady = (templates::RegisterTemplateClasses(), true);
    const auto noAsset = [](const std::string& name, const base::ClassInfo*) -> Object* {
        throw base::FormatError(name);
    };
    const auto read = [&](const Json& json) {
        TreeReader reader(noAsset);
        reader.Add(json);
        return reader.Finish().front();
    };
    Ref<Node> source, copy, again;
    try {
        source = read(ParseJson({data, isReady ? size : 0}));
        copy = Instantiate(*source);
        Frame::Step(0.02f);
        const Node* const root = &*copy;
        again = read(WriteTrees({&root, 1}).front());
    } catch (const base::Error&) {
    }
    for (const Ref<Node>& node : {source, copy, again}) DestroyNow(node);
    base::FreeRetired();
    return 0;
}
