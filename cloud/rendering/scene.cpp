#include "cloud/rendering/scene.h"

#include <algorithm>
#include <cmath>

namespace cloud::rendering {

using engine::INFINITE;

namespace {

enum Part : unsigned { SOLID, LAMPS, CLEAR };  // of the home's triangles

constexpr unsigned OF_LAMPLIGHT = 1;  // the name of its rays
unsigned NameFor(Scene::Of things) {
    return things == Scene::Of::WhatKeepsLamplightOff ? OF_LAMPLIGHT : 0;
}
void LetLamplightThrough(const RTCFilterFunctionNArguments* met) {
    if (RTCRayN_id(met->ray, met->N, 0) == OF_LAMPLIGHT) met->valid[0] = 0;
}

}  // namespace

Scene::Scene(const Home& home, int threads)
    : home(home), device(rtcNewDevice(("threads=" + std::to_string(threads)).c_str())) {
    everything = rtcNewScene(device);
    solid = rtcNewScene(device);
    const auto add = [&](unsigned number, size_t first, size_t end) {
        if (first == end) return;
        const RTCGeometry geometry = rtcNewGeometry(device, RTC_GEOMETRY_TYPE_TRIANGLE);
        rtcSetSharedGeometryBuffer(geometry, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3,
                                   home.corners.data(), 0, sizeof(Corner), home.corners.size());
        rtcSetSharedGeometryBuffer(geometry, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT3,
                                   home.triangles.data(), first * sizeof(Triangle), sizeof(Triangle),
                                   end - first);
        if (number == LAMPS) {
            rtcSetGeometryOccludedFilterFunction(geometry, LetLamplightThrough);
            rtcSetGeometryIntersectFilterFunction(geometry, LetLamplightThrough);
        }
        rtcCommitGeometry(geometry);
        rtcAttachGeometryByID(everything, geometry, number);
        if (number != CLEAR) rtcAttachGeometryByID(solid, geometry, number);
        rtcReleaseGeometry(geometry);
    };
    add(SOLID, 0, home.solidCount);
    add(LAMPS, home.solidCount, home.lampsEnd);
    add(CLEAR, home.lampsEnd, home.triangles.size());
    for (const RTCScene scene : {everything, solid}) {
        rtcSetSceneBuildQuality(scene, RTC_BUILD_QUALITY_HIGH);
        rtcCommitScene(scene);
    }
}

Scene::~Scene() {
    rtcReleaseScene(everything);
    rtcReleaseScene(solid);
    rtcReleaseDevice(device);
}

bool Scene::IsFree(Vector3 from, Vector3 way, float distance, Of things) const {
    RTCIntersectContext context;
    rtcInitIntersectContext(&context);
    RTCRay ray{from.x, from.y, from.z, 0, way.x, way.y, way.z, 0, distance, ~0u, NameFor(things), 0};
    rtcOccluded1(solid, &context, &ray);
    return ray.tfar > 0;
}

bool Scene::Meet(const Ray& ray, Of things, Hit& hit) const {
    RTCIntersectContext context;
    rtcInitIntersectContext(&context);
    RTCRayHit query{};
    query.ray = {ray.from.x, ray.from.y, ray.from.z, 0,   ray.way.x,       ray.way.y,
                 ray.way.z,  0,          INFINITE,   ~0u, NameFor(things), 0};
    query.hit.geomID = RTC_INVALID_GEOMETRY_ID;
    rtcIntersect1(things == Of::Everything ? everything : solid, &context, &query);
    if (query.hit.geomID == RTC_INVALID_GEOMETRY_ID) return false;
    Describe(ray, query.hit, hit);
    return true;
}

void Scene::Describe(const Ray& ray, const RTCHit& found, Hit& hit) const {
    const size_t first = found.geomID == SOLID ? 0 : found.geomID == LAMPS ? home.solidCount : home.lampsEnd;
    const Triangle& triangle = home.triangles[first + found.primID];
    const Corner &a = home.corners[triangle.corners[0]], &b = home.corners[triangle.corners[1]],
                 &c = home.corners[triangle.corners[2]];
    const float u = found.u, v = found.v, w = 1 - u - v;
    hit.surface = &home.surfaces[triangle.surface];
    hit.place = a.position * w + b.position * u + c.position * v;
    hit.texture = a.texture * w + b.texture * u + c.texture * v;
    hit.side = Vector3{found.Ng_x, found.Ng_y, found.Ng_z};
    hit.side = hit.side / std::max(hit.side.Length(), 1e-20f);
    if (Vector3::Dot(hit.side, ray.way) > 0) hit.side = -hit.side;  // triangles are wound either way
    hit.normal = (a.normal * w + b.normal * u + c.normal * v).Normalized();
    if (hit.normal.LengthSquared() < 0.5f) hit.normal = hit.side;
    if (Vector3::Dot(hit.normal, hit.side) < 0) hit.normal = -hit.normal;

    const Surface& surface = *hit.surface;
    const Vector2 s = b.texture - a.texture, t = c.texture - a.texture;
    const float area = Vector2::Cross(s, t);
    if (surface.normals && surface.relief > 0 && std::fabs(area) > 1e-12f) {
        const Vector3 p = b.position - a.position, q = c.position - a.position;
        const Vector3 right = ((p * t.y - q * s.y) / area).Normalized(),
                      up = ((q * s.x - p * t.x) / area).Normalized();
        const Vector3 bump = surface.normals->At(hit.texture * surface.tiling);
        hit.normal = (hit.normal * bump.z + (right * bump.x + up * bump.y) * surface.relief).Normalized();
    }
    const float turnedAway = Vector3::Dot(hit.normal, ray.way);  // as it may look near a shape's edge
    if (turnedAway > 0) hit.normal = (hit.normal - ray.way * (turnedAway + 0.01f)).Normalized();
}

}  // namespace cloud::rendering
