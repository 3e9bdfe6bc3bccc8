#include "resources/storage/RelationTexts.h"

#include "base/Statics.h"

#include <unordered_map>

namespace {
base::StaticSlot<std::unordered_map<std::string, std::string>, base::ResetStage::Resources> texts;
}

void RelationTexts::RelationSetting(const std::string& relation, const std::string& relationstr) {
    texts.Get().try_emplace(relation, relationstr);
}

void RelationTexts::Clear() { texts.Get().clear(); }

std::string RelationTexts::GetRelation(const std::string& key, const std::string& define_str) {
    const auto found = texts.Get().find(key);
    return found == texts.Get().end() || found->second.empty() ? define_str : found->second;
}
