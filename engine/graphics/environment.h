// The light and the picture around the scene, and how a camera's film answers to them.
#pragma once

#include "engine/graphics/material.h"

namespace engine {

// Rooms keep soft highlights; a plan keeps the colours of its drawing and is lit evenly from everywhere.
enum class Film { Room, Plan };

struct AmbientGradient {
    Color sky, equator, ground;
    bool operator==(const AmbientGradient&) const = default;
};

class Environment {
public:
    // A material of the shader "Skybox/Panoramic"; nobody: a plain daylight sky.
    static Shared<Material> Sky();
    static void SetSky(Shared<Material> sky);

    static float AmbientIntensity();
    static void SetAmbientIntensity(float intensity);
    static AmbientGradient Gradient();  // tints the ambient light; white: not at all
    static void SetGradient(AmbientGradient gradient);
    static float ReflectionIntensity();
    static void SetReflectionIntensity(float intensity);

    static float Exposure();  // of the picture: 2 is twice as bright
    static void SetExposure(float exposure);
    static Film GetFilm();
    static void SetFilm(Film film);

    static void Reset();  // to what a new scene begins with
};

}  // namespace engine
