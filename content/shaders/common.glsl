// What all shaders share. A shader is one file for both stages: VERTEX is defined in the first.
//
// `uniform float _Progress;  // 0.5` is a value that materials set by that name (float, vec4 for
// colours, sampler2D for textures); the number after it holds for those that don't.
#ifdef VERTEX
#define varying out
#ifdef PARTS
// One mesh whose parts are moved by themselves: a figure.
layout(location = 0) in vec3 positionInPart;
layout(location = 1) in vec3 normalInPart;
layout(location = 5) in int part;
uniform mat3x4 partPlaces[PARTS];
#define position (vec4(positionInPart, 1) * partPlaces[part])
#define normal (vec4(normalInPart, 0) * partPlaces[part])
#else
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
#endif
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
layout(location = 4) in vec2 uv2;
#else
#define varying in
out vec4 result;
#endif

// The material's own fields.
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec4 textureArea;  // scale and offset

// The object.
uniform mat4 toClip;
uniform mat4 toWorld;
uniform mat3 normalToWorld;
#ifdef LIGHTS
uniform vec4 lightPlaces[LIGHTS];  // w: 1 / range
uniform vec4 lightColors[LIGHTS];
uniform int lightCount;
#endif

// Air and light, the same for all that a camera draws.
layout(std140) uniform Surroundings {
  vec4 eye;
  vec4 toSun;
  vec4 sunColor;
  vec4 ambient;
  vec4 fogColor;
  vec4 skyColor;
  vec4 haze;  // such as water; a: how much of the sky it hides
  vec4 fog;   // x: start, y: 1 / length, z: how much the way up or down counts
  vec4 lens;  // x, y: half the picture's size one unit away; z, w: near and far clip
  mat4 fromClip;
};

#ifdef VERTEX
// How much of a place is seen through the air; for Fogged.
float Clearness(vec3 place) {
  vec3 way = place - eye.xyz;
  return 1.0 - (length(vec3(way.x, way.y * fog.z, way.z)) - fog.x) * fog.y;
}

// The flat light of the surroundings and the sun. Tops are brightest, and the sides differ a
// little, so that every edge of a block shows.
vec3 Daylight(vec3 n) {
  vec3 shape = n * n * vec3(0.8, n.y > 0.0 ? 1.0 : 0.6, 0.9);
  return ambient.rgb * (shape.x + shape.y + shape.z) + sunColor.rgb * max(dot(n, toSun.xyz), 0.0);
}
#else
#ifdef LIGHTS
vec3 PointLights(vec3 place, vec3 n) {
  vec3 sum = vec3(0);
  for (int i = 0; i < lightCount; ++i) {
    vec3 way = lightPlaces[i].xyz - place;
    float away = length(way);
    float near = max(1.0 - away * lightPlaces[i].w, 0.0);
    sum += lightColors[i].rgb * (near * near * (0.6 + 0.4 * dot(n, way) / away));
  }
  return sum;
}
#endif

// The colour as seen through the air: what is far lets the sky behind it through.
vec4 Fogged(vec4 c, float clearness) {
  float seen = clamp(clearness, 0.0, 1.0);
#ifdef SEE_THROUGH
  return vec4(c.rgb, c.a * seen);
#else
  return vec4(c.rgb * seen, seen);
#endif
}
#endif
