namespace Norvane;

/// <summary>An animation with named moments and time windows, which raise events while it plays.</summary>
public class TarvosAnimPlayDataSet : DataSet<TarvosAnimPlayDataSet>, IAnimationMomentHandler, IConfiguredUpdateObject
{
    /// <summary>Slightly above 1, so that a moment at the very end of a clip is still raised.</summary>
    const double Wrap = 1.0001;

    [Authored] ConfiguredUpdateField? _update;
    /// <summary>If true, the play data is copied from the setup asset instead of being set here.</summary>
    [Authored] bool _useAsset = true;
    [Authored] AnimPlayerPlayDataSetup? _playDataSetup;
    [Authored] AnimPlayerPlayData _playData = new();
    [Authored] List<AnimPlayMoment> _momentSetups = [];
    [Authored] List<MomentWindow> _momentWindowSetups = [];
    [Authored] List<MomentWindowGroup> _momentWindowGroupSetup = [];
    double _previousModTime;
    bool _areWindowsRegistered;

    public AnimPlayerPlayData PlayData => _playData;
    public Dictionary<string, AnimPlayMoment> MomentDictionary { get; private set; } = [];
    public Dictionary<string, MomentWindow> MomentWindowDict { get; private set; } = [];
    public Dictionary<string, MomentWindowGroup> MomentWindowGroupDict { get; private set; } = [];
    public double NormalizedTime => _playData.PrimeState!.NormalizedTime % Wrap;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        MomentDictionary = _momentSetups.ToDictionary(moment => moment.MomentID);
        MomentWindowDict = _momentWindowSetups.ToDictionary(window => window.WindowID);
        MomentWindowGroupDict = _momentWindowGroupSetup.ToDictionary(group => group.GroupID);
        if (_useAsset) _playData = _playDataSetup!.CreatePlayDataInstance();
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IAnimationMomentHolder>(context);
    }

    public AnimPlayMoment GetMoment(string id) => MomentDictionary[id];
    public MomentWindow GetWindow(string id) => MomentWindowDict[id];
    public MomentWindowGroup GetWindowGroup(string id) => MomentWindowGroupDict[id];

    public void RegisterConfiguredUpdate(string tag, UpdateArgs args, Action callback) =>
        Actor!.RegisterConfiguredUpdate(tag, args, callback);
    public void UnregisterConfiguredUpdate(string tag, Action callback) => Actor!.UnregisterConfiguredUpdate(tag, callback);

    /// <summary>Starts tracking from the beginning. Without an update slot, the caller has to call <see cref="OnUpdate"/>.</summary>
    public void BeginUpdate()
    {
        _update?.RegisterUpdate(this, OnUpdate);
        ResetMoments();
        // Otherwise every window would be raised one more time after each replay.
        if (_areWindowsRegistered)
        {
            foreach (var window in _momentWindowSetups) window.Unregister();
            foreach (var group in _momentWindowGroupSetup) group.Unregister();
        }
        foreach (var window in _momentWindowSetups) window.Register(this);
        foreach (var group in _momentWindowGroupSetup) group.Register(this);
        _areWindowsRegistered = true;
        _previousModTime = 0;
    }

    public void EndUpdate()
    {
        _update?.UnregisterUpdate(this, OnUpdate);
        foreach (var window in _momentWindowSetups) window.CloseIfOpen();
    }

    /// <summary>Raises the moments that the animation has reached, in order.</summary>
    public void OnUpdate()
    {
        if (_playData.PrimeState is not { EffectiveSpeed: not 0 }) return;
        if (_previousModTime > NormalizedTime) ResetMoments();
        // A listener may restart the animation, so read the time again for each moment.
        foreach (var moment in _momentSetups)
            if (moment.Moment <= NormalizedTime) moment.InvokeMomentIfNotPassed();
        _previousModTime = NormalizedTime;
    }

    void ResetMoments()
    {
        foreach (var moment in _momentSetups) moment.ResetMoment();
    }
}

public class TarvosAnimPlayListManifest : TemplateDataListManifest<TarvosAnimPlayDataSet>;

[Toolkit]
public class TarvosPlayDataListManifest : TemplateDataListManifest<TarvosAnimPlayDataSet>;
