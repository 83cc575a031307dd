namespace Blastrix;

/// <summary>Gives the boost of an opened box after showing it on a panel, so that reading does not use up its time.</summary>
public class State_TerrainSpawnedBoostCollect : MonoStateComponent
{
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _boostCollectedEvent = new();
    [Authored] GenericKey _boostPanel;
    /// <summary>Has an <see cref="Actor_BlastrixBoostAdder"/>.</summary>
    [Authored] SceneObject _boostInstanceAdder;

    ItemKeyProvider? _panelWaitingItemKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_boostCollectedEvent, OnBoostCollected);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _panelWaitingItemKey = null;
    }

    void OnBoostCollected(EventArgs _, TerrainSpawnedItemCollectArgs args)
    {
        if (args.CollectingActor is not { } collector) return;
        // Like other finds, a box that was hit by a turret's missile belongs to the player.
        if (collector.TryGetDataSet<DS_Blastrix>() is null) collector = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        if (collector == BRIXPlayerHelper_Blastrix.BlastrixActor && _panelWaitingItemKey is null
            && GlobalServices.TryGetService<IGameStateDependentPanelProvideService>(out var panels))
        {
            // If a box opens on the way home, its panel is never shown, which would block the next one.
            if (!BrixGameStateProvider.IsPlayerReleased) return;
            _panelWaitingItemKey = args.CollectedItemKey;
            panels.PreparePanel(_boostPanel, OnPanelReady, _ => AddBoostAndClear(), alsoOpen: false);
        }
        else AddBoost(collector, args.CollectedItemKey);
    }

    void OnPanelReady(IActor panel)
    {
        if (IsRunning) StartRoutine(ShowPanel(panel));
    }

    IEnumerator ShowPanel(IActor panel)
    {
        yield return null;
        if (panel.IsAlive() && _panelWaitingItemKey is { } box && BrixGameStateProvider.IsPlayerReleased)
        {
            panel.GetVariable<BoostInstanceData>().Value = BoostOf(box);
            var toggleable = panel.GetDataSet<DS_IToggleable>();
            ToggleableRequestProvider.OpenToggleable(_boostPanel);
            do yield return null;
            while (panel.IsAlive() && (toggleable.IsOpening || toggleable.IsOpened));
        }
        AddBoostAndClear();
    }

    void AddBoostAndClear()
    {
        var box = _panelWaitingItemKey;
        _panelWaitingItemKey = null;
        if (box is not null && IsRunning && BrixGameStateProvider.IsPlayerReleased) AddBoost(BRIXPlayerHelper_Blastrix.BlastrixActor!, box);
    }

    void AddBoost(IActor target, ItemKeyProvider box)
    {
        var adder = Objects.Clone(_boostInstanceAdder, transform).GetComponent<IActor>()!;
        adder.InitializeIfNot();
        adder.GetVariable<BoostInstanceData>().Value = BoostOf(box).CreateInstanceCopy();
        adder.UserActor = target;
        adder.BeginIfNot();
    }

    static BoostInstanceData BoostOf(ItemKeyProvider box) => box.GetDataSet<DS_TerrainSpawnedBoostBoxItem>().BoostData;
}
