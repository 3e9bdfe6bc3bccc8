#pragma once

#include "resources/tables/LocalTable.h"

struct ShakeData {
    int id = 0;
    float range = 0;
    float randomStrength = 0;
    float time = 0; // of the decay; 0: until it is stopped
    bool fadeIn = false;
    bool ignoreDis = false; // the same everywhere

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("range", range);
        v("randomStrength", randomStrength);
        v("time", time);
        v("fadeIn", fadeIn);
        v("ignoreDis", ignoreDis);
    }
};

class ShakeConfig : public CLocalConfig<ShakeConfig> {
public:
    std::unordered_map<int, std::shared_ptr<ShakeData>> data;

    /// Null for an unknown id.
    const ShakeData* GetData(int id) const;
    static std::string GetPath();
    void Load() override {}

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("data", data);
    }
};

/// One shake of a sequence.
struct ShakePlayData {
    int id = 0;
    float range = 0;
    float randomStrength = 0;
    float startTime = 0; // on the sequence's own axis
    float time = 0;      // seconds of the decay; 0: until the sequence ends
    bool fadeIn = false;
    bool disFade = false;    // weaker with the distance from the sequence's source
    bool endDestroy = false; // stopped when the sequence ends

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("range", range);
        v("randomStrength", randomStrength);
        v("startTime", startTime);
        v("time", time);
        v("fadeIn", fadeIn);
        v("disFade", disFade);
        v("endDestroy", endDestroy);
    }
};

class ShakePlayConfig : public CLocalConfig<ShakePlayConfig> {
public:
    using Rows = std::vector<std::shared_ptr<ShakePlayData>>;

    std::unordered_map<int, Rows> data;

    /// Null for an unknown id.
    const Rows* GetData(int id) const;
    static std::string GetPath();
    void Load() override {}

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("data", data);
    }
};
