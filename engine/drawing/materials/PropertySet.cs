namespace Engine;

/// <summary>Converts names of shader properties to numbers, which stay the same until the program ends.</summary>
public static class PropertyId
{
    static readonly Dictionary<string, int> _ids = [];
    static readonly List<string> _names = [];
    static readonly Lock _gate = new();

    public static readonly int MainTexture = Of("_MainTex"), Color = Of("_Color");

    static PropertyId()
    {
        // The main texture and the colour each have two names.
        _ids["_BaseMap"] = MainTexture;
        _ids["_BaseColor"] = Color;
    }

    public static int Of(string name)
    {
        lock (_gate)
        {
            if (_ids.TryGetValue(name, out var id)) return id;
            _names.Add(name);
            return _ids[name] = _names.Count - 1;
        }
    }

    public static string NameOf(int id)
    {
        lock (_gate) return _names[id];
    }
}

/// <summary>A named value: up to four numbers, or a texture.</summary>
public record struct PropertyValue(int Id, Vector4 Value, Texture? Texture)
{
    public int Id = Id;
    public Vector4 Value = Value;
    public Texture? Texture = Texture;
}

/// <summary>
/// Values of shader properties by name. A renderer's own set is read, changed and written back as a whole. It overrides the values of the
/// material.
/// </summary>
public sealed class PropertySet
{
    [Authored] List<PropertyValue> _values = [];

    public bool IsEmpty => _values.Count == 0;

    public bool Has(int id) => Find(id) >= 0;
    public bool Has(string name) => Has(PropertyId.Of(name));

    public float GetFloat(int id) => Value(id).X;
    public float GetFloat(string name) => GetFloat(PropertyId.Of(name));
    public Color GetColor(int id) => (Color)Value(id);
    public Color GetColor(string name) => GetColor(PropertyId.Of(name));
    public Vector4 GetVector(int id) => Value(id);
    public Vector4 GetVector(string name) => GetVector(PropertyId.Of(name));
    public Texture? GetTexture(int id) => Find(id) is >= 0 and var at ? _values[at].Texture : null;
    public Texture? GetTexture(string name) => GetTexture(PropertyId.Of(name));

    public void SetFloat(int id, float value) => Put(new(id, new(value, 0, 0, 0), null));
    public void SetFloat(string name, float value) => SetFloat(PropertyId.Of(name), value);
    public void SetColor(int id, Color value) => Put(new(id, value, null));
    public void SetColor(string name, Color value) => SetColor(PropertyId.Of(name), value);
    public void SetVector(int id, Vector4 value) => Put(new(id, value, null));
    public void SetVector(string name, Vector4 value) => SetVector(PropertyId.Of(name), value);
    public void SetTexture(int id, Texture? value) => Put(new(id, default, value));
    public void SetTexture(string name, Texture? value) => SetTexture(PropertyId.Of(name), value);

    public void Remove(int id)
    {
        if (Find(id) is >= 0 and var at) _values.RemoveAt(at);
    }

    public void Clear() => _values.Clear();

    public void CopyFrom(PropertySet? other)
    {
        if (other == this) return;
        _values.Clear();
        if (other is not null) _values.AddRange(other._values);
    }

    internal bool TryGet(int id, out PropertyValue value)
    {
        var at = Find(id);
        value = at >= 0 ? _values[at] : default;
        return at >= 0;
    }

    /// <summary>Returns whether both sets have the same values, added in the same order.</summary>
    internal bool Matches(PropertySet other)
    {
        if (other._values.Count != _values.Count) return false;
        for (var i = 0; i < _values.Count; i++)
            if (_values[i] != other._values[i]) return false;
        return true;
    }

    Vector4 Value(int id) => Find(id) is >= 0 and var at ? _values[at].Value : default;

    void Put(PropertyValue value)
    {
        var at = Find(value.Id);
        if (at >= 0) _values[at] = value;
        else _values.Add(value);
    }

    int Find(int id)
    {
        for (var i = 0; i < _values.Count; i++)
            if (_values[i].Id == id) return i;
        return -1;
    }
}
