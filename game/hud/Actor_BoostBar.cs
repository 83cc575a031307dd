namespace Blastrix;

/// <summary>Shows the most recently activated boost with its remaining seconds. It is open while any boost is active.</summary>
public class Actor_BoostBar : QAToggleableActor
{
    static readonly Wait OneSecond = Wait.Seconds(1);

    [Authored] DSGetter<IBoostContainer> _blastrixBoostContainer = new();
    [Authored] EffectTypeVisual[] _effectTypeVisuals = [];
    [Authored] Label _timerText;
    [Authored] SceneObject _timerTextBG;
    readonly List<EffectTypeVisual> _activeEffects = [];
    Routine? _timerRoutine;

    protected override void OnBegin()
    {
        base.OnBegin();
        var container = _blastrixBoostContainer.GetDataSet(this)!;
        container.OnBoostActivated += OnEffectAdded;
        container.OnBoostDeactivated += OnEffectRemoved;
        foreach (var type in container.GetActiveBoosts()) OnEffectAdded(type);
        // The last boost may have ended while the bar was stopped.
        if (_activeEffects.Count == 0) _toggleableData.CloseIfNot(default);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _blastrixBoostContainer.Data?.OnBoostActivated -= OnEffectAdded;
        _blastrixBoostContainer.Data?.OnBoostDeactivated -= OnEffectRemoved;
        foreach (var visual in _effectTypeVisuals) visual.ActiveEffect = null;
        _activeEffects.Clear();
        ShowOnly(null);
        StaticUpdater.StopStaticRoutine(_timerRoutine);
    }

    protected override void OnClosed() => ShowOnly(null);

    void OnEffectAdded(BoostTypeData type)
    {
        if (VisualOf(type) is not { } visual) return;
        visual.ActiveEffect = type;
        _activeEffects.Add(visual);
        _toggleableData.OpenIfNot(default);
        ShowLatest();
    }

    void OnEffectRemoved(BoostTypeData type)
    {
        if (VisualOf(type) is not { } visual) return;
        visual.ActiveEffect = null;
        _activeEffects.Remove(visual);
        StaticUpdater.StopStaticRoutine(_timerRoutine);
        if (_activeEffects.Count > 0) ShowLatest();
        else _toggleableData.CloseIfNot(default);
    }

    EffectTypeVisual? VisualOf(BoostTypeData type) => Array.Find(_effectTypeVisuals, visual => visual.BoostKey.ID == type.BoostKey.ID);

    void ShowLatest()
    {
        ShowOnly(_activeEffects[^1]);
        StaticUpdater.StopStaticRoutine(_timerRoutine);
        // Static, because cut-scenes and rides hide the HUD, which would stop a routine of this object.
        _timerRoutine = StaticUpdater.StartStaticRoutine(SetTimerRoutine(_activeEffects[^1].ActiveEffect!));
    }

    void ShowOnly(EffectTypeVisual? shown)
    {
        foreach (var visual in _effectTypeVisuals) visual.Visual.SetActive(visual == shown);
    }

    IEnumerator SetTimerRoutine(BoostTypeData type)
    {
        while (true)
        {
            _timerTextBG.SetActive(!type.HasInfiniteInstance);
            _timerText.Write(type.LongestRemainingTime.RoundToInt());
            yield return OneSecond;
        }
    }

    public class EffectTypeVisual
    {
        public GenericKey BoostKey;
        public SceneObject Visual;

        /// <summary>Null while the boost is not active.</summary>
        public BoostTypeData? ActiveEffect { get; set; }
    }
}
