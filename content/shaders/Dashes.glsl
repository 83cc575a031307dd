// A line of moving dashes. _Length is the line's length, so that the dashes keep theirs.

uniform float _Length = 1.0;

vec4 shade()
{
    return vec4(tint.rgb, tint.a * step(fract(uv.y * _Length * 2.5 + _Time * 2.0), 0.6));
}
