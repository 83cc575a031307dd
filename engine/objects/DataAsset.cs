namespace Engine;

/// <summary>
/// Base class for authored data that several objects share: keys, items, curves, materials. Clone an asset to get a separate one, which has
/// the authored values and new run-time state.
/// </summary>
public abstract class DataAsset : EngineObject
{
    bool _isBegun;

    protected internal virtual void WhenCreated() { }
    protected internal virtual void WhenEnabled() { }
    protected internal virtual void WhenDisabled() { }
    protected internal virtual void WhenDestroyed() { }

    /// <summary>Must be called by the asset's creator after its fields have been set.</summary>
    internal void Begin()
    {
        if (_isBegun) return;
        _isBegun = true;
        Guard.Run(WhenCreated, this);
        Guard.Run(WhenEnabled, this);
    }

    internal void End()
    {
        if (IsGone || IsDying) return;
        IsDying = true;
        if (_isBegun)
        {
            Guard.Run(WhenDisabled, this);
            Guard.Run(WhenDestroyed, this);
        }
        MarkGone();
    }

    /// <summary>Creates an asset from code.</summary>
    public static T Make<T>(string name = "") where T : DataAsset, new()
    {
        var asset = (T)FieldDefaults.Complete(new T { name = name });
        asset.Begin();
        return asset;
    }
}
