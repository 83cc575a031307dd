// The depth scale of the HUD: the sky and the rock of the stratum in view, with a mark every 20 metres. uv2.y is the depth at its middle.

uniform float _Metres = 400.0; // from its upper end to its lower one
uniform float _Aspect = 26.0;
uniform vec4 _ScaleSky = vec4(0.56, 0.80, 0.90, 1.0); // these two come from the map's DepthScaleColors
uniform vec4 _ScaleRock = vec4(0.72, 0.45, 0.27, 1.0);
uniform float _HardMetres = 0.0; // from here on, the rock is too hard for the selected bomb; 0 for none

vec4 shade()
{
    float metres = uv2.y + (0.5 - uv.y) * _Metres;
    vec3 colour = metres < 0.0 ? _ScaleSky.rgb : _ScaleRock.rgb * (metres < 10.0 ? 1.3 : 1.0);

    float mark = floor(metres / 20.0 + 0.5);
    bool isLong = mod(mark, 5.0) < 0.5;
    float ink = 1.0 - smoothstep(0.7, 1.4, abs(metres - mark * 20.0));
    if (mark > 0.5 && (isLong || uv.x > 0.55)) colour = mix(colour, vec3(0.14, 0.10, 0.18), ink * 0.6);

    float below = metres - _HardMetres;
    if (_HardMetres > 0.0 && below > -6.0)
    {
        float stripe = abs(fract((metres / _Metres * _Aspect + uv.x * 0.7) / 0.9) - 0.5);
        vec3 tape = stripe < 0.25 ? vec3(0.14, 0.10, 0.18) : vec3(1.0, 0.81, 0.25);
        colour = below < 6.0 ? tape : mix(colour * 0.45, tape, stripe < 0.38 ? 0.0 : 0.8);
    }

    // Round ends.
    vec2 fromAxis = vec2(uv.x - 0.5, max(abs(uv.y - 0.5) * _Aspect - (_Aspect - 1.0) * 0.5, 0.0));
    return vec4(colour, 1.0 - smoothstep(0.46, 0.5, length(fromAxis))) * tint * _Color;
}
