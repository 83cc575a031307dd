// A kind of ground on the minimap: its pattern, faded towards its average colour so that icons stand out.

uniform sampler2D _Pattern;
uniform vec2 _Tiling = vec2(1, 1);
uniform vec2 _Offset = vec2(0, 0);

vec4 shade()
{
    vec2 at = (uv * _Tiling + _Offset) * vec2(1.0, 1.5); // patterns are 3 wide to 2 high
    vec3 average = textureLod(_Pattern, vec2(0.5), 12.0).rgb;
    return vec4(mix(average, texture(_Pattern, at).rgb, 0.6) * 0.86, 1.0) * tint * _Color;
}
