namespace Blastrix;

/// <summary>One entry of the minimap registry. Contents are pooled: do not keep one after it has been removed.</summary>
public class MiniMapContent
{
    SceneObject? _miniMapPanelBlueprint;
    MiniMapContentTag _tag;

    /// <summary>Raised with the content, the old tag and the new one.</summary>
    public event Action<MiniMapContent, MiniMapContentTag, MiniMapContentTag>? OnTagChanged;

    public string? ContentID { get; set; }
    /// <summary>Null if the content was added by ID.</summary>
    public IActor? RequestingActor { get; set; }
    /// <summary>The icon on the minimap panel; null hides the content there.</summary>
    public virtual SceneObject? MiniMapPanelBlueprint { get => _miniMapPanelBlueprint; set => _miniMapPanelBlueprint = value; }
    /// <summary>The icon in the depth strip; null uses the default one.</summary>
    public SceneObject? CustomInGamePanelDisplay { get; set; }
    public MiniMapContentPosition Positioning { get; set; }
    /// <summary>If two contents need the same place, the higher priority is shown.</summary>
    public int InGamePanelDisplayPriority { get; set; }

    public Vector2 WorldPosition => Positioning.PivotPointInWorld;
    public bool IsInvisibleInSonar => (_tag & MiniMapContentTag.SonarDetectable) == 0;

    public MiniMapContentTag Tag
    {
        get => _tag;
        set
        {
            if (_tag == value) return;
            var old = _tag;
            _tag = value;
            OnTagChanged?.Invoke(this, old, value);
        }
    }

    public virtual void SetData(SceneObject? miniMapBlueprint, MiniMapContentPosition worldBounds, string contentID, MiniMapContentTag tags,
        SceneObject? customInGamePanelDisplay, IActor? requestingActor)
    {
        _miniMapPanelBlueprint = miniMapBlueprint;
        _tag = tags;
        ContentID = contentID;
        Positioning = worldBounds;
        CustomInGamePanelDisplay = customInGamePanelDisplay;
        RequestingActor = requestingActor;
        InGamePanelDisplayPriority = 0;
    }

    public virtual void Clear()
    {
        _miniMapPanelBlueprint = null;
        _tag = MiniMapContentTag.None;
        ContentID = null;
        RequestingActor = null;
    }

    public bool IsVisible(Rect window) => Positioning.IsPoint ? window.Contains(WorldPosition) : window.Overlaps(Positioning);

    public virtual bool IsVisibleBasedOnDepth(float maxDepth, float offset) => maxDepth + offset >= -WorldPosition.Y;

    internal void Hide()
    {
        MiniMapPanelBlueprint = null;
        Tag = MiniMapContentTag.None;
    }
}

/// <summary>Only contents tagged <see cref="SonarDetectable"/> appear in the depth strip.</summary>
[Flags]
public enum MiniMapContentTag { None = 0, SonarDetectable = 1 }

/// <summary>The world area that a content covers, and the position of its icon.</summary>
public readonly record struct MiniMapContentPosition(Rect WorldBounds, Vector2 PivotPointInWorld)
{
    public MiniMapContentPosition(Rect worldBounds) : this(worldBounds, worldBounds.Center) { }
    public MiniMapContentPosition(Vector2 center, float size) : this(center, new Vector2(size)) { }
    public MiniMapContentPosition(Vector2 center, Vector2 size) : this(Rect.FromCenter(center, IsEmpty(size) ? Vector2.Zero : size)) { }

    public bool IsPoint => IsEmpty(WorldBounds.Size);

    public static implicit operator Rect(MiniMapContentPosition position) => position.WorldBounds;
    public static explicit operator MiniMapContentPosition(Rect worldBounds) => new(worldBounds);

    static bool IsEmpty(Vector2 size) => size.X < float.Epsilon && size.Y < float.Epsilon;
}

/// <summary>Pools the removed contents of one kind.</summary>
public static class MiniMapContentPool<T> where T : MiniMapContent, new()
{
    const int MaxKept = 10000;

    static readonly Stack<T> _released = new(10);
    static readonly HashSet<T> _releasedSet = [];

    static MiniMapContentPool() => Statics.OnReset(() =>
    {
        _released.Clear();
        _releasedSet.Clear();
    });

    public static T CreateInstance() => new();

    public static T Retrieve(SceneObject? miniMapBlueprint, MiniMapContentPosition worldBounds, string contentID, MiniMapContentTag tags,
        SceneObject? customInGamePanelDisplay, IActor? requestingActor)
    {
        if (_released.TryPop(out var content)) _releasedSet.Remove(content);
        else content = CreateInstance();
        content.SetData(miniMapBlueprint, worldBounds, contentID, tags, customInGamePanelDisplay, requestingActor);
        return content;
    }

    public static void ReturnToPool(T miniMapContent)
    {
        if (_releasedSet.Contains(miniMapContent)) throw new InvalidOperationException("This minimap content is already in its pool.");
        miniMapContent.Hide();
        miniMapContent.Clear();
        if (_released.Count >= MaxKept) return;
        _released.Push(miniMapContent);
        _releasedSet.Add(miniMapContent);
    }
}
