// A gradient from the horizon upwards.
#define RAW
uniform vec4 _Top = vec4(1.0);
uniform vec4 _Bottom = vec4(1.0);
uniform vec4 _Horizon; // its height in the picture, and 1 / the height of the gradient

vec4 shade()
{
    return vec4(mix(_Bottom.rgb, _Top.rgb, clamp((uv.y - _Horizon.x) * _Horizon.y, 0.0, 1.0)), 1.0);
}
