namespace Blastrix;

/// <summary>
/// A column or row of buttons at an edge of the base. It has a limited number of places and shows the first entries that have something to
/// show.
/// </summary>
public class EdgeColumn : Component
{
    [Authored] int _places = 4;
    readonly List<EdgeColumnEntry> _entries = [];

    protected override void WhenCreated()
    {
        foreach (var child in transform.Children)
            if (child.sceneObject.GetComponent<EdgeColumnEntry>() is { } entry) _entries.Add(entry);
    }

    // Late tick: the entries' states have decided by then what they show.
    protected override void WhenLateTicked()
    {
        var free = _places;
        foreach (var entry in _entries)
        {
            if (!entry.sceneObject.ActiveSelf) continue;
            entry.IsShown = entry.IsFilled && free > 0;
            if (entry.IsShown) free--;
        }
    }
}

/// <summary>A child of an <see cref="EdgeColumn"/>.</summary>
public class EdgeColumnEntry : Component
{
    /// <summary>The entry has something to show while this is active and has an active child.</summary>
    [Authored] Transform _spot = null!;
    /// <summary>The player level, counted from 0, from which the entry can appear.</summary>
    [Authored] int _fromLevel;
    CanvasGroup _group = null!;
    LayoutElement _element = null!;

    protected override void WhenCreated()
    {
        _group = GetComponent<CanvasGroup>()!;
        _element = GetComponent<LayoutElement>()!;
        IsShown = false;
    }

    public bool IsFilled => _spot.sceneObject.ActiveSelf && HasContent && IsOpen;

    bool HasContent
    {
        get
        {
            for (var i = 0; i < _spot.ChildCount; i++)
                if (_spot.GetChild(i).sceneObject.ActiveSelf) return true;
            return false;
        }
    }

    bool IsOpen => _fromLevel <= 0
        || GlobalDataSets.TryGetDataSet<DS_PlayerExpGlobalPersistent>(out var progress) && progress.PlayerLevel >= _fromLevel;

    public bool IsShown
    {
        get;
        set
        {
            field = value;
            _group.Alpha = value ? 1 : 0;
            _group.IsInteractable = _group.BlocksInput = value;
            _element.IsIgnored = !value;
        }
    }
}
