namespace Blastrix;

/// <summary>Sets the height of a section: its base height plus all requested heights.</summary>
public interface IMissionSectionContainerSizeControl
{
    float BaseHeight { get; }
    float MinimumHeight { get; }
    IReadOnlyDictionary<INorvaneObject, float> PaddingRequests { get; }

    /// <summary>Replaces the requester's previous value.</summary>
    void RequestPadding(INorvaneObject requesting, float padding);
    void RemoveRequestedPadding(INorvaneObject requesting);
}

/// <summary>Adapts the height of a section to its cells.</summary>
public class ACS_MissSection_ContainerPadding : ActorMonoService<IMissionSectionContainerSizeControl>,
    IMissionSectionContainerSizeControl, INorvaneObject
{
    [Authored] DSGetter<DS_MissionDisplaySection> _displaySection = new();
    [Authored] RectTransform _container;
    [Authored] float _baseHeight;
    [Authored] float _minimumHeight;
    readonly Dictionary<INorvaneObject, float> _paddingRequests = [];
    VerticalLayout _cellLayout = null!;
    int _measured;

    public float BaseHeight => _baseHeight;
    public float MinimumHeight => _minimumHeight;
    public IReadOnlyDictionary<INorvaneObject, float> PaddingRequests => _paddingRequests;

    protected override IMissionSectionContainerSizeControl Service => this;

    public override void OnServiceBegin()
    {
        _cellLayout = _displaySection.GetDataSet(Actor)!.MissionContent.GetComponent<VerticalLayout>()!;
        _measured = 0;
        StaticUpdater.onLateUpdate += MeasureCells;
        UpdateHeight();
    }

    public override void OnServiceStop()
    {
        StaticUpdater.onLateUpdate -= MeasureCells;
        _paddingRequests.Clear();
    }

    public void RequestPadding(INorvaneObject requesting, float padding)
    {
        _paddingRequests[requesting] = padding;
        UpdateHeight();
    }

    public void RemoveRequestedPadding(INorvaneObject requesting)
    {
        if (_paddingRequests.Remove(requesting)) UpdateHeight();
    }

    void MeasureCells()
    {
        var cells = _displaySection.Required.MissionInstances;
        var padding = _cellLayout.Padding.Top + _cellLayout.Padding.Bottom + _cellLayout.Spacing * (cells.Count - 1);
        for (var i = 0; i < cells.Count; i++) padding += ((RectTransform)cells.GetAt(i).Value.transform).Size.Y;
        if (padding.RoundToInt() == _measured) return;
        _measured = padding.RoundToInt();
        RequestPadding(this, padding);
    }

    void UpdateHeight()
    {
        _container.SetSize(0, _container.ParentRect!.Size.X);
        _container.SetSize(1, Math.Max(_baseHeight + _paddingRequests.Values.Sum(), _minimumHeight));
    }
}
