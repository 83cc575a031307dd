/*
 * Raises authored moments by polling the play time of an animation that another data set owns.
 * Entering the state fetches that data set by key, resets the moments, attaches windows and groups
 * to this object and starts the update; exiting detaches the windows and groups. The lists drive
 * this work, while the dictionaries, filled once at initialization, only serve lookup by ID.
 */
namespace Norvane;

/// <summary>
/// Adds moments and windows to an animation for as long as the state runs. New characters have them in their
/// <see cref="TarvosAnimPlayDataSet"/>.
/// </summary>
[Toolkit]
public class OBSOLETEAnimationMomentState : InitializedMonoStateComponent, IAnimationMomentHandler
{
    /// <summary>Slightly above 1, so that a moment at the very end of a clip is still raised.</summary>
    const double Wrap = 1.0001;

    [Authored] GenericKey _animPlayDataKey;
    /// <summary>Has no effect.</summary>
    [Authored] bool _useDataSetMoments;
    [Authored] List<AnimPlayMoment> _momentSetups = [];
    [Authored] List<MomentWindow> _momentWindowSetups = [];
    [Authored] List<MomentWindowGroup> _momentWindowGroupSetup = [];
    TarvosAnimPlayDataSet _animPlayDataSet = null!;
    double _previousModTime;

    public Dictionary<string, AnimPlayMoment> MomentDictionary { get; } = [];
    public Dictionary<string, MomentWindow> MomentWindowDict { get; } = [];
    public Dictionary<string, MomentWindowGroup> MomentWindowGroupDict { get; } = [];
    /// <summary>
    /// Needs a PrimeState, which OnUpdate checks before it reads this. A time of 1.0 stays 1.0,
    /// while 1.25 becomes 0.2499.
    /// </summary>
    public double NormalizedTime => _animPlayDataSet.PlayData.PrimeState!.NormalizedTime % Wrap;

    protected override void OnInitialize(ISOPool? pool)
    {
        // Add throws on a repeated ID, so IDs must be unique within each of the three lists.
        foreach (var moment in _momentSetups) MomentDictionary.Add(moment.MomentID, moment);
        foreach (var window in _momentWindowSetups) MomentWindowDict.Add(window.WindowID, window);
        foreach (var group in _momentWindowGroupSetup) MomentWindowGroupDict.Add(group.GroupID, group);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _animPlayDataSet = Actor.GetDataSet<TarvosAnimPlayDataSet>(_animPlayDataKey.ID);
        ResetMoments();
        foreach (var window in _momentWindowSetups) window.Register(this);
        foreach (var group in _momentWindowGroupSetup) group.Register(this);
        _previousModTime = 0;
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var window in _momentWindowSetups) window.Unregister();
        foreach (var group in _momentWindowGroupSetup) group.Unregister();
    }

    public AnimPlayMoment GetMoment(string id) => MomentDictionary[id];
    public MomentWindow GetWindow(string id) => MomentWindowDict[id];
    public MomentWindowGroup GetWindowGroup(string id) => MomentWindowGroupDict[id];

    void OnUpdate()
    {
        // The pattern also fails for a null PrimeState, so an animation that is absent or stands
        // still raises nothing.
        if (_animPlayDataSet.PlayData.PrimeState is not { EffectiveSpeed: not 0 }) return;
        var time = NormalizedTime;
        // A smaller time means a new loop or a restart: after 0.98, a raw time of 1.03 reads as
        // 0.0299, so the moments may be raised again.
        if (_previousModTime > time) ResetMoments();
        foreach (var moment in _momentSetups)
            if (moment.Moment <= time) moment.InvokeMomentIfNotPassed();
        _previousModTime = time;
    }

    void ResetMoments()
    {
        foreach (var moment in _momentSetups) moment.ResetMoment();
    }
}
