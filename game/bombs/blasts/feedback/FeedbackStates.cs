namespace Blastrix;

/// <summary>Vibrates at each event, at most once per interval.</summary>
public class BlastrixVibrateOnNotifyState : MonoStateComponent, IEventResponseState
{
    [Authored] float _minVibrateInterval = 0.1f;
    [Authored] BlastrixHapticType _haptic = BlastrixHapticType.Medium;
    float _lastVibratedTime;

    public void OnNotify()
    {
        if (Clock.Now - _lastVibratedTime < _minVibrateInterval) return;
        _lastVibratedTime = Clock.Now;
        BlastrixHaptic.PlayPreset(_haptic);
    }
}

/// <summary>Vibrates on entry.</summary>
[Toolkit]
public class VibrateState : MonoStateComponent
{
    [Authored] BlastrixHapticType _hapticType = BlastrixHapticType.Medium;

    protected override void OnEnter()
    {
        base.OnEnter();
        BlastrixHaptic.PlayPreset(_hapticType);
    }
}

/// <summary>Vibrates when the player's count of an item changes.</summary>
[Toolkit]
public class VibrateOnItemCountChanged : MonoStateComponent
{
    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();
    [Authored] bool _useCustomKey;
    [Authored] ItemKeyProvider? _customKey;
    [Authored] BlastrixHapticType _hapticType;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!_useCustomKey) _itemKeyDataset.GetDataSet(Actor);
        DefaultPlayerInventory.onItemChanged += OnItemChanged;
        UntilExit(() => DefaultPlayerInventory.onItemChanged -= OnItemChanged);
    }

    void OnItemChanged(string key, int count)
    {
        if ((_useCustomKey ? _customKey : _itemKeyDataset.Value)?.Key == key) BlastrixHaptic.PlayPreset(_hapticType);
    }
}

/// <summary>Plays a timeline at each event, and lists it while it plays.</summary>
[Toolkit]
public class PlayFeedbackState : MonoStateComponent, IEventResponseState
{
    [Authored] TimelineDirector _feedback;
    [Authored, Resolved] DSGetter<FeedbackDataset> _dataSet = new();

    protected override void OnExit()
    {
        base.OnExit();
        OnCompleted(_feedback);
    }

    public void OnNotify()
    {
        OnCompleted(_feedback);
        _dataSet.Required.PlayingFeedbacks.Add(_feedback);
        _feedback.Stopped += OnCompleted;
        _feedback.Play();
    }

    void OnCompleted(TimelineDirector feedback)
    {
        feedback.Stopped -= OnCompleted;
        _dataSet.Required.PlayingFeedbacks.Remove(feedback);
    }
}

/// <summary>The feedback timelines that are playing.</summary>
[Toolkit]
public class FeedbackDataset : DataSet
{
    public List<TimelineDirector> PlayingFeedbacks { get; } = [];
}

[Toolkit]
public class FeedbackManifest : MBDataSetManifest
{
    [Authored] DSInstaller<FeedbackDataset> _mineResource = new();

    public override void OnInstallManifestData(IActor? actor) => _mineResource.InstallField(actor);
}
