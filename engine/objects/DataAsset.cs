namespace Engine;

/// <summary>
/// Authored data that all who name it share: keys, items, curves, materials. Code that wants one of its own clones it;
/// the clone has the authored values and fresh run-time state.
/// </summary>
public abstract class DataAsset : EngineObject
{
    bool isBegun;

    protected internal virtual void WhenCreated() { }
    protected internal virtual void WhenEnabled() { }
    protected internal virtual void WhenDisabled() { }
    protected internal virtual void WhenDestroyed() { }

    /// <summary>Called by whoever made the asset, once its fields are filled.</summary>
    internal void Begin()
    {
        if (isBegun) return;
        isBegun = true;
        Guard.Run(WhenCreated, this);
        Guard.Run(WhenEnabled, this);
    }

    internal void End()
    {
        if (IsGone || IsDying) return;
        IsDying = true;
        if (isBegun)
        {
            Guard.Run(WhenDisabled, this);
            Guard.Run(WhenDestroyed, this);
        }
        MarkGone();
    }

    /// <summary>An asset made by code.</summary>
    public static T Make<T>(string name = "") where T : DataAsset, new()
    {
        var asset = (T)FieldDefaults.Complete(new T { name = name });
        asset.Begin();
        return asset;
    }
}
