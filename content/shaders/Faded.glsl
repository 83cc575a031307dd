// A plain sprite whose colour and opacity code can change through _BaseColor.

uniform vec4 _BaseColor = vec4(1.0);

vec4 shade()
{
    return texture(_MainTex, uv) * tint * _BaseColor;
}
