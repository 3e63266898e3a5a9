// Puts the scene into the light of a picture's plan, and draws it.
import * as THREE from "three";
import type { Culling } from "./culling.ts";
import { Occlusion } from "./occlusion.ts";
import type { Picture } from "./picture.ts";
import type { SceneCopy } from "./scene_copy.ts";
import { surroundings } from "./shaders.ts";
import type { Shadows } from "./shadows.ts";
import type { View } from "./view.ts";

export type Area = [x: number, y: number, width: number, height: number];

export class Painter {
  private occlusion: Occlusion | undefined;

  constructor(
    private readonly renderer: THREE.WebGLRenderer, private readonly copy: SceneCopy, private readonly culling: Culling,
    private readonly shadows: Shadows, private hasOcclusion: boolean) {}

  // All that a plan says is put here where lights and shaders find it, and nowhere else.
  light(picture: Picture): void {
    const { renderer, copy } = this, { exposure, tints, sky } = picture;
    renderer.toneMapping = picture.keepsColors ? THREE.NeutralToneMapping : THREE.CustomToneMapping;
    renderer.toneMappingExposure = exposure;
    surroundings.balance.value = picture.balance;
    surroundings.evenLight.value.copy(picture.evenLight);
    surroundings.slopes.value.fromArray(picture.slopes);
    surroundings.corners.value = picture.corners;
    surroundings.fadedFloors.value = picture.fadedFloors;
    surroundings.leastLight.value = picture.leastLight;
    surroundings.lightAbove.value = tints.above;
    surroundings.lightAround.value = tints.around;
    surroundings.lightBelow.value = tints.below;
    surroundings.reflectionStrength.value = picture.reflections;
    surroundings.sheen.value = picture.sheen;
    surroundings.behindWindows.value = picture.behindWindows;
    surroundings.grain.value = picture.number;
    surroundings.occluded.value = 0;
    surroundings.fullSun.value = Math.max(copy.lights.sunlight / picture.brightestSun, 1);
    copy.rooms.lookFrom(picture.room, exposure / copy.exposure, copy.sky.brightness * copy.exposure);
    copy.sky.show(sky.isShown, sky.ground);
    this.shadows.light(picture);
  }

  // Into a part of the canvas, or all of a target.
  paint(picture: Picture, view: View, things: THREE.Object3D[], area: Area, target: THREE.WebGLRenderTarget | null = null): void {
    const { renderer, copy } = this, ratio = target ? 1 : renderer.getPixelRatio();
    this.light(picture);
    surroundings.pictureArea.value.set(...area).multiplyScalar(ratio);
    this.shadows.draw(view);
    copy.drawn.only(things, () => {
      if (this.hasOcclusion) this.drawOcclusion(view, new THREE.Vector2(area[2] * ratio, area[3] * ratio).floor(), picture.number);
      renderer.setRenderTarget(target);
      if (!target) {
        renderer.setViewport(...area);
        renderer.setScissor(...area);
        renderer.setScissorTest(true);
      }
      renderer.setClearColor(view.background, 1);
      renderer.clear();
      renderer.render(copy.scene, view.camera);
    });
    renderer.setRenderTarget(null);
    renderer.setScissorTest(false);
    renderer.setViewport(0, 0, ...renderer.getSize(new THREE.Vector2()).toArray());
  }

  private drawOcclusion({ camera }: View, size: THREE.Vector2, index: number): void {
    if (!this.occlusion?.fits(camera)) {
      this.occlusion?.dispose();
      this.occlusion = new Occlusion(this.copy.scene, camera, size);
    }
    const { occlusion } = this;
    occlusion.resize(size);
    this.culling.withoutClear(() => occlusion.draw(this.renderer, camera, index));
    surroundings.occluded.value = 1;
  }

  spareOcclusion(): void {
    this.hasOcclusion = false;
    this.occlusion?.dispose();
  }
}
