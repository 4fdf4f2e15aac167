// Included by all shaders. A shader file contains both stages: VERTEX is defined for the vertex
// shader, and FRAGMENT for the fragment shader.
//
// `uniform float _Progress;  // 0.5` declares a value that materials set by its name: a float, a
// vec4 for a colour or a sampler2D for a texture. The number in the comment is its default.
#ifdef VERTEX
#define varying out
#ifdef PARTS
// The mesh combines several parts, each with its own matrix.
layout(location = 0) in vec3 positionInPart;
layout(location = 1) in vec3 normalInPart;
layout(location = 5) in int part;
uniform mat3x4 partMatrices[PARTS];
#define position (vec4(positionInPart, 1) * partMatrices[part])
#define normal (vec4(normalInPart, 0) * partMatrices[part])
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

// The material
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec4 textureArea;  // xy: the texture's scale, zw: its offset

// The object
uniform mat4 toClip;
uniform mat4 toWorld;
uniform mat3 normalToWorld;
#ifdef LIGHTS
uniform vec4 lightPositions[LIGHTS];  // xyz: the position, w: 1 / range
uniform vec4 lightColors[LIGHTS];
uniform int lightCount;
#endif

// Fog, sky and light: the same values for everything that a camera draws.
layout(std140) uniform Surroundings {
  vec4 eye;
  vec4 toSun;
  vec4 sunColor;
  vec4 ambient;
  vec4 fogColor;
  vec4 skyColor;
  vec4 haze;  // the colour of dense fog, as under water; a: how much of the sky it hides
  vec4 fog;   // x: start distance, y: 1 / length, z: 1 if vertical distance counts, else 0
  vec4 lens;  // xy: half the view's size one unit away, zw: near and far clip
  mat4 fromClip;
};

#ifdef VERTEX
// How much of a surface is visible through the fog: 1 for all of it, 0 or less for nothing. Pass it
// to Fogged.
float Clearness(vec3 point) {
  vec3 offset = point - eye.xyz;
  return 1.0 - (length(vec3(offset.x, offset.y * fog.z, offset.z)) - fog.x) * fog.y;
}

// Ambient light and sunlight on a surface with the normal n. The ambient light is strongest on top
// and differs a little between the sides, so that every edge of a block is visible.
vec3 Daylight(vec3 n) {
  vec3 shape = n * n * vec3(0.8, n.y > 0.0 ? 1.0 : 0.6, 0.9);
  return ambient.rgb * (shape.x + shape.y + shape.z) + sunColor.rgb * max(dot(n, toSun.xyz), 0.0);
}
#else
#ifdef LIGHTS
// The light of the nearest lamps on a surface with the normal n.
vec3 PointLights(vec3 point, vec3 n) {
  vec3 sum = vec3(0);
  for (int i = 0; i < lightCount; ++i) {
    vec3 toLight = lightPositions[i].xyz - point;
    float range = length(toLight);
    float near = max(1.0 - range * lightPositions[i].w, 0.0);
    sum += lightColors[i].rgb * (near * near * (0.6 + 0.4 * dot(n, toLight) / range));
  }
  return sum;
}
#endif

// Fades a colour into the sky by its clearness. The sky is drawn behind everything, and shows
// through where the result is transparent.
vec4 Fogged(vec4 c, float clearness) {
  float visible = clamp(clearness, 0.0, 1.0);
#ifdef SEE_THROUGH
  return vec4(c.rgb, c.a * visible);
#else
  return vec4(c.rgb * visible, visible);
#endif
}
#endif
