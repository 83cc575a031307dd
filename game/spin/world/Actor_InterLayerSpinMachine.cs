/*
 * Runs a machine in the world that gives its spins once and then stays opened. The trigger area
 * drives it: near a locked machine the shared button is offered, near an opened one the canvas
 * fades in. Pressing the button leads through OnOpenChest to OpenRoutine, which books the spins,
 * marks the machine as collected and opens the spin panel after a pause. The mark is an entry
 * under the actor's ID in a persistent data set, so the ID must be settled before IsUnlocked is
 * read.
 */
namespace Blastrix;

public class DS_InterLayerSpinMachine : DataSet
{
    /// <summary>Has the flag IsCollected and the trigger Collect.</summary>
    public Animator Animator;
    public Label SpinCountText;
    /// <summary>Only enabled while the unit is near.</summary>
    public Canvas ActiveCanvas;
    /// <summary>Fades in near an opened machine.</summary>
    public CanvasGroup DistanceActiveCanvasGroup;
    public TriggerArea2D TriggerArea;
    public int GivenSpinCount = 1;
}

public class MNF_InterLayerSpinMachine : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_InterLayerSpinMachine> _chest = new();

    public override void OnInstallManifestData(IActor? actor) => _chest.InstallField(actor);
}

/// <summary>A spin machine in the rock. Once, it gives the player its spins, and opens the machine with the reels.</summary>
public class Actor_InterLayerSpinMachine : StatelessActor
{
    const float FadeSeconds = 0.5f, SecondsBeforePanel = 3;
    static readonly int _isCollected = Animator.IdOf("IsCollected"), _collect = Animator.IdOf("Collect");

    [Authored] DSGetter<DS_BlastrixSpin> _blastrixSpin = DSGetter<DS_BlastrixSpin>.SingleGlobal();
    DS_InterLayerSpinMachine _spinMachine = null!;
    DS_UniqueTerrainSpawnedGlobalPersistent _uniqueTerrainSpawnedGlobalPersistent = null!;
    Routine? _coroutine;

    public bool IsUnlocked => _uniqueTerrainSpawnedGlobalPersistent.CollectedTerrainSpawns.Contains(ActorID);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _uniqueTerrainSpawnedGlobalPersistent = GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>();
        _spinMachine = GetDataSet<DS_InterLayerSpinMachine>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // Ties the mark to the user actor: "Rock7" gives "Rock7_SpinChest". Without a user, the
        // actor keeps its own ID. IsUnlocked looks this ID up, so changing the suffix would make
        // opened machines count as locked.
        if (UserActor is not null) ActorID = UserActor.ActorID + "_SpinChest";
        _blastrixSpin.GetDataSet(this);
        _spinMachine.Animator.SetBool(_isCollected, IsUnlocked);
        _spinMachine.SpinCountText.Text = "+" + _spinMachine.GivenSpinCount;
        _spinMachine.ActiveCanvas.enabled = false;
        _spinMachine.DistanceActiveCanvasGroup.Alpha = 0;
        Listen();
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopRoutine(_coroutine);
        // May run while OpenRoutine has already stopped listening. Removing a handler that isn't
        // there does nothing.
        StopListening();
        // The button is shared through the global data, so a machine with nobody near leaves it
        // alone; it may be serving another one.
        if (IsNear) Button?.DeactivateButton();
    }

    bool IsNear => _spinMachine.TriggerArea.TriggeredActors.Count > 0;

    static ISpinMachineButton? Button => GlobalDataSets.TryGetDataSet<ISpinMachineButton>();

    void Listen()
    {
        _spinMachine.TriggerArea.onTriggerEnterEvent += TriggerEntered;
        _spinMachine.TriggerArea.onTriggerExitEvent += TriggerExited;
    }

    void StopListening()
    {
        _spinMachine.TriggerArea.onTriggerEnterEvent -= TriggerEntered;
        _spinMachine.TriggerArea.onTriggerExitEvent -= TriggerExited;
    }

    void TriggerEntered(Collider other, IActor? actor)
    {
        if (IsUnlocked) Fade(1);
        else Button?.ActivateButton(this, OnOpenChest);
        _spinMachine.ActiveCanvas.enabled = true;
    }

    void TriggerExited(Collider other, IActor? actor)
    {
        Button?.DeactivateButton();
        if (IsUnlocked) FadeOut();
        else _spinMachine.ActiveCanvas.enabled = false;
    }

    /// <summary>
    /// The canvas is disabled only when the fade is over, otherwise it would vanish at once.
    /// </summary>
    void FadeOut() => Fade(0).Then(() => _spinMachine.ActiveCanvas.enabled = false);

    Tween Fade(float alpha)
    {
        // Two fades at the same time would pull the alpha in different directions when the unit
        // turns back at the edge.
        Tweens.Kill(_spinMachine.DistanceActiveCanvasGroup);
        return _spinMachine.DistanceActiveCanvasGroup.FadeTo(alpha, FadeSeconds);
    }

    // The cell may land after the unit has left, or after another cell.
    void OnOpenChest()
    {
        if (IsRunning && !IsUnlocked) _coroutine = StartRoutine(OpenRoutine());
    }

    IEnumerator OpenRoutine()
    {
        // Both are saved together.
        DefaultPlayerInventory.AddItem(DS_BlastrixCurrencyProvider.SpinKey, _spinMachine.GivenSpinCount, false);
        // From here on IsUnlocked is true. As this happens before the first wait, a second call of
        // OnOpenChest can't give the spins again.
        _uniqueTerrainSpawnedGlobalPersistent.AddCollectedTerrainSpawn(ActorID);
        _spinMachine.Animator.SetTrigger(_collect);
        _spinMachine.Animator.SetBool(_isCollected, true);
        _spinMachine.ActiveCanvas.enabled = true;
        _spinMachine.DistanceActiveCanvasGroup.Alpha = 1;
        // For the next three seconds, leaving the area must not fade out the canvas that was just
        // shown.
        StopListening();
        yield return Wait.Seconds(SecondsBeforePanel);
        GlobalServices.GetService<IGameStateDependentPanelProvideService>()
            .PreparePanel(_blastrixSpin.Required.SpinPanelKey, null, null, alsoOpen: true);
        Listen();
        // An exit during the pause raised no handler, so the fade is made up for here. If the unit
        // is still near, the next exit does it.
        if (!IsNear) FadeOut(); // the unit has left in the meantime
    }
}
