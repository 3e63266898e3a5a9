/*
 * Keeps the one set of light and film settings around the scene, and tells the display of them in
 * a single command. Setters go through Replace(), which reports only values that differ. The
 * display gets to know the settings through Reset(), the one place that calls Appear().
 */
#include "engine/graphics/environment.h"

#include "engine/graphics/draw_commands.h"

namespace engine {
namespace {

class Surroundings final : public Drawn {
public:
    Shared<Material> sky;
    float ambient = 1, reflections = 1, exposure = 1;
    AmbientGradient gradient;
    Film film = Film::Room;

    using Drawn::Appear;
    template <class T>
    void Replace(T Surroundings::*what, T value) {
        // One command carries all the fields, so there are no parts to tell apart, and Tell()
        // ignores them.
        Set(this->*what, std::move(value), EVERYTHING);
    }

private:
    void Tell(CommandBuffer& changes, uint32_t) override {
        // Name() runs before Put() writes anything, so the commands that introduce the sky's
        // material come before the one that names it.
        draw::Put(changes,
                  draw::Environment{Name(changes, sky), ambient, gradient.sky, gradient.equator,
                                    gradient.ground, reflections, exposure, static_cast<uint32_t>(film)});
    }
};

Surroundings& Now() {
    // Never deleted, so it can still be used while the program ends.
    static Surroundings& surroundings = *new Surroundings;
    return surroundings;
}

}  // namespace

Shared<Material> Environment::Sky() {
    return Now().sky ? Now().sky : nullptr;
}
void Environment::SetSky(Shared<Material> sky) {
    Now().Replace(&Surroundings::sky, std::move(sky));
}
float Environment::AmbientIntensity() {
    return Now().ambient;
}
void Environment::SetAmbientIntensity(float intensity) {
    Now().Replace(&Surroundings::ambient, intensity);
}
AmbientGradient Environment::Gradient() {
    return Now().gradient;
}
void Environment::SetGradient(AmbientGradient gradient) {
    Now().Replace(&Surroundings::gradient, gradient);
}
float Environment::ReflectionIntensity() {
    return Now().reflections;
}
void Environment::SetReflectionIntensity(float intensity) {
    Now().Replace(&Surroundings::reflections, intensity);
}
float Environment::Exposure() {
    return Now().exposure;
}
void Environment::SetExposure(float exposure) {
    Now().Replace(&Surroundings::exposure, exposure);
}
Film Environment::GetFilm() {
    return Now().film;
}
void Environment::SetFilm(Film film) {
    Now().Replace(&Surroundings::film, film);
}

void Environment::Reset() {
    SetSky(nullptr);
    SetAmbientIntensity(1);
    SetGradient({});
    SetReflectionIntensity(1);
    SetExposure(1);
    SetFilm(Film::Room);
    // Needed even if every value was already the default and no setter reported a change.
    Now().Appear();
}

}  // namespace engine
