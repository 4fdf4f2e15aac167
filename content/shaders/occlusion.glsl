// How much of the sky's light reaches each point, from the depth around it. Half size; blurred by
// occlusion-blur, and laid over the picture by occlusion-apply.
#include "common"

varying vec2 place;  // in the camera's area, -1..1

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1);
  place = position.xy;
}
#else
const float Reach = 0.9;     // in the world
const float Strength = 2.2;
const vec2 Around[12] = vec2[](
    vec2(0.20, 0.00), vec2(-0.26, 0.24), vec2(0.04, -0.45), vec2(0.33, 0.43),
    vec2(-0.60, -0.11), vec2(0.57, -0.36), vec2(-0.19, 0.71), vec2(-0.36, -0.70),
    vec2(0.79, 0.29), vec2(-0.82, 0.34), vec2(0.40, -0.85), vec2(0.29, 0.93));

// The point seen at some pixels' distance of the whole picture, before the eye.
vec3 PointAt(ivec2 away, vec2 toPlace) {
  ivec2 pixel = clamp(ivec2(gl_FragCoord.xy) * 2 + away, ivec2(0), textureSize(_MainTex, 0) - 1);
  float z = lens.z * lens.w / (lens.w - texelFetch(_MainTex, pixel, 0).r * (lens.w - lens.z));
  vec2 fromHere = vec2(pixel) + 0.5 - gl_FragCoord.xy * 2.0;
  return vec3((place + fromHere * toPlace) * lens.xy * z, z);
}
vec3 Shorter(vec3 a, vec3 b) { return abs(a.z) < abs(b.z) ? a : b; }

void main() {
  vec2 toPlace = vec2(dFdx(place.x), dFdy(place.y)) * 0.5;
  vec3 here = PointAt(ivec2(0), toPlace);
  float hidden = clamp((length(here) - fog.x) * fog.y, 0.0, 1.0);
  if (here.z > lens.w * 0.99 || hidden > 0.99) {
    result = vec4(1);
    return;
  }
  // The surface's slope is taken from the side where it goes on.
  vec3 right = Shorter(PointAt(ivec2(1, 0), toPlace) - here, here - PointAt(ivec2(-1, 0), toPlace));
  vec3 up = Shorter(PointAt(ivec2(0, 1), toPlace) - here, here - PointAt(ivec2(0, -1), toPlace));
  vec3 facing = normalize(cross(up, right));

  // Neighbours look in other directions; the blur puts them together.
  vec2 cell = mod(floor(gl_FragCoord.xy), 4.0);
  float turn = (cell.x * 4.0 + cell.y) * 0.3927;
  float reach = min(Reach / (here.z * lens.y * toPlace.y), 120.0);
  vec2 along = vec2(cos(turn), sin(turn)) * reach;
  float sum = 0.0;
  for (int i = 0; i < 12; ++i) {
    vec2 to = Around[i].x * along + Around[i].y * vec2(-along.y, along.x);
    vec3 way = PointAt(ivec2(round(to)), toPlace) - here;
    float away = dot(way, way);
    sum += max(dot(way, facing) * inversesqrt(away + 0.0001) - 0.05, 0.0) *
           max(1.0 - away * (1.0 / (Reach * Reach)), 0.0);
  }
  float light = max(1.0 - Strength * sum / 12.0, 0.0);
  result = vec4(mix(light, 1.0, hidden));
}
#endif
