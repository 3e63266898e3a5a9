import * as THREE from "three";

// The engine's colours are as the screen shows them; light adds up in linear ones.
export const toColor = (channels: ArrayLike<number>, color = new THREE.Color()): THREE.Color =>
  color.setRGB(channels[0], channels[1], channels[2], THREE.SRGBColorSpace);

export const brightest = ({ r, g, b }: THREE.Color): number => Math.max(r, g, b);
