#include "resources/tables/LangConfig.h"

#include "engine/device/Application.h"
#include "logic/support/Debug.h"

std::string LangConfig::GetPath() { return engine::Application::Get().dataFolder.string() + "/_SRC/Config/Lang/"; }

const std::string& LangConfig::GetData(int id) const {
    static const std::string none;
    const auto found = mLangs.find(id);
    return found == mLangs.end() ? none : found->second;
}

void LangConfig::Init() {
    if (std::exchange(dicInited, true)) return;
    const std::vector<int> ids = std::exchange(key, {});
    std::vector<std::string> texts = std::exchange(value, {});
    if (texts.size() < ids.size())
        ClientLogic::Debug::LogErrorFormat("LangConfig: {0} ids, but {1} texts", ids.size(), texts.size());
    for (std::size_t i = 0; i < std::min(ids.size(), texts.size()); ++i)
        if (!mLangs.emplace(ids[i], std::move(texts[i])).second) ReportRepeated(base::ClassOf<LangConfig>(), ids[i]);
}
