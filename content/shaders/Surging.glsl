// Water that sloshes, less and less as the value falls to 0.

uniform float _Panner = 0.0;

vec4 shade()
{
    vec2 at = uv + vec2(0.0, 0.12 * _Panner * sin(uv.x * 8.0 + _Panner * 26.0));
    return texture(_MainTex, at) * tint * _Color;
}
