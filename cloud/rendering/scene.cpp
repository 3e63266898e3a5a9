/*
 * Sorts a home's triangles into three Embree scenes and asks them what a ray hits. A question goes
 * through the first one, two or three of them, depending on what may stop the ray. Meet wants the
 * nearest hit and has Describe turn it into a place, texture and normals; IsFree stops at the
 * first obstacle. The number of a part is also its geometry ID, which leads from a hit back to the
 * triangle.
 */
#include "cloud/rendering/scene.h"

#include <algorithm>
#include <cmath>

namespace cloud::rendering {

using engine::INFINITE;

// Triangles have to be ordered by part already. With solidCount 100, lampsEnd 120 and 150
// triangles, part 1 holds 100 to 119.
Scene::Scene(const Home& home, int threads)
    : home(home),
      firsts{0, home.solidCount, home.lampsEnd, home.triangles.size()},
      device(rtcNewDevice(("threads=" + std::to_string(threads)).c_str())) {
    for (size_t part = 0; part < parts.size(); ++part) {
        parts[part] = rtcNewScene(device);
        rtcSetSceneBuildQuality(parts[part], RTC_BUILD_QUALITY_HIGH);
        // An empty part gets no geometry but is still committed, since Embree needs that before
        // any query.
        if (firsts[part] < firsts[part + 1]) Fill(part);
        rtcCommitScene(parts[part]);
    }
}

void Scene::Fill(size_t part) {
    const size_t first = firsts[part];
    const RTCGeometry geometry = rtcNewGeometry(device, RTC_GEOMETRY_TYPE_TRIANGLE);
    // Embree reads these arrays in place, so the home must outlive the scene and its corners and
    // triangles must not move. Offset 0 also means that the position comes first in a Corner.
    rtcSetSharedGeometryBuffer(geometry, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3, home.corners.data(), 0,
                               sizeof(Corner), home.corners.size());
    rtcSetSharedGeometryBuffer(geometry, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT3, home.triangles.data(),
                               first * sizeof(Triangle), sizeof(Triangle), firsts[part + 1] - first);
    rtcCommitGeometry(geometry);
    rtcAttachGeometryByID(parts[part], geometry, static_cast<unsigned>(part));
    // The scene holds its own reference once the geometry is attached.
    rtcReleaseGeometry(geometry);
}

Scene::~Scene() {
    for (const RTCScene part : parts) rtcReleaseScene(part);
    rtcReleaseDevice(device);
}

// Distance counts in lengths of `way`. Nothing is stepped off here: the ray starts at `from`
// itself, so callers must keep clear of the surface they leave.
bool Scene::IsFree(Vector3 from, Vector3 way, float distance, Of things) const {
    RTCIntersectContext context;
    rtcInitIntersectContext(&context);
    RTCRay ray{from.x, from.y, from.z, 0, way.x, way.y, way.z, 0, distance, ~0u, 0, 0};
    for (size_t part = 0; part < CountOf(things); ++part) {
        rtcOccluded1(parts[part], &context, &ray);
        // Embree sets tfar to minus infinity when something is in the way.
        if (!(ray.tfar > 0)) return false;
    }
    return true;
}

bool Scene::Meet(const Ray& ray, Of things, Hit& hit) const {
    RTCIntersectContext context;
    rtcInitIntersectContext(&context);
    RTCRayHit query{};
    query.ray = {ray.from.x, ray.from.y, ray.from.z, 0,   ray.way.x, ray.way.y,
                 ray.way.z,  0,          INFINITE,   ~0u, 0,         0};
    query.hit.geomID = RTC_INVALID_GEOMETRY_ID;
    // Each finds only what is nearer than what those before have found.
    const size_t count = CountOf(things);
    for (size_t part = 0; part + 1 < count; ++part) rtcIntersect1(parts[part], &context, &query);
    // Kept from before the last part, which for Everything is glass and bulbs, so that the surface
    // behind a glass isn't lost.
    const RTCRayHit before = query;
    rtcIntersect1(parts[count - 1], &context, &query);
    if (query.hit.geomID == RTC_INVALID_GEOMETRY_ID) return false;
    Describe(ray, query.hit, hit);
    // The foot of a glass is where its table is. A ray that went on behind it would miss the table.
    const float deeper = (query.ray.tfar - before.ray.tfar) * Vector3::Dot(ray.way, hit.side);
    // Both factors of `deeper` are negative, which makes it the gap along the normal. Glass 0.0002
    // ahead of a table, met at a cosine of -0.5, gives 0.0001, less than STEP_OFF, so the table is
    // described instead. With nothing behind, the gap is huge and the glass stays.
    if (hit.surface->isGlass && deeper < STEP_OFF) Describe(ray, before.hit, hit);
    return true;
}

void Scene::Describe(const Ray& ray, const RTCHit& found, Hit& hit) const {
    // primID counts from the start of its part, hence the offset.
    const Triangle& triangle = home.triangles[firsts[found.geomID] + found.primID];
    const Corner &a = home.corners[triangle.corners[0]], &b = home.corners[triangle.corners[1]],
                 &c = home.corners[triangle.corners[2]];
    // Embree's u belongs to the second corner and v to the third: 0.2 and 0.3 leave 0.5 for the
    // first.
    const float u = found.u, v = found.v, w = 1 - u - v;
    hit.surface = &home.surfaces[triangle.surface];
    hit.place = a.position * w + b.position * u + c.position * v;
    hit.texture = a.texture * w + b.texture * u + c.texture * v;
    hit.side = Vector3{found.Ng_x, found.Ng_y, found.Ng_z};
    // A triangle without area has a normal of zero, and the lower bound avoids dividing by it.
    hit.side = hit.side / std::max(hit.side.Length(), 1e-20f);
    if (Vector3::Dot(hit.side, ray.way) > 0) hit.side = -hit.side;  // triangles are wound either way
    hit.normal = (a.normal * w + b.normal * u + c.normal * v).Normalized();
    if (hit.normal.LengthSquared() < 0.5f) hit.normal = hit.side;
    if (Vector3::Dot(hit.normal, hit.side) < 0) hit.normal = -hit.normal;

    const Surface& surface = *hit.surface;
    const Vector2 s = b.texture - a.texture, t = c.texture - a.texture;
    const float area = Vector2::Cross(s, t);
    // Without area in the texture, its directions on the triangle can't be solved for.
    if (surface.normals && surface.relief > 0 && std::fabs(area) > 1e-12f) {
        const Vector3 p = b.position - a.position, q = c.position - a.position;
        // Solves p = right * s.x + up * s.y and q = right * t.x + up * t.y. With s = (1, 0) and t
        // = (0, 1), right is along p and up along q.
        const Vector3 right = ((p * t.y - q * s.y) / area).Normalized(),
                      up = ((q * s.x - p * t.x) / area).Normalized();
        const Vector3 bump = surface.normals->At(hit.texture * surface.tiling);
        hit.normal = (hit.normal * bump.z + (right * bump.x + up * bump.y) * surface.relief).Normalized();
    }
    const float turnedAway = Vector3::Dot(hit.normal, ray.way);  // as it may look near a shape's edge
    // For a way of length one, 0.2 turned away becomes -0.01 before normalizing: just facing the
    // ray.
    if (turnedAway > 0) hit.normal = (hit.normal - ray.way * (turnedAway + 0.01f)).Normalized();
}

}  // namespace cloud::rendering
