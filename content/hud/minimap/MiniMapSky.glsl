// The sky above the map, in the colour that its scenery gives to the depth scale.

uniform vec4 _ScaleSky = vec4(0.56, 0.80, 0.90, 1.0);

vec4 shade()
{
    return _ScaleSky * tint * _Color;
}
