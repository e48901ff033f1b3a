#include "render/Components.h"

#include "render/BezierMesh.h"
#include "render/BezierSpline.h"
#include "render/Camera.h"
#include "render/LightShapes.h"
#include "render/MeshRenderer.h"
#include "render/ParticleSystem.h"
#include "render/SpriteRenderer.h"
#include "scene/ComponentType.h"

void addRenderComponents(ComponentTypes& types) {
    types.add<BezierMesh>("BezierMesh");
    types.add<BezierSpline>("BezierSpline");
    types.add<Camera>("Camera");
    types.add<ExtrudeShape>("ExtrudeShape");
    types.add<Flash>("Flash");
    types.add<MeshRenderer>("MeshRenderer");
    types.add<ParticleSystem>("ParticleSystem");
    types.add<Ring>("Ring");
    types.add<SpriteRenderer>("SpriteRenderer");
    types.add<Trail>("Trail");
}
