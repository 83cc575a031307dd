using System.Globalization;
using System.Text.RegularExpressions;

namespace Engine;

/// <summary>
/// The way a surface gets its colours: GLSL with a function <c>vec4 shade()</c>. Its uniforms are the properties that
/// materials set, with the defaults written there. The frame around it supplies <c>uv</c>, <c>tint</c>, <c>world</c>,
/// <c>_MainTex</c>, <c>_Color</c> and <c>_Time</c>, and lights what is lit. With <c>#define RAW</c> the colours go on as they
/// are, for copying what already is a picture.
/// </summary>
public sealed partial class Shader : DataAsset
{
    readonly string source;
    uint program;
    int generation;
    int[] places = [];
    (int View, int Time, int Lights, int LightCount, int Daylight, int Ambient, int Fog) frame;

    public Shader(string name, string source)
    {
        this.name = name;
        this.source = source;
        Properties = [.. Parse(Head + source)];
    }

    /// <summary>Paints the texture in the colour of renderer and material.</summary>
    public static Shader Plain { get; } = new("Plain", "vec4 shade() { return texture(_MainTex, uv) * tint * _Color; }");

    internal ShaderProperty[] Properties { get; }

    Shader? masked;
    /// <summary>The same surface under a mask of a canvas.</summary>
    internal Shader Masked => masked ??= new(name + " under a mask", MaskCode.Around(source));

    public static Shader? Find(string name) => name == Plain.name ? Plain : Assets.Find<Shader>(name);

    internal bool TryGet(int id, out ShaderProperty property)
    {
        foreach (var candidate in Properties)
            if (candidate.Id == id)
            {
                property = candidate;
                return true;
            }
        property = default;
        return false;
    }

    /// <summary>Makes the shader current for one picture and hands it what all its materials share.</summary>
    internal void Begin(in View view)
    {
        if (generation != Gpu.Generation) Compile();
        Gpu.Use(program);
        Gpu.Set(frame.View, view.ToClip);
        Gpu.Set(frame.Time, Clock.Now);
        Lighting.Apply(frame.Lights, frame.LightCount, frame.Daylight);
        Surroundings.Apply(frame.Ambient, frame.Fog, view);
    }

    /// <summary>Hands over the values of a renderer, its material, and those set for all, the first that exists.</summary>
    internal void Apply(Material material, Texture? texture, PropertySet? own)
    {
        var slot = 0;
        for (var i = 0; i < Properties.Length; i++)
        {
            ref var property = ref Properties[i];
            if ((own is null || !own.TryGet(property.Id, out var value)) && !material.Values.TryGet(property.Id, out value)
                && !Material.Shared.TryGet(property.Id, out value)) value = new(property.Id, property.Default, null);

            if (!property.IsTexture)
            {
                Gpu.Set(places[i], value.Value, property.Parts);
                continue;
            }
            var picture = property.Id == PropertyId.MainTexture && texture is not null ? texture : value.Texture ?? Texture.White;
            // The slot first: a picture that is new or changed is brought to the card through the slot in use.
            Gpu.UseSlot(slot);
            Gpu.Bind(picture.Handle);
            Gpu.Set(places[i], slot++);
        }
    }

    void Compile()
    {
        generation = Gpu.Generation;
        program = Gpu.LoadProgram(VertexCode, "#version 330 core\n" + Head + "#line 1\n" + source + Tail);
        if (program == 0)
        {
            Log.Error($"The shader {name} can't be compiled; the plain one stands in.", this);
            program = Gpu.LoadProgram(VertexCode, "#version 330 core\n" + Head + Plain.source + Tail);
        }
        places = Array.ConvertAll(Properties, property => Gpu.Location(program, property.Name));
        frame = (Gpu.Location(program, "_ToClip"), Gpu.Location(program, "_Time"),
            Gpu.Location(program, "_Lights"), Gpu.Location(program, "_LightCount"), Gpu.Location(program, "_Daylight"),
            Gpu.Location(program, "_Ambient"), Gpu.Location(program, "_Fog"));
    }

    static IEnumerable<ShaderProperty> Parse(string code)
    {
        foreach (Match match in Uniform().Matches(code))
        {
            var kind = match.Groups[1].Value;
            var name = match.Groups[2].Value;
            if (name is "_Time") continue;
            var parts = kind switch { "float" => 1, "vec2" => 2, "vec3" => 3, "vec4" => 4, _ => 0 };
            yield return new(name, PropertyId.Of(name), parts, Default(match.Groups[3].Value));
        }
    }

    static Vector4 Default(string text)
    {
        Span<float> numbers = stackalloc float[4];
        var count = 0;
        foreach (Match number in Number().Matches(text))
            if (count < 4) numbers[count++] = float.Parse(number.Value, CultureInfo.InvariantCulture);
        if (count == 1 && text.Contains("vec")) numbers.Fill(numbers[0]);
        return new(numbers);
    }

    [GeneratedRegex(@"uniform\s+(float|vec2|vec3|vec4|sampler2D)\s+(\w+)\s*(?:=\s*([^;]+))?;")]
    private static partial Regex Uniform();

    [GeneratedRegex(@"(?<![\w.])-?\d*\.?\d+")]
    private static partial Regex Number();

    const string VertexCode = """
        #version 330 core
        layout(location = 0) in vec3 place;
        layout(location = 1) in vec2 corner;
        layout(location = 2) in vec4 colour;
        layout(location = 3) in vec4 kind;
        uniform mat4 _ToClip;
        out vec2 uv;
        out vec4 tint;
        out vec3 world;
        flat out vec4 traits;
        void main()
        {
            uv = corner;
            tint = colour;
            world = place;
            traits = kind;
            gl_Position = _ToClip * vec4(place, 1.0);
        }
        """;

    const string Head = """
        in vec2 uv;
        in vec4 tint;
        in vec3 world;
        flat in vec4 traits; // how lit, layer, how much it glows
        out vec4 pixel;
        uniform sampler2D _MainTex;
        uniform vec4 _Color = vec4(1.0);
        uniform float _Time;
        uniform float _LightEfficiency = 1.0;
        uniform float _ADDITIONALLIGHTS = 0.0;

        """;

    const string Tail = """


        uniform vec4 _Lights[64]; // four for each: place and range, colour and inner cosine, aim and outer cosine, layers
        uniform vec4 _LightCount; // number of lights, their share where there is daylight
        uniform vec4 _Daylight[3]; // colour above, colour below, depths between which one becomes the other
        uniform vec4 _Ambient[4]; // colours above, at the surface and below, and the darkest there is
        uniform vec4 _Fog[2]; // colour; kind (0 for none), thickness, and where it begins

        vec3 lamps()
        {
            vec3 sum = vec3(0.0);
            float half16 = traits.y < 16.0 ? 0.0 : 16.0;
            for (int i = 0; i < int(_LightCount.x); i++)
            {
                vec4 place = _Lights[i * 4], colour = _Lights[i * 4 + 1], aim = _Lights[i * 4 + 2], layers = _Lights[i * 4 + 3];
                if (mod(floor((half16 > 0.0 ? layers.y : layers.x) / exp2(traits.y - half16)), 2.0) < 0.5) continue;
                vec3 ray = world - place.xyz;
                float reach = dot(ray, ray) / (place.w * place.w);
                if (reach >= 1.0) continue;
                float fade = (1.0 - reach * reach) * (1.0 - reach * reach);
                float cone = clamp((dot(normalize(ray), aim.xyz) - aim.w) / max(colour.w - aim.w, 0.0001), 0.0, 1.0);
                sum += colour.rgb * fade * cone * cone * (3.0 - 2.0 * cone) / max(dot(ray, ray) * 0.65, 0.25);
            }
            return sum;
        }

        vec3 ambient()
        {
            float far = smoothstep(0.0, _Daylight[2].y, abs(world.y));
            return mix(_Ambient[1].rgb, world.y > 0.0 ? _Ambient[0].rgb : _Ambient[2].rgb, far);
        }

        // The share of the light that comes through.
        float clearness()
        {
            float way = 1.0 / gl_FragCoord.w, thickness = _Fog[1].y;
            if (_Fog[1].x < 1.5) return clamp(1.0 - (way - _Fog[1].z) * thickness, 0.0, 1.0);
            return exp(_Fog[1].x < 2.5 ? -way * thickness : -way * way * thickness * thickness);
        }

        void main()
        {
            vec4 c = shade();
        #ifdef RAW
            pixel = c;
        #else
            if (traits.x > 0.5)
            {
                vec3 day = mix(_Daylight[0].rgb, _Daylight[1].rgb, smoothstep(_Daylight[2].x, _Daylight[2].y, -world.y));
                vec3 lit = lamps() * _LightEfficiency * mix(_LightCount.y, 1.0, _ADDITIONALLIGHTS);
                c.rgb *= max(day * ambient() + lit, _Ambient[3].rgb);
                // Dust in the air catches the light, so that dark ground glows a little too.
                vec3 glow = lit * dot(_Color.rgb, vec3(0.333));
                c.rgb += 0.4 * glow / (1.0 + glow) * max(1.0 - c.rgb, 0.0);
            }
            float paint = 1.0 - traits.z / 255.0;
            if (_Fog[1].x > 0.5) c.rgb = mix(_Fog[0].rgb * paint, c.rgb, clearness());
            pixel = vec4(c.rgb * c.a, c.a * paint);
        #endif
        }
        """;
}

/// <summary>A value that a shader takes by name.</summary>
readonly record struct ShaderProperty(string Name, int Id, int Parts, Vector4 Default)
{
    public bool IsTexture => Parts == 0;
}

sealed class ShaderLoader : IContentLoader
{
    public string Files => ".glsl";
    public IEnumerable<DataAsset> Load(ContentFile file) => [new Shader(file.Name, file.Text)];
}
