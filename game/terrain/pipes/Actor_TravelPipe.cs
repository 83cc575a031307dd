/*
 * Runs a section's pipe: it offers the travel button at the entrance, raises the travel request,
 * and moves a unit in or prepares the exit when the ride calls it through ITravelPipeController.
 * Sections are ordered from the top, so index 0 has nothing above it and serves only as an exit.
 * OnBegin finds the index and shows the entrance if the section is owned, or waits for the
 * inventory to report it. PrepareForExit is to be followed by NotifyExitEnded, which lets the
 * entrance listen again or retracts the exit.
 */
namespace Blastrix;

/// <summary>A section's pipe, as one end of a ride.</summary>
public interface ITravelPipeController
{
    /// <summary>The point to which the unit is pulled in.</summary>
    Transform EnterPoint { get; }
    /// <summary>The start of the visible pipe, which continues in the point's up direction.</summary>
    Transform PipeStartPoint { get; }
    /// <summary>The point where the unit comes out. It is thrown in the point's up direction.</summary>
    Transform ExitPoint { get; }

    /// <summary>
    /// The task completes when the unit has been pulled in, the door has closed and the unit has
    /// been shrunk out of sight.
    /// </summary>
    Task PrepareForEnter(IActor actor);
    /// <summary>Releases a unit that is being pulled in. Its size and position do not change.</summary>
    void CancelEnter();
    void PrepareForExit();
    void NotifyExitEnded();
}

/// <summary>The pipe of a section. Once the section is owned, it offers a ride to the nearest owned section above.</summary>
public class Actor_TravelPipe : Actor, ITravelPipeController
{
    const float SecondsToRetract = 0.35f;

    [Authored] DSGetter<DS_TerrainSectionsControl> _terrainSectionsControl = DSGetter<DS_TerrainSectionsControl>.SingleGlobal();
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);
    [Authored] EventField<TravelRequestArgs> _travelRequested = new();
    [Authored] TriggerArea2D _enterArea;
    [Authored] SceneObject _enterContainer, _exitContainer;
    [Authored] Transform _enterPoint, _pipeStartPoint, _exitPoint;
    [Authored] Animator _doorAnimator;
    [Authored] float _moveToDoorDuration = 1.5f, _doorCloseDuration = 0.5f;
    int _sectionIndex;
    Tween? _entering;

    public Transform EnterPoint => _enterPoint;
    public Transform PipeStartPoint => _pipeStartPoint;
    public Transform ExitPoint => _exitPoint;

    static IPipeTravelButtonController? TravelButton => GlobalDataSets.TryGetDataSet<IPipeTravelButtonController>();
    Actor[] Sections => _terrainSectionsControl.Required.TerrainSections;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(new UsableActorDataSet());
        SetDataSet(new RelationDataSet());
        this.ShareDataSet<ITravelPipeController>(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        var key = _itemKey.Get(this)!.Value;
        _terrainSectionsControl.GetDataSet(this);
        // A key that matches no section gives -1, which becomes 0, so such a pipe offers no ride.
        _sectionIndex = Math.Max(0, Array.FindIndex(Sections, section => TerrainSectionGetter.KeyOf(section) == key));
        _exitContainer.SetActive(false);
        _enterContainer.SetActive(_sectionIndex > 0 && IsOwned(key));
        if (_sectionIndex > 0 && !IsOwned(key)) DefaultPlayerInventory.onItemChanged += OnItemChanged;
        ListenToEntrance(true);
    }

    protected override void OnStop()
    {
        base.OnStop();
        ListenToEntrance(false);
        DefaultPlayerInventory.onItemChanged -= OnItemChanged;
        _enterContainer.SetActive(false);
        HideButton();
    }

    public Task PrepareForEnter(IActor actor)
    {
        var body = actor.GetDataSet<BasePhysicsDataSet>().Rigidbody!.transform;
        var (seconds, done) = (_moveToDoorDuration, new TaskCompletionSource());
        _doorAnimator.SetBool("IsOpen", true);
        body.Position = body.Position.WithZ(-0.03f);
        // With the default durations the unit turns upright by 0.5 s, starts to shrink at 1.2 s
        // and reaches the door at 1.5 s, when the door begins to close. The shrinking ends at 1.7
        // s, and at 2 s the width and height drop to zero.
        _entering = Tweens.Sequence()
            .Insert(0, body.MoveTo(_enterPoint.Position.WithZ(0), seconds).Eased(Ease.InExpo))
            .Insert(0, body.TurnTo(0, seconds / 3).Eased(Ease.InExpo))
            .Insert(seconds * 0.8f, body.ScaleTo(new Vector3(0.75f, 0.75f, 0.25f), seconds / 3))
            .Insert(seconds, Tweens.Call(0, () => _doorAnimator.SetBool("IsOpen", false)))
            .Insert(seconds + _doorCloseDuration, Tweens.Call(0, () => body.LocalScale = new(0, 0, 0.25f)))
            .For(this)
            .Then(done.SetResult);
        return done.Task;
    }

    public void CancelEnter()
    {
        // Keeps the remaining steps from running, above all the one that sets the unit's size to
        // zero.
        _entering?.Kill();
        _doorAnimator.SetBool("IsOpen", false);
    }

    public void PrepareForExit()
    {
        // Ends a retraction still running from an earlier exit, which would otherwise shrink and
        // switch off the container during this one.
        Tweens.Kill(_exitContainer.transform);
        _exitContainer.SetActive(true);
        _exitContainer.transform.LocalScale = Vector3.One;
        // Keeps the unit that comes out from bringing up the travel button.
        ListenToEntrance(false);
    }

    public void NotifyExitEnded()
    {
        // If the pipe was stopped during the ride, it must not subscribe again.
        if (_sectionIndex > 0) ListenToEntrance(IsRunning);
        else _exitContainer.transform.ScaleTo(0, SecondsToRetract).Then(() => _exitContainer.SetActive(false));
    }

    static bool IsOwned(ItemKeyProvider section) => section.GetCountInDefaultInventory() > 0;

    void OnItemChanged(string key, int count)
    {
        // Other items and counts of zero are ignored. The first positive count opens the entrance
        // and ends the listening.
        if (key != _itemKey.Value.Key || count <= 0) return;
        DefaultPlayerInventory.onItemChanged -= OnItemChanged;
        _enterContainer.SetActive(true);
    }

    void ListenToEntrance(bool listens)
    {
        // Removes the handlers first, so repeated calls never leave them attached twice.
        _enterArea.onTriggerEnterEvent -= OnEntered;
        _enterArea.onTriggerExitEvent -= OnLeft;
        if (!listens) return;
        _enterArea.onTriggerEnterEvent += OnEntered;
        _enterArea.onTriggerExitEvent += OnLeft;
    }

    void OnEntered(Collider other, IActor? unit)
    {
        if (TravelButton is not { } button) return;
        button.Show(_enterPoint);
        // Entering again without leaving must not make one press send two requests.
        button.OnTravelRequested -= OnTravelRequested;
        button.OnTravelRequested += OnTravelRequested;
    }

    void OnLeft(Collider other, IActor? unit) => HideButton();

    void OnTravelRequested()
    {
        // The list of sections above would be empty, and taking its last element would fail.
        if (_sectionIndex == 0) return;
        var above = Sections[.._sectionIndex].Select(TerrainSectionGetter.KeyOf).ToList();
        // Searches from the nearest section upwards. From index 3 with sections 0 and 1 owned, the
        // ride goes to 1; with none owned, it goes to 2, directly above.
        _travelRequested.Raise(this, new(_itemKey.Value, above.FindLast(IsOwned) ?? above[^1]));
        HideButton();
    }

    void HideButton()
    {
        // Unsubscribes by itself because Hide does nothing once another pipe has taken the button,
        // and this pipe would then still answer its presses.
        TravelButton?.OnTravelRequested -= OnTravelRequested;
        TravelButton?.Hide(_enterPoint);
    }
}
