#pragma once

#include <string>

/// Words of the head plates that scripts may replace, by keys such as "WIFE". They end with the scripts.
struct RelationTexts {
    /// The first text of a key stays.
    static void RelationSetting(const std::string& relation, const std::string& relationstr);
    /// The default also for a text that is empty.
    static std::string GetRelation(const std::string& key, const std::string& define_str);
    static void Clear();
};
