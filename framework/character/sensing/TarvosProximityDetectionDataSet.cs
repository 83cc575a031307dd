namespace Norvane;

/// <summary>The actors near this one, in the order in which they were detected.</summary>
public class TarvosProximityDetectionDataSet : DataSet
{
    /// <summary>The allowed actor tags; if empty, all actors count.</summary>
    [Authored] List<GenericKey> _allowedMainTags = [];
    /// <summary>The allowed scene object tags of colliders.</summary>
    [Authored] List<string> _acceptedTags = [];
    [Authored] TriggerDetector? _triggerDetector;

    /// <summary>Raised with the owner and the detected actor.</summary>
    public event Action<IActor, IActor>? onDetectedAdded;
    public event Action<IActor, IActor>? onDetectedRemoved;

    public HashSet<string> AllowedMainTagSet { get; } = [];
    public HashSet<string> AcceptedTagSet { get; } = [];
    public TriggerDetector? TriggerDetector => _triggerDetector;
    public List<IActor> DetectedMainList { get; } = [];
    public HashSet<IActor> DetectedMainSet { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        AllowedMainTagSet.UnionWith(_allowedMainTags.Select(tag => tag.ID));
        AcceptedTagSet.UnionWith(_acceptedTags);
        // Active only while a state listens to it.
        _triggerDetector?.sceneObject.SetActive(false);
    }

    public bool ContainsAnyMainTag(IActor detected) => AllowedMainTagSet.Count == 0
        || detected.Tags is { } tags && AllowedMainTagSet.Overlaps(tags);

    public void TryAddDetected(IActor detected)
    {
        if (detected == Actor || !ContainsAnyMainTag(detected) || !DetectedMainSet.Add(detected)) return;
        DetectedMainList.Add(detected);
        onDetectedAdded?.Invoke(Actor!, detected);
    }

    public void TryRemoveDetected(IActor detected)
    {
        if (!DetectedMainSet.Remove(detected)) return;
        DetectedMainList.Remove(detected);
        onDetectedRemoved?.Invoke(Actor!, detected);
    }
}
