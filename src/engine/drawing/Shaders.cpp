#include "engine/drawing/Shaders.h"

namespace engine::shaders {

// Chance in each cell, and what runs smoothly from one to the next. Both repeat after so many cells.
// The half is for cards that divide a little short: 14 by 14 must not leave 14.
static const std::string NOISE = R"(
float Chance(vec2 cell, vec2 cells) {
    vec3 q = fract(vec3(floor(mod(cell + 0.5, cells)).xyx) * 0.1031);
    q += dot(q, q.yzx + 33.33);
    return fract((q.x + q.y) * q.z);
}
float Noise(vec2 p, vec2 cells) {
    vec2 cell = floor(p), f = fract(p);
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(Chance(cell, cells), Chance(cell + vec2(1, 0), cells), f.x),
               mix(Chance(cell + vec2(0, 1), cells), Chance(cell + vec2(1, 1), cells), f.x), f.y);
}
float Noise(vec2 p) { return Noise(p, vec2(1024.0)); }
)";

// Colours are authored as they look; light adds up in their squares, which is close to how it really does.
const char* const LIGHT = R"(
uniform vec3 eye;
uniform vec3 sun;                           // towards it
uniform vec3 sunColour;
uniform vec3 above;
uniform vec3 below;
uniform vec4 fog;                           // colour, density

// A soft step between light and shade, as painted toys have it.
float LightOf(float toSun) { return mix(smoothstep(-0.08, 0.42, toSun), max(toSun, 0.0), 0.35); }
vec3 AmbientOf(vec3 n) { return mix(below, above, n.y * 0.5 + 0.5); }
vec3 LightOn(vec3 n) { return sunColour * LightOf(dot(n, sun)) + AmbientOf(n); }
float Depth(float height) { return 0.88 + 0.12 * clamp(height * 1.6, 0.0, 1.0); }      // less light reaches down
// Light as it looks: warm where it is bright, cool in the depths, nothing burnt out, and far away lost in the air.
vec3 Toned(vec3 colour, vec3 place) {
    float bright = dot(colour, vec3(0.3, 0.59, 0.11));
    colour = mix(vec3(bright), colour, 1.12);
    colour += vec3(0.012, 0.0, -0.012) * (bright - 0.4) * 2.0;
    colour -= max(colour - 0.82, 0.0) * 0.42;
    vec3 far = (place - eye) * fog.w;
    return clamp(mix(fog.rgb, colour, exp(-dot(far, far))), 0.0, 1.0);
}
vec3 Developed(vec3 light, vec3 place) { return Toned(sqrt(max(light, 0.0)), place); }
)";

// With SHADED defined it works out the light, too, for shapes without a pattern: a processor that draws does that for few corners
// instead of many pixels. With SHARP defined it knows no round edges, which cost every corner something.
const char* const SOLID_VERTEX = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec3 corner;
layout(location = 3) in vec2 uv;
layout(location = 4) in vec4 rowX;
layout(location = 5) in vec4 rowY;
layout(location = 6) in vec4 rowZ;
layout(location = 7) in vec4 colour;
layout(location = 8) in vec4 second;
layout(location = 9) in vec4 surface;       // glow, shine, pattern, taper
layout(location = 10) in vec2 offset;       // of the picture
uniform mat4 view;                          // world to clip space
#ifndef SHADED
uniform vec3 eye;
#endif
uniform vec2 rimWidth;                      // metres, and metres more for each metre away
uniform int rounding;                       // 0 none, 1 capsule, 2 box
uniform int ownPattern;                     // 1: it turns with the shape; else it lies in the world, across all floors
uniform vec4 pictureScale;
uniform float layers[9];                    // of `patterns`, by pattern
out vec3 place;
out vec3 facing;
out vec3 patternPlace;
out vec3 patternFacing;
out float height;                           // 0 to 1 within the shape
out vec2 picturePlace;
flat out vec4 tone;
flat out vec4 tone2;
flat out vec4 look;
flat out float layer;
#ifdef SHADED
out vec3 shade;
#endif

void main() {
    vec3 x = vec3(rowX.x, rowY.x, rowZ.x), y = vec3(rowX.y, rowY.y, rowZ.y), z = vec3(rowX.z, rowY.z, rowZ.z);
    vec3 squares = max(vec3(dot(x, x), dot(y, y), dot(z, z)), vec3(1e-10)), size = sqrt(squares);
    vec3 local = position;
    vec3 n = normal;
#ifndef SHARP
    if (rounding > 0) {
        float least = min(size.x, min(size.y, size.z));
        vec3 radius = rounding == 1 ? vec3(size.x, min(min(size.x, size.z), size.y), size.z) * 0.5 : vec3(least * 0.24);
        local = corner * (1.0 - 2.0 * radius / size) + position * radius / size;
        if (rounding == 1) local.xz = position.xz * 0.5;
        n = normal * size / radius;         // undone below
    }
#endif
    float widening = mix(1.0, surface.w, local.y + 0.5);
    local.xz *= widening;
    n.y += (1.0 - surface.w) * 0.5 * length(n.xz);
    vec4 at = vec4(local, 1.0);
    place = vec3(dot(rowX, at), dot(rowY, at), dot(rowZ, at));
    n /= squares;
    facing = normalize(x * n.x + y * n.y + z * n.z);
    patternPlace = ownPattern == 1 ? local * size : place;
    patternFacing = ownPattern == 1 ? n * size : facing;
    height = local.y + 0.5;
    picturePlace = uv * pictureScale.xy + offset;
    tone = colour;
    tone2 = second;
    look = surface;
    layer = layers[int(surface.z + 0.5)];
    place += facing * (rimWidth.x + rimWidth.y * distance(place, eye));
    gl_Position = view * vec4(place, 1.0);
#ifdef SHADED
    vec3 own = colour.rgb * colour.rgb;
    vec3 lit = own * LightOn(facing) * Depth(height);
    shade = Developed(mix(lit, own * 1.25, surface.x), place);
#endif
}
)";

const char* const SHADED_FRAGMENT = R"(
in vec3 shade;
out vec4 result;
void main() { result = vec4(shade, 1.0); }
)";

// What SOLID_FRAGMENT has painted with BARE defined.
const char* const GROUND_FRAGMENT = R"(
in vec3 place;
in vec2 picturePlace;
uniform sampler2D picture;
out vec4 result;
void main() {
    result = vec4(Toned(texture(picture, picturePlace).rgb * sqrt(2.0 * LightOn(vec3(0.0, 1.0, 0.0))), place), 1.0);
}
)";

const char* const SHADOW_FRAGMENT = R"(
void main() {}
)";

// Every other pixel, so that parts which lie over each other look as one.
const char* const VEIL_FRAGMENT = R"(
out vec4 result;
void main() {
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    if ((pixel.x + pixel.y) % 2 == 0) discard;
    result = vec4(0.68, 0.92, 1.0, 1.0);
}
)";
const char* const RIM_FRAGMENT = R"(
flat in vec4 tone;
in vec3 place;
uniform vec4 fog;                           // colour, density
uniform vec3 eye;
out vec4 result;
void main() {
    vec3 dark = tone.rgb * tone.rgb * vec3(0.30, 0.20, 0.24) + vec3(0.012, 0.006, 0.014);
    float far = distance(place, eye) * fog.w;
    result = vec4(mix(fog.rgb, sqrt(dark), exp(-far * far)), 1.0);
}
)";

// With BARE defined it tells the light that comes back as a share of what lies on flat ground, which may be up to twice as much.
// With PLAIN defined it leaves out pictures, shadows, gleams and moving water: a processor that draws pays for every branch.
const std::string SOLID_FRAGMENT = NOISE + R"(
in vec3 place;
in vec3 facing;
in vec3 patternPlace;
in vec3 patternFacing;
in float height;
in vec2 picturePlace;
flat in vec4 tone;
flat in vec4 tone2;
flat in vec4 look;
flat in float layer;
uniform vec4 pictureScale;
uniform float time;
uniform mat4 shadowView;
uniform float shadow;                       // how dark; 0: there is no map
uniform float shadowTexel;
uniform sampler2DShadow shadowMap;
uniform sampler2D picture;
uniform highp sampler2DArray patterns;
uniform int pictured;
uniform int lit;
out vec4 result;

vec3 Patterned(vec3 base) {
    int kind = int(look.z + 0.5);
    if (kind == 0) return base;
    vec3 other = mix(base * 0.82, tone2.rgb, tone2.a);
    vec3 n = abs(normalize(patternFacing)), q = patternPlace;
    vec2 p = n.y > 0.6 ? q.xz : n.x > n.z ? q.zy : q.xy;
#ifndef PLAIN
    if (kind == 6) {                        // water moves
        vec2 drift = p + vec2(time * 0.12, time * 0.07);
        float net = abs(Noise(drift * 1.6) - Noise(drift * 1.6 + vec2(time * 0.25, 4.0)));
        return mix(mix(base, other, Noise(p * 0.4)), vec3(0.95, 1.0, 1.0), smoothstep(0.055, 0.0, net) * 0.45);
    }
#endif
    vec4 drawn = texture(patterns, vec3(p / 12.0, layer));
    vec3 colour = mix(base, other, drawn.r) * drawn.g * 2.0;
    return mix(colour, drawn.a > 0.5 ? vec3(1.0, 0.96, 0.88) : vec3(1.0, 0.80, 0.32), drawn.b);
}

float Lit(vec3 n) {
    if (shadow <= 0.0) return 1.0;
    vec4 at = shadowView * vec4(place + n * 0.05, 1.0);
    vec3 p = at.xyz / at.w * 0.5 + 0.5;
    vec2 edge = min(p.xy, 1.0 - p.xy);
    if (min(edge.x, edge.y) < 0.0 || p.z > 1.0) return 1.0;
    p.z -= 0.0006;
    vec2 wide = shadowTexel * vec2(1.6, 0.6);       // four looks around, each smooth by itself
    float sum = texture(shadowMap, vec3(p.xy + wide, p.z)) + texture(shadowMap, vec3(p.xy - wide, p.z)) +
                texture(shadowMap, vec3(p.xy + vec2(-wide.y, wide.x), p.z)) + texture(shadowMap, vec3(p.xy + vec2(wide.y, -wide.x), p.z));
    return mix(1.0, sum * 0.25, smoothstep(0.0, 0.06, min(edge.x, edge.y)));
}

void main() {
    vec3 n = normalize(facing);
    if (!gl_FrontFacing) n = -n;
    vec4 base = tone;
#ifndef PLAIN
    if (pictured == 1) {
        // One that is scaled to fit several times is tiled; others keep their edges.
        vec2 place = max(pictureScale.x, pictureScale.y) > 1.0 ? fract(picturePlace) : picturePlace;
        vec4 drawn = textureGrad(picture, place, dFdx(picturePlace), dFdy(picturePlace));
        if (drawn.a < 0.02) discard;
        base = vec4(drawn.rgb / drawn.a * tone.rgb, drawn.a * tone.a);
    }
#endif
    vec3 colour = Patterned(base.rgb);
    colour *= colour;
    if (lit == 1) {
        vec3 towards = normalize(eye - place);
        float toSun = dot(n, sun);
        float seen = 1.0;
#ifndef PLAIN
        seen = toSun > -0.08 ? Lit(n) : 0.0;
#endif
        float light = LightOf(toSun) * mix(1.0, seen, shadow);
        vec3 shaded = colour * (sunColour * light + AmbientOf(n));
#ifndef PLAIN
        float grazing = 1.0 - clamp(dot(n, towards), 0.0, 1.0);
        shaded += above * colour * pow(grazing, 3.0) * 0.55 * (0.4 + 0.6 * max(n.y, 0.0));
        float gleam = pow(max(dot(n, normalize(sun + towards)), 0.0), mix(12.0, 60.0, look.y));
        shaded += sunColour * gleam * look.y * 0.5 * light;
#endif
        if (look.z < 0.5) shaded *= Depth(height);
        colour = mix(shaded, colour * 1.25, look.x);
    }
#ifdef BARE
    result = vec4(sqrt(colour * 0.5 / LightOn(vec3(0.0, 1.0, 0.0))), 1.0);
#else
    result = vec4(Developed(colour, place) * base.a, base.a);
#endif
}
)";

const char* const QUAD_VERTEX = R"(
layout(location = 0) in vec2 corner;
layout(location = 1) in vec3 centre;
layout(location = 2) in vec3 right;
layout(location = 3) in vec3 up;
layout(location = 4) in vec4 data;
layout(location = 5) in vec4 colour;
layout(location = 6) in vec2 figure;
uniform mat4 view;
uniform vec3 nearer;                        // towards the eye; so that what has a body isn't cut by the ground
out vec2 at;
flat out vec4 values;
flat out vec4 tone;
flat out vec2 kind;
void main() {
    at = corner;
    values = data;
    tone = colour;
    kind = figure;
    vec3 place = centre + right * corner.x + up * corner.y;
    gl_Position = view * vec4(place, 1.0);
    vec4 before = view * vec4(place + nearer * length(up), 1.0);
    gl_Position.z = before.z / before.w * gl_Position.w;
}
)";

// `at` runs from -1 to 1. The figures stand in the order of DrawList::Figure.
const std::string QUAD_FRAGMENT = NOISE + R"(
in vec2 at;
flat in vec4 values;
flat in vec4 tone;
flat in vec2 kind;
uniform sampler2D picture;
uniform float time;
out vec4 result;
const float PI = 3.14159265;

float Within(float distance) {              // smooth by a pixel
    float pixel = max(fwidth(distance), 1e-4);
    return clamp(0.5 - distance / pixel, 0.0, 1.0);
}
// An area that will be hit, `edge` metres from its border. Its rim is light with a dark line around it: one of them shows on any ground.
vec4 Preview(float edge, bool isFilled) {
    const vec3 CREAM = vec3(1.0, 0.96, 0.85), BARK = vec3(0.17, 0.08, 0.05);
    const float LINE = 0.045, RIM = 0.15;   // metres
    float pixel = max(fwidth(edge), 1e-4);
    float line = clamp((LINE - edge) / pixel + 0.5, 0.0, 1.0), rim = clamp((RIM - edge) / pixel + 0.5, 0.0, 1.0);
    vec3 colour = mix(mix(tone.rgb, CREAM, rim), BARK, line);
    float alpha = mix(tone.a * (isFilled ? 0.85 : 0.4), min(1.0, tone.a * 1.4), rim);
    return vec4(colour, alpha * clamp(edge / pixel + 0.5, 0.0, 1.0));
}

void main() {
    int figure = int(kind.x + 0.5);
    float r = length(at);
    float alpha = 0.0;
    vec3 colour = tone.rgb;
    if (figure == 0) {
        vec4 drawn = texture(picture, vec2(at.x, -at.y) * 0.5 + 0.5);
        result = vec4(drawn.rgb * tone.rgb, drawn.a) * tone.a;
        result.a *= 1.0 - kind.y;
        return;
    } else if (figure == 1) {               // dot
        alpha = pow(max(1.0 - r, 0.0), 1.6);
        colour = mix(colour, vec3(1.0), smoothstep(0.55, 0.0, r) * 0.6 * kind.y);
    } else if (figure == 2) {               // spark
        float thin = abs(at.x) / max(1.0 - abs(at.y), 0.001);
        alpha = smoothstep(1.0, 0.1, thin) * (1.0 - abs(at.y));
        colour = mix(colour, vec3(1.0), smoothstep(0.5, 0.0, thin) * 0.7);
    } else if (figure == 3) {               // puff
        float bumps = 0.025 * sin((atan(at.y, at.x) + values.x * 20.0) * 6.0);
        alpha = smoothstep(0.94, 0.80, r + bumps);
        vec2 light = at - vec2(-0.25, 0.35);
        colour *= mix(1.06, 0.80, smoothstep(0.2, 1.2, length(light)));
    } else if (figure == 4) {               // ring
        alpha = smoothstep(0.16, 0.0, abs(r - 0.84)) + 0.18 * smoothstep(0.9, 0.2, r) * smoothstep(0.0, 0.8, r);
    } else if (figure == 5) {               // star with four beams
        vec2 q = abs(at);
        float beams = max(0.0, 1.0 - (sqrt(q.x) + sqrt(q.y)));
        alpha = smoothstep(0.0, 0.12, beams) + pow(max(1.0 - r, 0.0), 3.0) * 0.7;
        colour = mix(colour, vec3(1.0), smoothstep(0.05, 0.4, beams));
    } else if (figure == 6) {               // leaf
        float wide = 0.42 * (1.0 - at.y * at.y) * (1.0 - 0.25 * at.y);
        alpha = Within((abs(at.x) - wide) * 0.8);
        colour *= at.x > 0.0 ? 1.0 : 0.86;
    } else if (figure == 7) {               // drop
        float wide = at.y < -0.3 ? sqrt(max(0.25 - (at.y + 0.3) * (at.y + 0.3), 0.0)) * 1.1 : 0.55 * (1.0 - (at.y + 0.3) / 1.3);
        alpha = Within(abs(at.x) - wide);
        colour = mix(colour, vec3(1.0), smoothstep(0.2, 0.0, distance(at, vec2(-0.15, -0.3))) * 0.8);
    } else if (figure == 8) {               // flame
        vec2 q = at;
        q.x += (Noise(vec2(q.y * 2.0 - time * 4.0, values.x * 9.0)) - 0.5) * 0.35 * (q.y + 1.0);
        float wide = 0.62 * sqrt(clamp((1.0 - q.y) * 0.5, 0.0, 1.0)) * smoothstep(-1.0, -0.55, q.y);
        float inside = wide - abs(q.x);
        alpha = smoothstep(0.0, 0.10, inside);
        colour = mix(colour, vec3(1.0, 0.93, 0.55), smoothstep(0.10, 0.42, inside - q.y * 0.12));
    } else if (figure == 9) {               // slash: a sickle
        float outer = length(at + vec2(0.0, 0.10)) - 1.0, inner = length(at + vec2(0.0, 0.45)) - 1.08;
        float blade = max(outer, -inner);
        alpha = smoothstep(0.0, -0.05, blade) * mix(0.3, 1.0, smoothstep(-0.13, -0.05, outer));     // what it passes over stays in sight
        colour = mix(colour, vec3(1.0), smoothstep(0.03, -0.10, outer));
    } else if (figure == 10) {              // shard
        alpha = Within(max(abs(at.x) * 1.6 + at.y * 0.7, abs(at.y)) - 0.7);
        colour *= at.x + at.y * 0.4 > 0.0 ? 1.12 : 0.82;
    } else if (figure == 11) {              // heart
        vec2 q = vec2(abs(at.x), at.y + 0.25) * 1.15;
        float rise = q.y - 0.62 * sqrt(q.x), heart = q.x * q.x + rise * rise - 0.62;     // pow() knows no negative numbers
        alpha = Within(heart * 0.6);
    } else if (figure == 12) {              // plus
        vec2 q = abs(at);
        alpha = Within(min(max(q.x - 0.26, q.y - 0.8), max(q.y - 0.26, q.x - 0.8)));
    } else if (figure == 13) {              // note
        float head = length((at - vec2(-0.25, -0.55)) * vec2(0.8, 1.1)) - 0.28;
        float stem = max(abs(at.x - 0.06) - 0.06, abs(at.y - 0.1) - 0.66);
        float flag = max(abs(at.y - 0.62 + at.x * 0.5) - 0.13, abs(at.x - 0.3) - 0.28);
        alpha = Within(min(head, min(stem, flag)));
    } else if (figure == 14) {              // ring on the ground: width, dashes, turn
        float wide = values.x;
        float band = smoothstep(0.0, 0.05, r - (1.0 - wide)) * smoothstep(1.0, 0.95, r);
        float turn = atan(at.x, at.y) / (2.0 * PI) + values.z;
        if (values.y > 0.5) band *= smoothstep(0.36, 0.30, abs(fract(turn * values.y) - 0.5));
        alpha = band + 0.16 * smoothstep(0.2, 1.0, r) * step(r, 1.0 - wide);
    } else if (figure == 15) {              // soft shade under a body
        alpha = smoothstep(1.0, 0.25, r);
    } else if (figure >= 16) {              // areas that fill: share, …, half their width in metres
        vec4 area;
        if (figure == 18) {                 // path: half its length
            vec2 edge = (1.0 - abs(at)) * values.wy;
            area = Preview(min(edge.x, edge.y), at.y < values.x * 2.0 - 1.0);
        } else {
            float edge = 1.0 - r;
            if (figure == 17)               // sector: cosine and sine of half its angle
                edge = min(edge, -dot(vec2(abs(at.x), at.y), vec2(values.y, -values.z)));
            area = Preview(edge * values.w, r < values.x);
        }
        result = vec4(area.rgb * area.a, area.a * (1.0 - kind.y));
        return;
    }
    alpha = clamp(alpha, 0.0, 1.0) * tone.a;
    result = vec4(colour * alpha, alpha * (1.0 - kind.y));
}
)";

const char* const RIBBON_VERTEX = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 colour;
layout(location = 2) in vec3 along;         // along, across (-1 to 1), glow
uniform mat4 view;
out vec4 tone;
out vec3 at;
void main() {
    tone = colour;
    at = along;
    gl_Position = view * vec4(position, 1.0);
}
)";

const char* const RIBBON_FRAGMENT = R"(
in vec4 tone;
in vec3 at;
uniform sampler2D picture;
uniform int pictured;
out vec4 result;
void main() {
    float across = abs(at.y);
    float alpha = tone.a * smoothstep(1.0, 0.65, across);
    vec3 colour = mix(tone.rgb, vec3(1.0), smoothstep(0.5, 0.0, across) * 0.55 * at.z);
    if (pictured == 1) {
        vec2 place = vec2(at.x, at.y * 0.5 + 0.5);
        vec4 drawn = textureGrad(picture, vec2(fract(place.x), place.y), dFdx(place), dFdy(place));
        colour *= drawn.rgb / max(drawn.a, 0.01);
        alpha *= drawn.a;
    }
    result = vec4(colour * alpha, alpha * (1.0 - at.z));
}
)";

const char* const SCREEN_VERTEX = R"(
out vec2 at;
void main() {
    at = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    gl_Position = vec4(at, 1.0, 1.0);
}
)";

// Everything is counted in cells of which a whole number fits into the texture, so that it repeats.
const std::string PATTERN_FRAGMENT = NOISE + R"(
in vec2 at;
uniform int kind;
out vec4 result;

float Noise(vec2 uv, float count) { return Noise(uv * count, vec2(count)); }

// Distance to the edge of the nearest of many stones, and a chance for each stone.
vec2 Stones(vec2 uv, float count) {
    vec2 cells = vec2(count), p = uv * cells, cell = floor(p);
    float first = 8.0, next = 8.0, which = 0.0;
    for (int j = -1; j <= 1; ++j)
        for (int i = -1; i <= 1; ++i) {
            vec2 at = cell + vec2(i, j);
            vec2 centre = at + 0.5 + (vec2(Chance(at, cells), Chance(at + 7.0, cells)) - 0.5) * 0.6;
            vec2 away = abs(p - centre);
            float far = max(away.x, away.y) * 0.55 + length(away) * 0.45;
            if (far < first) { next = first; first = far; which = Chance(at + 3.0, cells); }
            else next = min(next, far);
        }
    return vec2(next - first, which);
}

vec4 Meadow(vec2 uv) {
    float broad = Noise(uv, 3.0) * 0.6 + Noise(uv, 9.0) * 0.4;
    // Blades: strokes that end in a point, in rows that overlap.
    float light = 0.0;
    for (int row = 0; row < 2; ++row) {
        vec2 cells = vec2(132.0, 40.0), p = uv * cells;
        p.y += Chance(vec2(floor(p.x), float(row)), cells) * 6.0;
        p += float(row) * vec2(0.5, 0.37);
        float which = Chance(floor(p) + float(row) * 5.0, cells);
        vec2 f = fract(p);
        float wide = 0.46 * (1.0 - f.y);
        float inside = smoothstep(wide, wide - 0.2, abs(f.x - 0.5)) * smoothstep(0.0, 0.25, f.y);
        light += inside * (which > 0.66 ? 0.11 : which < 0.2 ? -0.07 : 0.0);
    }
    vec2 cells = vec2(27.0), cell = floor(uv * cells);
    vec2 centre = vec2(Chance(cell + 1.0, cells), Chance(cell + 9.0, cells)) * 0.6 + 0.2;
    vec2 away = fract(uv * cells) - centre;
    float petals = 0.07 + 0.025 * cos(atan(away.y, away.x) * 5.0);
    float flower = smoothstep(petals + 0.02, petals - 0.02, length(away)) * step(0.78, Chance(cell + 4.0, cells)) * step(0.52, Noise(uv + 0.3, 4.0));
    return vec4(smoothstep(0.40, 0.62, broad), 0.5 + light * 0.5 + (Noise(uv, 24.0) - 0.5) * 0.03, flower, Chance(cell + 2.0, cells));
}

void main() {
    vec2 uv = at * 0.5 + 0.5;
    result = vec4(0.0, 0.5, 0.0, 1.0);
    if (kind == 1) result = Meadow(uv);
    else if (kind == 2) {                   // sand
        float ripple = sin((uv.y * 13.0 + Noise(uv, 8.0) * 0.8 + uv.x * 2.0) * 6.2831853) * 0.5 + 0.5;
        float grain = Noise(uv, 190.0) - 0.5;
        result = vec4(smoothstep(0.35, 0.75, Noise(uv, 4.0)) * 0.75 + ripple * 0.16, 0.5 + grain * 0.035, 0.0, 1.0);
    } else if (kind == 3) {                 // paving
        vec2 stone = Stones(uv, 14.0);
        float face = smoothstep(0.03, 0.12, stone.x);
        result = vec4(1.0 - face, mix(0.45, (0.92 + stone.y * 0.16) * (0.96 + 0.08 * Noise(uv, 60.0)) * 0.5, face), 0.0, 1.0);
    } else if (kind == 4) {                 // planks
        vec2 cells = vec2(30.0, 6.0);
        float plank = floor(uv.x * cells.x), along = uv.y * cells.y + Chance(vec2(plank, 3.0), cells) * 6.0;
        float gap = clamp(smoothstep(0.46, 0.5, abs(fract(uv.x * cells.x) - 0.5)) + smoothstep(0.488, 0.5, abs(fract(along) - 0.5)), 0.0, 1.0);
        float tint = Chance(vec2(plank, floor(along)), cells), grain = Noise(vec2(uv.x * 8.0, uv.y), 33.0);
        result = vec4(gap, mix((0.9 + tint * 0.16 + grain * 0.08) * 0.5, 0.35, gap), 0.0, 1.0);
    } else if (kind == 5) result.r = smoothstep(0.35, 0.7, Noise(uv, 15.0) * 0.7 + Noise(uv, 48.0) * 0.3);
    else if (kind == 6) {                   // water that stands still, for plain pictures
        float net = abs(Noise(uv, 19.0) - Noise(uv + vec2(0.0, 0.2), 19.0));
        result = vec4(Noise(uv, 5.0), 0.5, smoothstep(0.055, 0.0, net) * 0.45, 1.0);
    } else if (kind == 7) {                 // snow
        vec2 cells = vec2(168.0);
        result = vec4(smoothstep(0.4, 0.75, Noise(uv, 5.0)) * 0.6, 0.5 + step(0.985, Chance(floor(uv * cells), cells)) * 0.04, 0.0, 1.0);
    } else if (kind == 8) {                 // checks of a metre
        vec2 tile = floor(uv * 12.0);
        result.r = mod(tile.x + tile.y, 2.0);
    }
}
)";

const char* const SKY_FRAGMENT = R"(
in vec2 at;
uniform vec3 forward;
uniform vec3 right;                         // as far as the right edge is away at 1 m
uniform vec3 up;
uniform vec3 top;
uniform vec3 bottom;
uniform vec4 fog;
uniform vec3 sun;
out vec4 result;
void main() {
    vec3 way = normalize(forward + right * at.x + up * at.y);
    vec3 colour = mix(bottom, top, smoothstep(0.0, 0.55, way.y));
    colour += vec3(0.25, 0.18, 0.06) * pow(max(dot(way, sun), 0.0), 24.0);
    if (fog.w > 0.0) colour = mix(fog.rgb, colour, smoothstep(0.0, 0.22, way.y));
    result = vec4(colour, 1.0);
}
)";

const char* const VIGNETTE_FRAGMENT = R"(
in vec2 at;
out vec4 result;
void main() {
    float alpha = smoothstep(0.75, 1.75, length(at * vec2(0.85, 1.0))) * 0.34;
    result = vec4(vec3(0.10, 0.05, 0.16) * alpha, alpha);
}
)";

}  // namespace engine::shaders
