#pragma once

#include "engine/core/Component.h"
#include "engine/render/Material.h"

#include <array>

namespace engine {

// What falls on the scene: lights, projected pictures, fog. All values are recorded only.

enum class LightType { Spot = 0, Directional = 1, Point = 2 };

class Light : public Component {
public:
    LightType type = LightType::Point;
    base::Color color{1, 1, 1, 1};
    float intensity = 1;
    float range = 10;
    float spotAngle = 30;
    bool castShadows = false;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("type", type);
        v("color", color);
        v("intensity", intensity);
        v("range", range);
        v("spotAngle", spotAngle);
        v("castShadows", castShadows);
    }
};

/// Throws its material on what lies ahead, as a camera sees it.
class Projector : public Component {
public:
    Ref<Material> material;
    bool orthographic = false;
    float orthographicSize = 10;
    float fieldOfView = 60;
    float nearPlane = 0.1f, farPlane = 100;
    float aspect = 1;
    int ignoreLayers = 0;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("material", material);
        v("orthographic", orthographic);
        v("orthographicSize", orthographicSize);
        v("fieldOfView", fieldOfView);
        v("nearPlane", nearPlane);
        v("farPlane", farPlane);
        v("aspect", aspect);
        v("ignoreLayers", ignoreLayers);
    }
};

enum class AmbientMode { Skybox = 0, Trilight = 1, Flat = 3, Custom = 4 };
enum class ReflectionMode { Skybox = 0, Custom = 1 };
enum class FogMode { Linear = 1, Exponential = 2, ExponentialSquared = 3 };

/// How the whole scene is lit.
struct RenderSettings {
    AmbientMode ambientMode = AmbientMode::Skybox;
    base::Color ambientLight{0.2f, 0.2f, 0.2f, 1};
    base::Color ambientSkyColor{0.2f, 0.2f, 0.2f, 1};
    base::Color ambientEquatorColor{0.1f, 0.1f, 0.1f, 1};
    base::Color ambientGroundColor{0.05f, 0.05f, 0.05f, 1};
    float ambientIntensity = 1;
    std::array<float, 27> ambientProbe{}; // spherical harmonics, 9 for each colour

    Ref<Texture> customReflection; // a cube of pictures
    ReflectionMode defaultReflectionMode = ReflectionMode::Skybox;
    int defaultReflectionResolution = 128;
    int reflectionBounces = 1;
    float reflectionIntensity = 1;

    bool fog = false;
    base::Color fogColor{0.5f, 0.5f, 0.5f, 1};
    FogMode fogMode = FogMode::ExponentialSquared;
    float fogDensity = 0.01f;
    float fogStartDistance = 0, fogEndDistance = 300;

    float flareFadeSpeed = 3, flareStrength = 1, haloStrength = 0.5f;
    Ref<Material> skybox;
    Ref<Light> sun;

    static RenderSettings& Get();
};

/// How much the device is asked to draw.
struct Quality {
    int level = 3;
    float lodBias = 1; // above 1 details stay longer
    int shaderLodMaximum = 1000;

    static Quality& Get();
};

} // namespace engine
