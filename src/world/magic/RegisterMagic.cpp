/*
 * Enters the classes of the magic code in the class registry under their names, each with its
 * base. RegisterMedia runs first, then come the row and object bases, then the kinds of magic
 * objects, and last the components. The lists are kept by hand: a new kind is not entered here
 * until it gets a line of its own.
 */
#include "media/Register.h"
#include "world/magic/ColliderArea.h"
#include "world/magic/Register.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/magic/areas/MagicLine.h"
#include "world/magic/areas/MagicWeatherLighting.h"
#include "world/magic/areas/RectStrikes.h"
#include "world/magic/areas/TempTriggers.h"
#include "world/magic/bullets/HomingBullets.h"
#include "world/magic/bullets/MagicBullet.h"
#include "world/magic/bullets/MagicCollierCheck.h"
#include "world/magic/bullets/SlowBullets.h"
#include "world/magic/bullets/SweptBullets.h"
#include "world/magic/bullets/ThrownBullets.h"

void RegisterMagic() {
    using Classes = base::ClassRegistry;
    RegisterMedia();
    Classes::Register<CSScriptBase>("CSScriptBase");
    Classes::Register<MagicObjectConfig>("MagicObjectConfig").Base<ILocalConfig>();
    Classes::Register<MagicObjectData>("MagicObjectData").Base<LocalLogicData>();
    Classes::Register<MagicObject>("MagicObject").Base<CSScriptBase>().Interface<Common::IPoolObject>();

// The name is the spelling of the C++ class, so renaming a class also changes the name it is
// registered under. MagicObject is passed for each of them, even for one that derives from another
// kind, as MagicAreaDelayExplode does from MagicArea.
#define KIND(Class) RegisterScript<Class, MagicObject>(#Class)
    KIND(MagicBullet);
    KIND(MagicFlashBullet);
    KIND(MagicFlashExplodeBullet);
    KIND(MagicLateFlashExplodeBullet);
    KIND(MagicDelayMoveBullet);
    KIND(MagicReturnBullet);
    KIND(MagicSlowAreaBullet);
    KIND(MagicSlowExplodeBullet);
    KIND(MagicTraceBullet);
    KIND(MagicTraceExplodeBullet);
    KIND(MagicTraceObject);
    KIND(MagicRuneEnergy);
    KIND(MagicCastExplode);
    KIND(MagicCastTimerExplode);
    KIND(MagicParabola);
    KIND(MagicAreaObject);
    KIND(MagicArea);
    KIND(MagicAreaDelayExplode);
    KIND(MagicEnterExitArea);
    KIND(MagicAreaYuYinChuanSong);
    KIND(MagicSpreadArea);
    KIND(MagicRectArea);
    KIND(MagicHand);
    KIND(MagicLine);
    KIND(MagicSputtering);
    KIND(MagicWeatherLighting);
#undef KIND

// These derive from engine::Component and not from MagicObject, so they do not go through
// RegisterScript.
#define COMPONENT(Class) Classes::Register<Class>(#Class).Base<engine::Component>()
    COMPONENT(ColliderArea);
    COMPONENT(MagicCollierCheck);
    COMPONENT(TempBullet);
    COMPONENT(TempRoleFrequencyAra);
    COMPONENT(TempTargetArea);
    COMPONENT(TempIntervalHurt);
    COMPONENT(TempTimepointHurt);
#undef COMPONENT
}
