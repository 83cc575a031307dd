// A cell of rock, 6 by 6, or the hole behind it. Its pattern uses world coordinates, so that it continues in the next cell. The field
// contains what is left of the cell: alpha for the shape, brightness for the distance to an explosion. The field has a low resolution, so
// its soft edges are made sharp here: an ink line, a scorched band, and then the plain rock.

uniform vec2 _PatternSize = vec2(6, 6); // in world units
uniform float _WorldLod = 0.0;          // the mipmap level, which is the same for the whole view
uniform sampler2D _BelowTex;            // the next stratum
uniform vec2 _BelowSize = vec2(0, 0);   // 0 for none
uniform float _IsBelowOpen = 0.0;       // there is no rock below, so this one must be visible down to the cell's edge
uniform sampler2D _TopTex;              // a strip along the upper edge
uniform float _TopHeight = 0.0;         // 0 for none
uniform vec4 _TopTint = vec4(1.0);
uniform float _IsHollow = 0.0;
uniform vec4 _HollowTint = vec4(1.0);
uniform vec4 _BelowHollowTint = vec4(1.0);
uniform float _IsRelic = 0.0;           // a sprite in the cell, instead of the pattern
uniform vec4 _RelicLight = vec4(1.0);
uniform float _Glow = 0.0;              // how much light the brightest colours give
uniform float _BelowGlow = 0.0;

uniform float _IsDSpriteActive = 0.0;
uniform sampler2D _FieldTex;
uniform vec4 _FieldArea = vec4(0, 0, 1, 1);
uniform vec4 _Scorch = vec4(0.1, 0.06, 0.11, 0.3);
uniform float _ScorchReach = 0.82;

// Edges glow after lasers and flames.
uniform sampler2D _HeatTex;                 // the position of the heat, in a texture that repeats across the world
uniform float _HeatWidth = 0.0;             // its size; 0 if there is no heat
uniform vec4 _HeatColor = vec4(0, 0, 0, 0); // alpha decreases as the rock cools

// Rock that is too hard for the selected bomb has facets, and starts with a tape.
uniform float _HardFrom = 0.0;              // the depth at which it starts; 0 if there is none in view
uniform sampler2D _HardTex;
uniform vec2 _HardSize = vec2(4.46, 3.27);  // in world units

#pragma switch _HeatWidth with _IsDSpriteActive
#pragma switch _BelowSize
#pragma switch _TopHeight
#pragma switch _IsRelic
#pragma switch _Glow unless _HeatWidth _BelowSize _TopHeight _IsRelic
#pragma switch _HardFrom unless _HeatWidth _BelowSize _TopHeight _IsRelic
#pragma switch _IsDSpriteActive

#pragma flat _Color
#pragma flat _PatternSize
#pragma flat _HollowTint
#pragma flat _FieldArea
#pragma flat _Scorch
#pragma flat _ScorchReach

const float cell = 6.0;
const vec3 ink = vec3(0.141, 0.102, 0.180);

float above(float value, float edge)
{
    return clamp((value - edge) / max(fwidth(value) * 1.5, 0.001) + 0.5, 0.0, 1.0);
}

// Reads a pattern that repeats across the world. In software, the nearest pixel takes half the time of a filtered one. It looks the same,
// because a pattern has about as many pixels as are visible.
vec3 pattern(sampler2D picture, vec2 size)
{
#ifdef SOFTWARE
    int level = int(_WorldLod);
    ivec2 pixels = textureSize(picture, level);
    return texelFetch(picture, min(ivec2(fract(world.xy / size) * vec2(pixels)), pixels - 1), level).rgb;
#else
    return textureLod(picture, world.xy / size, _WorldLod).rgb;
#endif
}

vec3 harden(vec3 color)
{
    float below = -world.y - _HardFrom;
    vec3 facet = pattern(_HardTex, _HardSize) * 2.0;
    vec3 hard = mix(color, vec3(0.14, 0.07, 0.10), 0.5) * facet;
    color = mix(color, hard, above(below, 0.0));

    float fromEdge = 0.11 - abs(below);
    if (fromEdge < 0.0) return color;
    float stripe = abs(fract((world.x + world.y * 0.7) / 0.36) - 0.5) * 0.36;
    return mix(ink, vec3(1.0, 0.81, 0.25), above(fromEdge, 0.025) * above(stripe, 0.09));
}

vec4 surface(inout float glow)
{
#ifdef _IsRelic_ON
    return textureLod(_MainTex, uv, _WorldLod);
#else
    vec3 color = pattern(_MainTex, _PatternSize) * _HollowTint.rgb;
#ifdef _BelowSize_ON
    float height = uv.y * cell - 0.5 - 0.17 * sin(world.x * 2.1) - 0.1 * sin(world.x * 0.83 + 1.0);
    if (_IsBelowOpen > 0.5)
    {
        color = mix(color, _Scorch.rgb, _Scorch.a * (1.0 - above(height, 0.0)));
        color = mix(ink * 0.8, color, above(uv.y * cell, 0.08));
    }
    else
    {
        color = mix(pattern(_BelowTex, _BelowSize) * _BelowHollowTint.rgb, color, above(height, 0.0));
        glow = height > 0.0 ? glow : _BelowGlow;
        color = mix(color, ink, 0.4 * (above(height, -0.035) - above(height, 0.035)));
    }
#endif
#ifdef _TopHeight_ON
    // Below the strip, repeat its last, transparent row.
    vec4 top = textureLod(_TopTex, vec2(uv.x, 1.0 - (1.0 - uv.y) * cell / _TopHeight), _WorldLod);
    color = mix(color, top.rgb * _TopTint.rgb, top.a);
#endif
#if defined(_HardFrom_ON) || defined(_HeatWidth_ON) || defined(_BelowSize_ON) || defined(_TopHeight_ON)
    if (_HardFrom > 0.0) color = harden(color);
#endif
    return vec4(color, 1.0);
#endif
}

// Reads the field, and extrapolates it over its outermost half pixels. Otherwise, lines would have a step at the border of two cells.
vec4 fieldAt(vec2 place)
{
    vec2 pixel = 1.0 / vec2(textureSize(_FieldTex, 0));
    vec2 within = clamp(place, pixel * 0.5, 1.0 - pixel * 0.5), beyond = (place - within) / pixel;
    vec4 field = texture(_FieldTex, within);
    return field + (field - texture(_FieldTex, within - sign(beyond) * pixel)) * max(abs(beyond.x), abs(beyond.y));
}

vec4 shade()
{
    float ownLight = _Glow;
    vec4 rock = surface(ownLight) * tint * _Color;
#ifdef _IsDSpriteActive_ON
    vec4 field = fieldAt((world.xy - _FieldArea.xy) / _FieldArea.zw);
    float brightness = max(field.r, max(field.g, field.b));
    rock.rgb = mix(rock.rgb, _Scorch.rgb * _Color.rgb, _Scorch.a * (1.0 - above(brightness, _ScorchReach)));
    rock.rgb = mix(ink * 0.8, rock.rgb, above(brightness, 0.37));
#ifdef _HeatWidth_ON
    float hot = _HeatColor.a * (1.0 - _IsHollow) * min(texture(_HeatTex, world.xy / _HeatWidth).a * 2.5, 1.0);
    float glow = hot * (1.0 - smoothstep(0.6, 1.0, brightness));
    emission = glow * mix(_HeatColor.rgb, vec3(1.1), hot * hot * 0.8 * (1.0 - above(brightness, 0.37)));
    rock.rgb *= 1.0 - 0.7 * glow;
#endif
    rock.a *= above(field.a, 0.5);
#endif
#if defined(_Glow_ON) || defined(_HeatWidth_ON) || defined(_BelowSize_ON) || defined(_TopHeight_ON) || defined(_IsRelic_ON)
    ownLight *= clamp(max(rock.r, max(rock.g, rock.b)) * 4.0 - 2.4, 0.0, 1.0);
    emission += rock.rgb * ownLight;
    rock.rgb *= 1.0 - ownLight;
#endif
#ifdef _IsRelic_ON
    rock.rgb *= _RelicLight.rgb;
#endif
    return rock;
}
