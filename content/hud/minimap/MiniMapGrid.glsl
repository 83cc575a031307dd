// The minimap's grid, on an image of 100 by 100 world units. _Offset is the world point in its middle.

uniform vec2 _Offset = vec2(0, 0);

const float spacing = 5.0;

vec4 shade()
{
    vec2 at = (uv - 0.5) * 100.0 + _Offset;
    vec2 toLine = abs(fract(at / spacing + 0.5) - 0.5) * spacing;
    return vec4(1.0, 1.0, 1.0, 1.0 - smoothstep(0.02, 0.08, min(toLine.x, toLine.y))) * tint * _Color;
}
