// Rock that can be cut. Its texture lies on the world, so it goes on from one piece to the next. The field says what is
// left of it: alpha for the shape, brightness for how near a blast came. The field has few pixels, so its soft edges are
// made crisp here: a line of ink, a scorched band, then the bare rock.

uniform sampler2D _FieldTex;
uniform vec4 _FieldArea = vec4(0, 0, 1, 1);
uniform float _IsDSpriteActive = 0.0;
uniform float _TextureSize = 6.0;  // units that one repeat of the rock covers
uniform float _HasTop = 0.0;       // 1 for turf, whose upper edge does not join the lower one
uniform vec4 _BaseColor = vec4(1);

const vec3 ink = vec3(0.141, 0.102, 0.180);

float above(float value, float edge)
{
    float soft = max(fwidth(value), 0.001);
    return smoothstep(edge - soft, edge + soft, value);
}

vec4 surface()
{
    vec2 at = world.xy / _TextureSize;
    if (_HasTop < 0.5) return texture(_MainTex, at);
    // A hair inside the picture, or the grass of its first row would show through in the last.
    return textureGrad(_MainTex, vec2(at.x, clamp(fract(at.y), 0.002, 0.998)), dFdx(at), dFdy(at));
}

vec4 shade()
{
    vec4 rock = surface() * tint * _Color * _BaseColor;
    if (_IsDSpriteActive < 0.5) return rock;

    vec4 field = texture(_FieldTex, (world.xy - _FieldArea.xy) / _FieldArea.zw);
    float brightness = max(field.r, max(field.g, field.b));
    vec3 color = mix(rock.rgb * 0.62, rock.rgb, above(brightness, 0.82));
    color = mix(ink, color, above(brightness, 0.37));
    return vec4(color, rock.a * above(field.a, 0.5));
}
