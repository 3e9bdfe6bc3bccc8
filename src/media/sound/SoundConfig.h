#pragma once

#include "resources/tables/ConfigResourceFinder.h"
#include "resources/tables/LocalTable.h"

/// One way to play a sound.
struct SoundPlayData {
    int ID = 0;
    float soundStartTime = 0, soundEndTime = 0; // on the time line of an action
    bool loop = false, endDestroy = false;
    float minDis = 0, maxDis = 0;
    float minInterval = 0; // seconds between two of them
    bool is3D = false;
    int soundResID = 0; // 0 for silence
    float volume = 1;
    float reverbEffectMin = 0, reverbEffectMax = 0;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("soundStartTime", soundStartTime);
        v("soundEndTime", soundEndTime);
        v("loop", loop);
        v("endDestroy", endDestroy);
        v("minDis", minDis);
        v("maxDis", maxDis);
        v("minInterval", minInterval);
        v("is3D", is3D);
        v("soundResID", soundResID, ResourceMark);
        v("volume", volume);
        v("reverbEffectMin", reverbEffectMin);
        v("reverbEffectMax", reverbEffectMax);
    }
};

/// The sounds by their ids, of which one may have several rows.
class SoundPlayConfig : public CLocalConfig<SoundPlayConfig> {
public:
    using Rows = std::vector<base::Shared<SoundPlayData>>;

    /// In the order of the file; null for an unknown id.
    const Rows* GetData(int id) const;
    /// Any of them, or null.
    base::Shared<SoundPlayData> GetRandomData(int id) const;
    base::VariantList GetDataObject(int id) const override;
    void Load() override {}
    void Init() override;

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("dataList", dataList);
    }

private:
    Rows dataList; // until Init
    std::unordered_map<int, Rows> data;
};

/// A piece of music: a beginning that plays once, then a loop or another piece.
struct MusicData {
    int ID = 0;
    int startMusicRes = 0;
    bool startFade = false, endStartFade = false;
    float startVolume = 0;
    int loopMusicRes = 0;
    float loopVolume = 0;
    int loopCompanyMusicRes = 0;
    float loopCompanyVolume = 0;
    int jumpID = 0;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("startMusicRes", startMusicRes, ResourceMark);
        v("startFade", startFade);
        v("endStartFade", endStartFade);
        v("startVolume", startVolume);
        v("loopMusicRes", loopMusicRes, ResourceMark);
        v("loopVolume", loopVolume);
        v("loopCompanyMusicRes", loopCompanyMusicRes, ResourceMark);
        v("loopCompanyVolume", loopCompanyVolume);
        v("jumpID", jumpID);
    }
};

class MusicPlayConfig : public CLocalConfig<MusicPlayConfig> {
public:
    /// Null for an unknown id.
    base::Shared<MusicData> GetData(int id) const;
    base::VariantList GetDataObject(int id) const override { return {base::ToVariant(GetData(id))}; }
    void Load() override {}

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("data", data);
    }

private:
    std::unordered_map<int, base::Shared<MusicData>> data;
};
