// Screen-space ambient occlusion: estimates from the depth buffer how much ambient light reaches
// each point. It is computed at half the resolution, blurred by occlusion-blur, and multiplied into
// the picture by occlusion-apply.
#include "common"

varying vec2 screenPoint;  // -1..1 in the camera's viewport

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1);
  screenPoint = position.xy;
}
#else
const float Radius = 0.9;    // the distance up to which surfaces occlude, in world units
const float Strength = 2.2;
const vec2 Samples[12] = vec2[](
    vec2(0.20, 0.00), vec2(-0.26, 0.24), vec2(0.04, -0.45), vec2(0.33, 0.43),
    vec2(-0.60, -0.11), vec2(0.57, -0.36), vec2(-0.19, 0.71), vec2(-0.36, -0.70),
    vec2(0.79, 0.29), vec2(-0.82, 0.34), vec2(0.40, -0.85), vec2(0.29, 0.93));

// The visible point at an offset in pixels of the full resolution, relative to the camera.
vec3 PointAt(ivec2 offset, vec2 pixelSize) {
  ivec2 pixel = clamp(ivec2(gl_FragCoord.xy) * 2 + offset, ivec2(0), textureSize(_MainTex, 0) - 1);
  float z = lens.z * lens.w / (lens.w - texelFetch(_MainTex, pixel, 0).r * (lens.w - lens.z));
  vec2 fromHere = vec2(pixel) + 0.5 - gl_FragCoord.xy * 2.0;
  return vec3((screenPoint + fromHere * pixelSize) * lens.xy * z, z);
}
// Returns whichever of the two vectors spans the smaller difference in depth.
vec3 Shorter(vec3 a, vec3 b) { return abs(a.z) < abs(b.z) ? a : b; }

void main() {
  vec2 pixelSize = vec2(dFdx(screenPoint.x), dFdy(screenPoint.y)) * 0.5;
  vec3 here = PointAt(ivec2(0), pixelSize);
  float hidden = clamp((length(here) - fog.x) * fog.y, 0.0, 1.0);
  if (here.z > lens.w * 0.99 || hidden > 0.99) {
    result = vec4(1);
    return;
  }
  // The surface's normal comes from its neighbours. At an edge, the neighbour on the same surface
  // is the one that is nearer in depth.
  vec3 right = Shorter(PointAt(ivec2(1, 0), pixelSize) - here,
                       here - PointAt(ivec2(-1, 0), pixelSize));
  vec3 up = Shorter(PointAt(ivec2(0, 1), pixelSize) - here,
                    here - PointAt(ivec2(0, -1), pixelSize));
  vec3 surfaceNormal = normalize(cross(up, right));

  // Each of 4 x 4 neighbouring pixels takes its samples at a different rotation. The blur combines
  // them.
  vec2 cell = mod(floor(gl_FragCoord.xy), 4.0);
  float turn = (cell.x * 4.0 + cell.y) * 0.3927;
  float pixelRadius = min(Radius / (here.z * lens.y * pixelSize.y), 120.0);
  vec2 along = vec2(cos(turn), sin(turn)) * pixelRadius;
  float sum = 0.0;
  for (int i = 0; i < 12; ++i) {
    vec2 offset = Samples[i].x * along + Samples[i].y * vec2(-along.y, along.x);
    vec3 toSample = PointAt(ivec2(round(offset)), pixelSize) - here;
    float squared = dot(toSample, toSample);
    sum += max(dot(toSample, surfaceNormal) * inversesqrt(squared + 0.0001) - 0.05, 0.0) *
           max(1.0 - squared * (1.0 / (Radius * Radius)), 0.0);
  }
  float light = max(1.0 - Strength * sum / 12.0, 0.0);
  result = vec4(mix(light, 1.0, hidden));
}
#endif
