namespace Engine;

/// <summary>A compiled variant of a <see cref="Shader"/> on the graphics card, with the locations of its uniforms.</summary>
sealed class ShaderProgram(uint handle, ShaderProperty[] properties)
{
    readonly int[] _places = Array.ConvertAll(properties, property =>
        Math.Max(Gpu.Location(handle, property.Name), Gpu.Location(handle, property.Name + Shader.FlatSuffix)));
    readonly int _toClip = Gpu.Location(handle, "_ToClip"), _time = Gpu.Location(handle, "_Time");
    readonly int _lights = Gpu.Location(handle, "_Lights"), _lightCount = Gpu.Location(handle, "_LightCount");
    readonly int _daylight = Gpu.Location(handle, "_Daylight"), _ambient = Gpu.Location(handle, "_Ambient"),
        _fog = Gpu.Location(handle, "_Fog");

    public float LastUsed { get; private set; } = Clock.RealNow;

    /// <summary>Activates the program and sets the values that all materials of a frame share.</summary>
    public void Begin(in View view)
    {
        LastUsed = Clock.RealNow;
        Gpu.Use(handle);
        Gpu.Set(_toClip, view.ToClip);
        Gpu.Set(_time, Clock.Now);
        Lighting.Apply(_lights, _lightCount, _daylight);
        Surroundings.Apply(_ambient, _fog);
    }

    /// <summary>Sets the values of a renderer and its material.</summary>
    public void Apply(Material material, Texture? texture, PropertySet? own)
    {
        var slot = 0;
        for (var i = 0; i < properties.Length; i++)
        {
            if (_places[i] < 0) continue;
            ref var property = ref properties[i];
            var value = property.ValueIn(material, own);
            if (!property.IsTexture)
            {
                Gpu.Set(_places[i], value.Value, property.Parts);
                continue;
            }
            var isMain = property.Id == PropertyId.MainTexture && texture is not null;
            var picture = isMain ? texture! : value.Texture ?? Texture.White;
            if (!isMain) picture.ShowAt(float.PositiveInfinity);
            // Select the slot first, because a new or changed texture is uploaded through the current slot.
            Gpu.UseSlot(slot);
            Gpu.Bind(picture.Handle);
            Gpu.Set(_places[i], slot++);
        }
    }

    /// <summary>Removes the program from the graphics card. Don't use it afterwards.</summary>
    public void Unload() => Gpu.UnloadProgram(handle);
}
