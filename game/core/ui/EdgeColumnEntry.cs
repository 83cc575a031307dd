namespace Blastrix;

/// <summary>
/// A button in a column or row at an edge of the base. It only takes up space once it has something to show, and keeps it until the base
/// closes, so that the others stay where the player is about to click.
/// </summary>
public class EdgeColumnEntry : Component
{
    /// <summary>The entry has something to show while this is active and has an active child.</summary>
    [Authored] Transform _spot = null!;
    /// <summary>The number of runs after which the entry can appear.</summary>
    [Authored] int _afterRuns;
    CanvasGroup _group = null!;
    LayoutElement _element = null!;

    protected override void WhenCreated()
    {
        _group = GetComponent<CanvasGroup>()!;
        _element = GetComponent<LayoutElement>()!;
        _element.IsIgnored = true;
        IsShown = false;
    }

    // Late tick: the entry's states have decided by then what it shows.
    protected override void WhenLateTicked()
    {
        var isFilled = _spot.sceneObject.ActiveSelf && HasContent && IsOpen;
        if (isFilled != IsShown) IsShown = isFilled;
    }

    public bool IsShown
    {
        get;
        private set
        {
            field = value;
            _group.Alpha = value ? 1 : 0;
            _group.IsInteractable = _group.BlocksInput = value;
            if (value) _element.IsIgnored = false;
        }
    }

    bool HasContent
    {
        get
        {
            for (var i = 0; i < _spot.ChildCount; i++)
                if (_spot.GetChild(i).sceneObject.ActiveSelf) return true;
            return false;
        }
    }

    /// <summary>Whether the player has made enough runs for it.</summary>
    public bool IsOpen => _afterRuns <= 0
        || GlobalDataSets.TryGetDataSet<IProgressionDataSet>(out var progress) && progress.CurrentLevelIndex >= _afterRuns;
}
