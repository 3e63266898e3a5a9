// Names of the stored records, for headers that only pass them on.
#pragma once

namespace app {

struct CeilingData;
struct Data;
struct DirectionalLightData;
struct FloorData;
struct LightData;
struct LightObject3dData;
struct LightWallObject3dData;
struct LocationData;
struct MaterialData;
struct MoldingData;
struct MoldingEntityData;
struct Object3dData;
struct ObjectVexaData;
struct SceneEntityData;
struct ShapeData;
struct VertData;
struct VexaWallDataObject;
struct WallData;
struct wallDataObject;

}  // namespace app
