namespace Engine;

/// <summary>Adds the code of a mask to a shader. The surface is visible depending on the alpha of the mask's sprite.</summary>
static class MaskCode
{
    public static string Around(string shader) => shader.Replace("vec4 shade()", "vec4 bare()") + """


        uniform sampler2D _Mask;
        uniform vec4 _MaskX;        // from world space to the distance from the area's left edge
        uniform vec4 _MaskY;        // and from its lower edge
        uniform vec4 _MaskSize;     // width, height, 1 for a hole
        uniform vec4 _MaskBorder;   // corners that are not stretched: left, lower, right, upper, in units of the area
        uniform vec4 _MaskUvBorder; // and as shares of the sprite

        float across(float at, float size, float low, float high, float uvLow, float uvHigh)
        {
            if (at < low) return at / low * uvLow;
            if (size - at < high) return 1.0 - (size - at) / high * uvHigh;
            return mix(uvLow, 1.0 - uvHigh, (at - low) / max(size - low - high, 0.0001));
        }

        vec4 shade()
        {
            vec4 colour = bare();
            vec2 at = vec2(dot(_MaskX.xyz, vec3(world.xy, 1.0)), dot(_MaskY.xyz, vec3(world.xy, 1.0)));
            vec2 near = clamp(at, vec2(0.0), _MaskSize.xy);
            vec2 place = vec2(
                across(near.x, _MaskSize.x, _MaskBorder.x, _MaskBorder.z, _MaskUvBorder.x, _MaskUvBorder.z),
                across(near.y, _MaskSize.y, _MaskBorder.y, _MaskBorder.w, _MaskUvBorder.y, _MaskUvBorder.w));
            // Read it outside the condition, because at its edge the card could not select the right mipmap.
            float cover = texture(_Mask, place).a;
            if (at.x <= 0.0 || at.y <= 0.0 || at.x >= _MaskSize.x || at.y >= _MaskSize.y) cover = 0.0;
            colour.a *= _MaskSize.z > 0.5 ? 1.0 - cover : cover;
            return colour;
        }
        """;
}
