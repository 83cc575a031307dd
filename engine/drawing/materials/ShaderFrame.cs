namespace Engine;

/// <summary>The GLSL code around each shader's <c>shade()</c>: the inputs before it, and light and fog after it.</summary>
static class ShaderFrame
{
    /// <summary>Values that the vertex stage computes for all pixels of a lit triangle.</summary>
    const string LightInputs = """
        flat VARYING int lampsOn;        // a bit for each lamp that lights this layer
        flat VARYING vec4 firstLamp[3];  // as in _Lights, with its share of the colour
        flat VARYING vec4 dayAbove;      // with the depth at which it starts to fade
        flat VARYING vec4 dayBelow;      // with 1 / the distance over which it fades
        flat VARYING vec4 darkest;       // with the share of the lamps
        """;

    /// <summary>Requires a function <c>passOn()</c> before it.</summary>
    public const string Vertex = $$"""
        layout(location = 0) in vec3 place;
        layout(location = 1) in vec2 corner;
        layout(location = 2) in vec4 colour;
        layout(location = 3) in vec4 kind;
        layout(location = 4) in vec2 corner2;
        uniform mat4 _ToClip;
        out vec2 uv;
        out vec2 uv2;
        out vec4 tint;
        out vec3 world;
        flat out vec4 traits;
        #ifdef LIT
        #define VARYING out
        {{LightInputs}}
        {{LightUniforms}}
        uniform float _LightEfficiency = 1.0;
        uniform float _ADDITIONALLIGHTS = 0.0;

        void gatherLight()
        {
            int layer = int(kind.y), on = 0;
            for (int i = 0; i < int(_LightCount.x); i++)
            {
                vec4 layers = _Lights[i * 4 + 3];
                on |= (int(layer < 16 ? layers.x : layers.y) >> (layer & 15) & 1) << i;
            }
            float share = _LightEfficiency * mix(_LightCount.y, 1.0, _ADDITIONALLIGHTS);
            lampsOn = on;
            firstLamp[0] = _Lights[0];
            firstLamp[1] = vec4(_Lights[1].rgb * share * float(on & 1), _Lights[1].w);
            firstLamp[2] = _Lights[2];
        #ifdef AMBIENT_BY_HEIGHT
            vec3 even = vec3(1.0);
        #else
            vec3 even = _Ambient[0].rgb;
        #endif
            dayAbove = vec4(_Daylight[0].rgb * even, _Daylight[2].x);
            dayBelow = vec4(_Daylight[1].rgb * even, _Daylight[2].z);
            darkest = vec4(_Ambient[3].rgb, share);
        }
        #endif

        void main()
        {
        #ifdef LIT
            gatherLight();
        #endif
            passOn();
            uv = corner;
            uv2 = corner2;
            tint = colour;
            world = place;
            traits = kind;
            gl_Position = _ToClip * vec4(place, 1.0);
        }
        """;

    const string LightUniforms = """
        // Four for each lamp: position and 1 / range squared, colour and 1 / cone width, direction and outer cosine, layers.
        uniform vec4 _Lights[64];
        uniform vec4 _LightCount; // number of lights, their share in daylight
        uniform vec4 _Daylight[3]; // colour above, colour below, depths of the fade and 1 / their distance
        uniform vec4 _Ambient[4]; // colours above, at the surface and below, and the minimum brightness
        """;

    public const string Head = """
        in vec2 uv;
        in vec2 uv2;
        in vec4 tint;
        in vec3 world;
        flat in vec4 traits; // how lit, layer, how much it glows
        out vec4 pixel;
        vec3 emission = vec3(0.0); // emitted light, which shade() can set and darkness does not affect
        uniform sampler2D _MainTex;
        uniform vec4 _Color = vec4(1.0);
        uniform float _Time;
        uniform float _LightEfficiency = 1.0;
        uniform float _ADDITIONALLIGHTS = 0.0;

        """;

    public const string Tail = $$"""


        #ifdef LIT
        #define VARYING in
        {{LightInputs}}
        {{LightUniforms}}

        vec3 lamp(vec4 place, vec4 colour, vec4 aim)
        {
            vec3 ray = world - place.xyz;
            float squared = max(dot(ray, ray), 0.0001), near = inversesqrt(squared);
            float reach = squared * place.w, fade = max(1.0 - reach * reach, 0.0);
            float cone = clamp((dot(ray, aim.xyz) * near - aim.w) * colour.w, 0.0, 1.0);
            return colour.rgb * (fade * fade * cone * cone * (3.0 - 2.0 * cone) * min(near * near * 1.54, 4.0));
        }

        vec3 lamp(int i)
        {
            return (lampsOn & 1 << i) != 0 ? lamp(_Lights[i * 4], _Lights[i * 4 + 1], _Lights[i * 4 + 2]) : vec3(0.0);
        }

        vec3 lamps()
        {
            vec3 first = lamp(firstLamp[0], firstLamp[1], firstLamp[2]);
        #if FEW_LAMPS > 1
            vec3 others = vec3(0.0);
            // A constant number of iterations is unrolled, which is several times faster in software.
            for (int i = 1; i < FEW_LAMPS; i++) others += lamp(i);
        #ifdef MANY_LAMPS
            for (int i = FEW_LAMPS; i < int(_LightCount.x); i++) others += lamp(i);
        #endif
            first += others * darkest.w;
        #endif
            return first;
        }

        vec3 daylight()
        {
            float deep = clamp((-world.y - dayAbove.w) * dayBelow.w, 0.0, 1.0);
            vec3 day = mix(dayAbove.rgb, dayBelow.rgb, deep * deep * (3.0 - 2.0 * deep));
        #ifdef AMBIENT_BY_HEIGHT
            float far = smoothstep(0.0, _Daylight[2].y, abs(world.y));
            day *= mix(_Ambient[1].rgb, world.y > 0.0 ? _Ambient[0].rgb : _Ambient[2].rgb, far);
        #endif
            return day;
        }
        #endif

        #ifdef FOG
        uniform vec4 _Fog[2]; // colour; mode, density and start

        // Returns the share of the light that gets through the fog.
        float clearness()
        {
            float way = 1.0 / gl_FragCoord.w, thickness = _Fog[1].y;
            if (_Fog[1].x < 1.5) return clamp(1.0 - (way - _Fog[1].z) * thickness, 0.0, 1.0);
            return exp(_Fog[1].x < 2.5 ? -way * thickness : -way * way * thickness * thickness);
        }
        #endif

        void main()
        {
            vec4 c = shade();
        #ifdef RAW
            pixel = c;
        #else
        #ifdef LIT
            c.rgb *= traits.x > 0.5 ? max(daylight() + lamps(), darkest.rgb) : vec3(1.0);
        #endif
            c.rgb += emission;
            float paint = 1.0 - traits.z / 255.0;
        #ifdef FOG
            c.rgb = mix(_Fog[0].rgb * paint, c.rgb, clearness());
        #endif
            pixel = vec4(c.rgb * c.a, c.a * paint);
        #endif
        }
        """;
}
