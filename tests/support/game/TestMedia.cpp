/*
 * Builds effects and sounds for tests by adding a config row and the asset it refers to under the
 * same id.
 */
#include "support/game/TestMedia.h"

#include "engine/playback/Audio.h"
#include "media/effects/EffectBodies.h"
#include "media/effects/EffectConfig.h"
#include "media/sound/SoundConfig.h"
#include "support/game/LocalTables.h"

using std::to_string;

EffectBase* AddTestEffect(TestAssets& assets, int id, float lifeTime, TestAssets::When when) {
    AddEffectRow(id, lifeTime);
    return assets.Template(id, "Effect" + to_string(id), when)->Add<EffectSimple>();
}

// A life time of 0 makes the row a loop: 2 gives "loop": false, 0 gives true.
void AddEffectRow(int id, float lifeTime) {
    AddToTable<EffectConfig>(R"({"dataList": [{"ID": )" + to_string(id) + R"(, "lifeTime": )" + to_string(lifeTime) +
                             R"(, "loop": )" + (lifeTime == 0 ? "true" : "false") + "}]}");
}

void AddTestSound(TestAssets& assets, int id, float length, const std::string& fields, TestAssets::When when) {
    assets.Asset<engine::AudioClip>(id, when)->length = length;
    AddToTable<SoundPlayConfig>(R"({"dataList": [{"ID": )" + to_string(id) + R"(, "soundResID": )" + to_string(id) +
                                (fields.empty() ? "" : ", ") + fields + "}]}");
}
