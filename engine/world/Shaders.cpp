/*
 * Builds the programs that draw the world, all from one long text in which defines choose the
 * branches. The text serves both stages: with VERTEX defined it works on corners, otherwise on
 * pixels. Its outer branches are the floor, a picture on the screen, sprites and, if none of these
 * is defined, models. WorldShaders keeps a place for each combination; its methods return what is
 * there or let Made build it at the first request. The formulas for light and film stand before
 * the branches, so floor, sprites and models can share them.
 */
#include "engine/world/Shaders.h"

namespace {

// Find uses a Kind as the subscript here, so the order must be that of the enum, and a new kind
// needs its word in the same place. Each word selects branches in the model part of the text,
// often one for corners and one for pixels. CLOSE has none of its own: it falls through to the
// last branch, which works out the studio light for every pixel. STAGE does the same work at the
// corners and passes on the result, while RELIEF splits it between the two.
constexpr const char* kindDefines[] = {"PAINTED",  "GLOSSY", "METAL", "FIGURE",    "STAGE",
                                       "CLOSE",    "RELIEF", "GLOW",  "BAKED",     "CROWD",
                                       "MIRRORED", "SHADOW", "SHINY", "VARNISHED", "PATTERNED"};

// The corners work out what they can, since there are far more pixels.
constexpr int textLine = __LINE__ + 1;
constexpr std::string_view text = R"(
uniform mat4 toScreen;
uniform vec3 sunFrom, sunColour, frontFrom, frontColour, sky, ground, air;
uniform float exposure;
uniform vec2 haze;  // the air is clear up to x; beyond, the view loses itself over y

// Colours are mixed as light, and a film curve brings them to the screen.
vec3 ToLight(vec3 c) { return c * (c * (c * 0.305306 + 0.682171) + 0.012523); }
vec3 ToScreen(vec3 x) {
    vec3 a = sqrt(x), b = sqrt(a);
    return 0.585122 * a + 0.783140 * b - 0.368262 * sqrt(b);
}
// Bright light keeps its colour, dark its depth; the result is as the screen wants it.
vec3 Film(vec3 x) {
    x *= 0.82;
    vec3 a = sqrt(x);
    return clamp((6.0828 * x - 0.1509 * a) / (6.1144 * x - 0.5796 * a + 1.0), 0.0, 1.0);
}
float Veil(float distance) { return 0.7 - 0.7 * exp(-max(distance - haze.x, 0.0) / haze.y); }
vec3 Film(vec3 x, float distance) {
    return Film(mix(x * exposure, air, Veil(distance)));
}
vec3 Light(vec3 n) {
    return sunColour * max(dot(n, sunFrom), 0.0) + frontColour * max(dot(n, frontFrom), 0.0) + mix(ground, sky, n.y * 0.5 + 0.5);
}

// spark: how straight a lamp is mirrored; facing: how straight one looks at it
vec3 Gloss(vec3 base, vec3 n, float spark, float facing) {
    float edge = 1.0 - max(facing, 0.0);
    edge *= edge, spark *= spark, spark *= spark, spark *= spark;  // products cost far less than powers
    spark *= spark, spark *= spark, spark *= spark;
    return base * Light(n) + sunColour * (spark * 0.5) + sky * (0.5 * edge * edge);
}
vec3 Gloss(vec3 base, vec3 n, vec3 toEye) {
    return Gloss(base, n, max(dot(n, normalize(sunFrom + toEye)), 0.0), dot(n, toEye));
}

#if defined(GROUND)  // ---------------------------------------------------------------- a floor

uniform vec3 middle, eye;
uniform vec2 size;
uniform float gleam;

#ifdef VERTEX
layout(location = 0) in vec2 at;
out vec2 uv;
out vec2 onScreen;
out float streaks, calm;
void main() {
    vec3 place = middle + vec3(at.x * size.x, 0.0, at.y * size.y);
    uv = vec2(at.x + 0.5, 0.5 - at.y);
    gl_Position = toScreen * vec4(place, 1.0);
    // Tall soft windows of light far behind the court, as the varnish mirrors them.
    vec3 way = place - eye;
    float reach = (33.0 - place.z) / max(way.z, 0.1), x = place.x + way.x * reach, y = -way.y * reach;
    float column = abs(fract(x / 9.0) - 0.5) * 9.0;
    onScreen = (gl_Position.xy + gl_Position.w) * 0.5;
    streaks = gleam * (1.0 - smoothstep(0.6, 2.4, column)) * smoothstep(12.0, 20.0, y) * (1.0 - smoothstep(30.0, 40.0, y));
    calm = smoothstep(0.3, 1.0, -gl_Position.y / gl_Position.w);  // below, where cards lie
}

#else
uniform sampler2D picture, below;  // the mirror image, and in its alpha the shadows
uniform vec3 shadow;
in vec2 uv;
in vec2 onScreen;
in float streaks, calm;
out vec4 result;
void main() {
    vec3 floor = texture(picture, uv).rgb;
    floor += (1.0 - floor) * (vec3(1.0, 0.90, 0.85) * streaks);
    floor *= 1.0 - vec3(0.24, 0.28, 0.20) * calm;
#ifdef TRACED
    vec4 seen = texture(below, onScreen * gl_FragCoord.w);
    floor = floor * (1.0 - (1.0 - shadow) * seen.a) + seen.rgb;
#endif
    result = vec4(floor, 1.0);
}
#endif

#elif defined(SOFT) || defined(COPY)  // ------------------------------------------------- a picture as it lies on the screen

uniform sampler2D picture;
uniform vec2 toPart, pixel;
uniform float penumbra;  // how much softer shadows are than the mirror image
uniform float mirror;    // how much of the mirror image is seen
uniform float grey;      // how much of the colour is taken out
#ifdef VERTEX
layout(location = 0) in vec2 at;
#ifdef COPY
void main() { gl_Position = vec4(at, 0.0, 1.0); }
#else  // only where the floor is
uniform vec3 middle;
uniform vec2 size;
void main() { gl_Position = toScreen * vec4(middle + vec3(at.x * size.x, 0.0, at.y * size.y), 1.0); }
#endif
#else
out vec4 result;
void main() {
    vec2 uv = gl_FragCoord.xy * toPart;
#ifdef COPY
    result = texture(picture, uv);
    result.rgb = mix(result.rgb, vec3(dot(result.rgb, vec3(0.299, 0.587, 0.114))), grey);
#else
    result = (texture(picture, uv + pixel * vec2(-1.5, -0.5)) + texture(picture, uv + pixel * vec2(0.5, -1.5)) +
              texture(picture, uv + pixel * vec2(1.5, 0.5)) + texture(picture, uv + pixel * vec2(-0.5, 1.5))) * 0.25;
    vec2 far = pixel * penumbra;
    float around = texture(picture, uv + far * vec2(-1.0, 0.3)).a + texture(picture, uv + far * vec2(-0.3, -0.8)).a +
                   texture(picture, uv + far * vec2(1.0, -0.3)).a + texture(picture, uv + far * vec2(0.3, 0.8)).a;
    result.a = result.a * 0.3 + around * 0.175;
    result.rgb *= mirror;
#endif
}
#endif

#elif defined(SPRITE)  // ---------------------------------------------------------------- what faces the viewer

#ifdef VERTEX
layout(location = 0) in vec3 at;
layout(location = 1) in vec2 uvAt;
layout(location = 2) in vec4 colourAt;
out vec2 uv;
out vec4 colour;
void main() {
    gl_Position = toScreen * vec4(at, 1.0);
    uv = uvAt;
    colour = colourAt;
}

#else
uniform sampler2D picture;
uniform float glow;
in vec2 uv;
in vec4 colour;
out vec4 result;
void main() {
    vec4 c = texture(picture, uv) * colour;
    result = vec4(c.rgb * c.a, c.a * (1.0 - glow));
}
#endif

#else  // ---------------------------------------------------------------- models

#ifdef BENDS
uniform vec4 bones[192];
#else
uniform vec4 bones[3];
#endif
uniform vec4 tint;
uniform vec2 scroll;
uniform float height;  // of the floor

#ifdef VERTEX
#define PASS out
#else
#define PASS in
#endif
PASS vec2 uv;
PASS vec4 colour;
PASS vec3 normal, place;
PASS vec3 veil;          // what the air adds
PASS vec3 bright, dark;  // what the light makes of white and of black
PASS float spark;        // how much of a lamp is mirrored
PASS vec3 between;       // halfway between the directions to the viewer and to the lamp
PASS float apart;        // the length of their sum, from which the viewer's follows
PASS float edge;         // 0 where it faces the viewer, 1 where it is seen from the side
PASS vec2 folds;         // how much brighter it gets where a fold leans to the right or up
PASS vec3 glints;        // the same for its gloss; z is that of a smooth surface

#ifdef STUDIO
uniform vec3 eye, wrap, edgeFrom, edgeColour, otherEdgeFrom, otherEdgeColour;
uniform vec3 gloss;  // sharpness, strength, and how much of it black has
struct Lit {
    vec3 bright, dark;
    float spark;
};
// pow() would cost more than all the rest. Rim is close to pow(x, 2.2), Spark to pow(x, sharpness).
float Rim(float x) { return x * x * (0.74 + 0.26 * x); }
float Spark(float x, float sharpness) {
    float y = 1.0 - x;
    return exp2(-1.442695 * sharpness * y * (1.0 + y * (0.5 + y * 0.333333)));
}
// `dark` holds the lights from behind at their full strength, which WithEdge then lessens.
Lit Lamps(vec3 n, float edge) {
    vec3 x = clamp((dot(n, sunFrom) + wrap) / (1.0 + wrap), 0.0, 1.0);
    vec3 behind = edgeColour * max(dot(n, edgeFrom), 0.0) + otherEdgeColour * max(dot(n, otherEdgeFrom), 0.0);
    vec3 light = mix(ground, sky, n.y * 0.5 + 0.5) + frontColour * max(dot(n, frontFrom), 0.0) +
                 mix(x, x * x * (3.0 - 2.0 * x), 0.35) * sunColour;
    float mirrored = clamp(dot(n, sunFrom) * 4.0, 0.0, 1.0) * (0.5 + 2.0 * edge * edge * edge);
    return Lit(light * exposure, behind * exposure, mirrored * gloss.y * exposure);
}
Lit WithEdge(Lit lit, float edge) {
    vec3 rim = Rim(edge) * lit.dark;
    return Lit(lit.bright + 0.55 * rim, 0.06 * rim, lit.spark);
}
Lit StudioLight(vec3 n, vec3 place) {
    vec3 toEye = normalize(eye - place);
    float edge = 1.0 - clamp(dot(n, toEye), 0.0, 1.0);
    Lit lit = WithEdge(Lamps(n, edge), edge);
    lit.spark *= Spark(max(dot(n, normalize(sunFrom + toEye)), 0.0), gloss.x);
    return lit;
}
// Bright cloth keeps its folds; the result is as the screen wants it. White would turn dark skin milky.
vec3 Studio(vec3 c, Lit lit) {
    vec3 x = ToLight(c) * lit.bright + lit.dark + sunColour * (lit.spark * (gloss.z + c)), a = sqrt(x);
    return clamp((0.3464 * x + 0.9922 * a) / (0.6463 * x - 0.1752 * a + 1.0), 0.0, 1.0);
}
#endif

#ifdef VERTEX
layout(location = 0) in vec3 at;
layout(location = 1) in vec2 uvAt;
layout(location = 2) in vec4 normalAt;
layout(location = 3) in vec4 colourAt;
layout(location = 4) in uvec4 boneNumbers;
layout(location = 5) in vec4 weights;
uniform mat4 toView;
uniform float shine, dusk, veiled;
#ifdef FIGURE
uniform vec3 toViewer, wrap, edgeFrom, edgeColour;
uniform float sheen;  // of hair: without it, black is a hole
#endif
#if defined(SHINY) || defined(VARNISHED)
uniform vec3 eye;
#endif

void main() {
#ifdef BENDS
    ivec4 b = ivec4(boneNumbers) * 3;
    vec4 w = weights;
#ifndef STUDIO
    w.xy /= w.x + w.y;  // from far away two bones a point are enough
#endif
    vec4 x = bones[b.x] * w.x + bones[b.y] * w.y, y = bones[b.x + 1] * w.x + bones[b.y + 1] * w.y,
         z = bones[b.x + 2] * w.x + bones[b.y + 2] * w.y;
#ifdef STUDIO
    x += bones[b.z] * w.z + bones[b.w] * w.w;
    y += bones[b.z + 1] * w.z + bones[b.w + 1] * w.w;
    z += bones[b.z + 2] * w.z + bones[b.w + 2] * w.w;
#endif
#else
    vec4 x = bones[0], y = bones[1], z = bones[2];
#endif
    vec4 from = vec4(at, 1.0);
    place = vec3(dot(x, from), dot(y, from), dot(z, from));
    gl_Position = toScreen * vec4(place, 1.0);
    normal = vec3(dot(x.xyz, normalAt.xyz), dot(y.xyz, normalAt.xyz), dot(z.xyz, normalAt.xyz));
    uv = uvAt + scroll;
#ifdef CROWD
    colour = colourAt;
#else
    colour = colourAt * tint;
#endif

#if defined(SHINY)  // gloss from afar
    vec3 n = normalize(normal), toEye = normalize(eye - place);
    colour = vec4(Film(Gloss(ToLight(colour.rgb), dot(n, toEye) < 0.0 ? -n : n, toEye), gl_Position.w), tint.a);
#elif defined(VARNISHED)
    vec3 toEye = normalize(eye - place);
    between = sunFrom + toEye;
    apart = length(between);
    between /= apart;
    colour = vec4(ToLight(colour.rgb), Veil(gl_Position.w));
#elif defined(PAINTED) || defined(PATTERNED)  // large and plain: the light at the corners is enough
    vec3 base = ToLight(colour.rgb);
    float inner = colourAt.a;  // a window lit from within, or a sign
    vec3 own = (inner > 0.75 ? base : vec3(1.0, 0.40, 0.085)) * inner * shine;
    vec3 seen = base * Light(normalize(normal)) * (1.0 - 0.88 * dusk * min(inner * 2.0, 1.0)) + own;
    colour = vec4(Film(seen, dot(vec4(toView[0].z, toView[1].z, toView[2].z, toView[3].z), vec4(place, 1.0))), tint.a);
#elif defined(GLOSSY)
    float far = Veil(gl_Position.w);
    bright = vec3(exposure * (1.0 - far));
    veil = air * far;
#elif defined(BAKED) || defined(CROWD)
    float far = Veil(gl_Position.w) * veiled;
    veil = Film(air, 1e6) * far;
    colour.rgb *= 1.0 - far;
#elif defined(FIGURE)  // his triangles are small
    vec3 n = normalize(normal);
    float edge = 1.0 - abs(dot(n, toViewer)), far = Veil(gl_Position.w);
    vec3 rim = edgeColour * (edge * edge * max(dot(n, edgeFrom), 0.0));
    vec3 light = sunColour * max((dot(n, sunFrom) + wrap) / (1.0 + wrap), 0.0) + frontColour * max(dot(n, frontFrom), 0.0) +
                 mix(ground, sky, n.y * 0.5 + 0.5) + 0.7 * rim;
    float strands = max(dot(n, normalize(sunFrom + toViewer)), 0.0);
    light = light * ToLight(tint.rgb) + sunColour * (sheen * (1.0 - tint.g) * strands * strands * strands * strands * strands);
    bright = light * (exposure * (1.0 - far));
    dark = mix(rim * (0.05 * exposure), air, far);  // dark skin has an edge, too
#elif defined(STAGE)
    Lit lit = StudioLight(normalize(normal), place);
    bright = lit.bright;
    dark = lit.dark;
    spark = lit.spark;
#elif defined(RELIEF)
    vec3 n = normalize(normal), toEye = normalize(eye - place);
    edge = 1.0 - dot(n, toEye);
    Lit lit = Lamps(n, min(edge, 1.0));
    bright = lit.bright;
    dark = lit.dark * clamp(2.0 - edge, 0.0, 1.0);  // else they would shine into his armpits
    spark = lit.spark;
    // Pictures of cloth and skin stand upright on a man whose arms hang at 45 degrees, so that meshes carry no tangents.
    vec2 rest = mix(vec2(0.0, 1.0), vec2(-0.7 * sign(at.x), 0.7), smoothstep(0.35, 0.5, abs(at.x)));
    vec3 up = vec3(dot(x.xy, rest), dot(y.xy, rest), dot(z.xy, rest));
    up = normalize(up - n * dot(n, up) + 1e-5);
    vec3 right = cross(n, up);
    float sun = clamp((dot(n, sunFrom) + wrap.g) * 4.0, 0.0, 1.0) / (1.0 + wrap.g);
    vec3 lamps = sunFrom * (sunColour.g * sun) + vec3(0.0, 0.5 * (sky.g - ground.g), 0.0);
    if (dot(n, frontFrom) > 0.0) lamps += frontFrom * frontColour.g;
    folds = vec2(dot(lamps, right), dot(lamps, up)) * (exposure / max(bright.g, 0.01));
    glints = normalize(sunFrom + toEye) * mat3(right, up, n);
#elif defined(MIRRORED)
    colour.rgb = Film(Light(normalize(normal)) * ToLight(colour.rgb) * (exposure * (1.0 - clamp((place.y - height) / 2.6, 0.0, 1.0))));  // varnish shows little more than legs
#endif
}

#else
uniform sampler2D picture;
out vec4 result;

#if defined(PAINTED) || defined(SHINY)
void main() { result = vec4(colour.rgb, 1.0) * colour.a; }

#elif defined(PATTERNED)  // a picture lightens and darkens it: middle grey leaves it as it is
void main() { result = vec4(colour.rgb * texture(picture, uv).rgb * 2.0, 1.0) * colour.a; }

#elif defined(SHADOW)
uniform vec3 shadow;
uniform float least;     // what lies lower throws none
uniform float thinning;  // many lamps fill in what is thrown from high above
void main() {
    if (place.y - height < least) discard;
    result = vec4(shadow, max(1.0 - (place.y - height) * thinning, 0.15));
}

#elif defined(GLOW)  // adds to what lies behind
void main() { result = vec4(colour.rgb * colour.a, 0.0); }

#elif defined(BAKED)
uniform float glow;  // 1: added to what lies behind
uniform float softness;
void main() {
    vec4 c = texture(picture, uv, softness);
    c.a *= colour.a;
    result = vec4((c.rgb * colour.rgb + veil) * c.a, c.a * (1.0 - glow));
}

#elif defined(CROWD)  // neighbours rise together, and all move to and fro between two moments
uniform float softness, now, joy, guestsJoy;
uniform vec4 guests;  // their shirts
vec4 Moment(float which, float blur) { return textureLod(picture, vec2(uv.x, (uv.y + which) * 0.25), blur); }
float Beat(float pace, float mood) { return smoothstep(0.3, 0.7, abs(fract(now * pace + mood * 1.5) - 0.5) * 2.0); }
void main() {
    vec2 group = abs(fract(uv * vec2(2.0, 0.5) + uv.yx * vec2(0.3, 0.7) + vec2(now * 0.03, 0.0)) - 0.5);
    float guest = step(2.0 / 3.0, fract(uv.x)) * guests.a;  // they sit together, between two of the three ways
    float mood = group.x + group.y;
    float risen = smoothstep(0.0, 0.1, mix(joy, guestsJoy, guest) - mood);  // a hard edge would cut people in two
    vec2 part = vec2(textureSize(picture, 0)) * vec2(1.0, 0.25);
    float blur = log2(max(abs(dFdx(uv.x)) * part.x, abs(dFdy(uv.y)) * part.y)) + softness;  // groups would tear the usual measure
    // Two of the four moments, and how much of the second: reading all four takes twice as long.
    float calm = Beat(0.4, mood), wild = Beat(2.1, mood);
    vec3 seen = vec3(0.0, 1.0, calm);
    if (risen > 0.0) seen = vec3(step(0.5, calm), 2.0 + step(0.5, wild), risen);
    if (risen >= 1.0) seen = vec3(2.0, 3.0, wild);
    vec4 c = mix(Moment(seen.x, blur), Moment(seen.y, blur), seen.z);
    vec3 shirt = mix(vec3(1.0), mix(tint.rgb, guests.rgb, guest) * 1.9, c.a * 2.0 - 1.0);  // the alpha tells who wears one
    result = vec4(c.rgb * colour.rgb * shirt / c.a + veil, 1.0);
}

#elif defined(MIRRORED)
void main() { result = vec4(texture(picture, uv).rgb * colour.rgb, 0.0); }

#elif defined(METAL)  // mirrors a hall, which is a picture of all directions
uniform mat4 toView;
void main() {
    vec3 n = normalize(mat3(toView) * normal) * (gl_FrontFacing ? 1.0 : -1.0);
    vec3 seen = texture(picture, vec2(n.x, -n.y) * 0.49 + 0.5).rgb * colour.rgb;
    result = vec4(min(seen * seen * 1.4, 1.0), 1.0) * tint.a;  // polished: its dark is deep, its colour strong
}

#elif defined(GLOSSY)
uniform vec3 eye;
void main() {
    vec3 n = normalize(normal) * (gl_FrontFacing ? 1.0 : -1.0);
    vec3 seen = Gloss(ToLight(texture(picture, uv).rgb * colour.rgb), n, normalize(eye - place));
    result = vec4(Film(seen * bright + veil), 1.0) * tint.a;
}

#elif defined(VARNISHED)  // as glossy, but without a picture, and the corners do more
void main() {
    vec3 n = normal * (inversesqrt(dot(normal, normal)) * (gl_FrontFacing ? 1.0 : -1.0));
    float mirrored = dot(n, between);
    vec3 seen = Gloss(colour.rgb, n, max(mirrored, 0.0), mirrored * apart - dot(n, sunFrom));
    result = vec4(Film(mix(seen * exposure, air, colour.a)), 1.0) * tint.a;
}

#elif defined(FIGURE)
uniform float opacity;  // by itself: a renderer in software copies much for each draw that tells the pixels something new
void main() {
    vec4 c = texture(picture, uv);
    result = vec4(Film(ToLight(c.rgb) * bright + dark), 1.0) * (c.a * opacity);
}

#elif defined(STAGE)
void main() {
    vec4 c = texture(picture, uv) * colour;
    result = vec4(Studio(c.rgb, Lit(bright, dark, spark)), 1.0) * c.a;
}

#elif defined(RELIEF)  // the corners know what a fold does to the light; per pixel, that would take half as long again
uniform sampler2D relief;
uniform vec4 reliefPart;
void main() {
    vec4 c = texture(picture, uv) * colour;
    vec2 lean = texture(relief, uv * reliefPart.zw + reliefPart.xy).xy * 2.0 - 1.0;
    float glint = Spark(clamp(dot(glints, vec3(lean, 1.0)), 0.0, 1.0), gloss.x);
    float more = max(1.0 + dot(folds, lean), 0.0);  // a steep fold may turn away from all lights
    Lit lit = WithEdge(Lit(bright * more, dark, spark * glint), clamp(edge, 0.0, 1.0));
    result = vec4(Studio(c.rgb, lit), 1.0) * c.a;
}

#else
void main() {
    vec4 c = texture(picture, uv) * colour;
    result = vec4(Studio(c.rgb, StudioLight(normalize(normal), place)), 1.0) * c.a;
}
#endif
#endif
#endif
)";

WorldShaders::Program& Made(std::unique_ptr<WorldShaders::Program>& program, const std::vector<std::string>& defines) {
    // The file and textLine tell where the text begins in this source, so that lines of the shader
    // can be matched with lines here. textLine is counted from the line directly above the text;
    // anything put between the two shifts that count. The place is filled after the Shader has
    // been made, so if that throws, it stays empty and the next request tries again. The defines
    // must name a branch that fits together, as Find takes care of for STUDIO.
    if (!program) program.reset(new WorldShaders::Program{Shader(text, __FILE__, textLine, defines)});
    return *program;
}

}  // namespace

// Picks the program for a model by how its surface is lit and whether its mesh follows bones. With
// BENDS the text has room for 192 rows, which is 64 bones of three rows each; otherwise three rows
// place the whole mesh. Bone numbers are therefore multiplied by 3: bone 5 begins at row 15.
// Studio kinds add up all four bones of a point. The others take the first two and stretch their
// weights to a sum of 1, so 0.5 and 0.3 become 0.625 and 0.375, and at least one of these two must
// not be 0.
WorldShaders::Program& WorldShaders::Find(Kind kind, bool bends) {
    // A reference to the place itself, not a copy, so that Made can fill it. The bool serves as
    // subscript 0 or 1, and a kind that is used both ways gets two programs.
    std::unique_ptr<Program>& program = solids[kind][bends];
    // Made would test the place again, but its list of strings would have to be built before every
    // call. Testing here spares that work on each draw after the first. STUDIO brings in Lit,
    // Lamps and Spark, which the STAGE, CLOSE and RELIEF branches can't do without, so those kinds
    // must lie next to each other in the enum, between Stage and StudioRelief. No branch asks for
    // STANDS or PLAIN; they merely fill the place of a define that doesn't apply.
    return program ? *program
                   : Made(program, {kindDefines[kind], bends ? "BENDS" : "STANDS",
                                    kind >= Stage && kind <= StudioRelief ? "STUDIO" : "PLAIN"});
}

// The floor, with or without what lies in the picture `below`: a mirror image in its colours and
// the shadows in its alpha. TRACED darkens the floor by the shadow and then adds the image: with a
// shadow of 0.6 and an alpha of 0.5, 1 - 0.4 * 0.5 leaves 0.8 of the floor. The corners send the
// screen position before its division by w, and each pixel multiplies by gl_FragCoord.w, which is
// 1 / w. For x 0.3 and w 2, (0.3 + 2) / 2 * 0.5 gives 0.575 of the width.
WorldShaders::Program& WorldShaders::Ground(bool traced) {
    std::unique_ptr<Program>& program = ground[traced];
    // Without TRACED the text doesn't read `below` at all, so that picture needn't exist. The
    // streaks of light and the darker strip at the lower edge of the screen come in both versions,
    // as they are worked out at the corners.
    return program ? *program : Made(program, {"GROUND", traced ? "TRACED" : "PLAIN"});
}
// Softens the picture of mirror image and shadows before the floor uses it. It draws just the
// rectangle of the floor, so it needs the same middle, size and toScreen as the floor itself. The
// colours are the mean of four nearby points, times `mirror`. The alpha takes 0.3 of that mean and
// 0.175 of each of four points further out, set by `penumbra`; 0.3 + 4 * 0.175 makes 1, so an
// evenly dark shadow keeps its strength. `mirror` leaves the alpha alone, so a weaker mirror image
// doesn't make weaker shadows.
WorldShaders::Program& WorldShaders::Soft() { return soft ? *soft : Made(soft, {"SOFT"}); }
// Copies a picture point for point, without softening. Its corners are taken as screen coordinates
// from -1 to 1 and pass through no matrix, unlike those of Soft. `toPart` turns a pixel's position
// into a place in the picture, so it must fit the size of the target. `grey` mixes in the
// brightness: 0 leaves the colours as they are, and 1 leaves shades of grey. The alpha goes
// through unchanged.
WorldShaders::Program& WorldShaders::Copy() { return copy ? *copy : Made(copy, {"COPY"}); }
// Corners arrive already placed in the world, with their own uv and colour, so there are no bones
// and no object matrix. The result has its colour multiplied by its alpha, which calls for
// blending that doesn't multiply again. `glow` then takes away alpha but not colour: at 0 a sprite
// covers what lies behind it, at 1 its alpha is 0 and it just adds light, and values between do
// some of both.
WorldShaders::Program& WorldShaders::Sprites() { return sprites ? *sprites : Made(sprites, {"SPRITE"}); }
