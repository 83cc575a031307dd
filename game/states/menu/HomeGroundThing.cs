namespace Blastrix;

/// <summary>Something beside the home station that can be clicked at the base. It moves along to the platform that is the base.</summary>
public abstract class HomeGroundThing : Component
{
    const string SelectedBaseKey = "SelectedBase";
    /// <summary>The clickable area extends this far below the object's origin.</summary>
    const float FootDepth = 0.15f;

    [Authored] protected SceneObject _thing;
    [Authored] Vector2 _size;
    /// <summary>Its distance from the middle of an underground platform. At the surface, it stands where it is authored.</summary>
    [Authored] float _placeUnderground;
    Vector3 _placeAtSurface;

    public bool IsThere => _thing.ActiveSelf;
    public Vector3 LowerLeft => transform.Position - new Vector3(_size.X / 2, FootDepth, 0);
    public Vector3 UpperRight => transform.Position + new Vector3(_size.X / 2, _size.Y, 0);

    protected override void WhenCreated() => _placeAtSurface = transform.Position;

    protected override void WhenEnabled()
    {
        BrixGameStateProvider.onPlayerInPreBaseChanged += OnBaseChanged;
        BrixGameStateProvider.onPlayerInBaseChanged += OnBaseChanged;
        StartRoutine(MoveToFirstBase());
    }

    protected override void WhenDisabled()
    {
        BrixGameStateProvider.onPlayerInPreBaseChanged -= OnBaseChanged;
        BrixGameStateProvider.onPlayerInBaseChanged -= OnBaseChanged;
    }

    void OnBaseChanged(bool isInBase)
    {
        if (isInBase) TryMoveToBase();
    }

    // A loaded game may begin at the base, before its platforms are ready.
    IEnumerator MoveToFirstBase()
    {
        while (!TryMoveToBase()) yield return Wait.Frame;
    }

    bool TryMoveToBase()
    {
        if (!GlobalDataSets.TryGetDataSet<DS_TerrainSectionsControl>(out var sections)) return false;
        var selected = GlobalDataSets.GetDataSet<IVar<string>>(SelectedBaseKey).Value;
        foreach (var section in sections.TerrainSections)
        {
            if (TerrainSectionGetter.KeyOf(section).Key != selected) continue;
            var platform = section.transform.Position;
            transform.Position = platform.Y < 0 ? platform + new Vector3(_placeUnderground, 0, 0) : _placeAtSurface;
            return true;
        }
        return false;
    }
}

/// <summary>A part of the base's menu that lies over such a thing, so that it can be clicked.</summary>
public abstract class HomeGroundButton<T> : Component where T : HomeGroundThing
{
    [Authored] RectTransform _look;
    [Authored] Button _button;

    protected override void WhenEnabled() => _button.Clicked += OnClicked;
    protected override void WhenDisabled() => _button.Clicked -= OnClicked;

    protected override void WhenLateTicked()
    {
        var thing = DataSetRegistry<T>.TryGetGlobalData();
        var camera = Camera.Main;
        var isThere = thing is { IsThere: true } && camera is not null;
        if (_look.sceneObject.ActiveSelf != isThere) _look.sceneObject.SetActive(isThere);
        if (!isThere) return;

        var from = Screen.FromViewport(camera!.WorldToViewportPoint(thing!.LowerLeft).XY());
        var to = Screen.FromViewport(camera.WorldToViewportPoint(thing.UpperRight).XY());
        _look.Position = ((from + to) / 2).XYZ();
        _look.Size = (to - from) / _look.WorldScale.XY();
    }

    protected abstract void OnClicked();
}
