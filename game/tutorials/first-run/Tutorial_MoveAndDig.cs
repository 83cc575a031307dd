namespace Blastrix;

/// <summary>
/// The very first tutorial: steer to the right, blast down to a piece of ore, then sideways to another one. Bombs are unlimited.
/// </summary>
public class Tutorial_MoveAndDig : FirstRunState
{
    /// <summary>How far beside the ore the unit can dig down from the surface.</summary>
    const float AboveOre = 0.8f;
    static readonly QueryFilter PlayerContactFilter = new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Player));

    [Authored] DSGetter<DS_InputDataset> _inputDataset = new();
    [Authored, Resolved] DSGetter<DS_TutorialPanelReferences> _gameplayPanel = DSGetter<DS_TutorialPanelReferences>.SingleGlobal();
    [Authored]
    DSGetter<DS_TerrainSpawnedResourcesGlobal> _terrainSpawnedResourcesGlobal = DSGetter<DS_TerrainSpawnedResourcesGlobal>.SingleGlobal();
    [Authored] EventField<ExplosionSignalArgs> _explosion = new();
    [Authored] DSGetter<NumericAttributeDataSet> _healthAttribute = new();
    [Authored] SceneObject _lesson;
    [Authored] GenericKey _inGamePanelKey;
    [Authored] Actor _mine_Right_1, _mine_Right_2;
    /// <summary>Appears after this tutorial.</summary>
    [Authored] Transform _buriedUnit;
    [Authored] SceneObject _arrows_Right, _dots_Right;
    [Authored] BoxCollider _rightDiggingArea;
    [Authored] ClipTransition _startMoveAnimation = new(), _movingAnimation_Right = new(), _movingAnimation_Left = new();
    [Authored] ClipTransition _digVerticalAnimation = new(), _digUpAnimation = new();
    [Authored] ClipTransition _digHorizontalAnimation_Right = new(), _digHorizontalAnimation_Left = new();
    readonly Collider[] _colliders = new Collider[3];
    ClipTransition? _currentPlaying;

    AnimationPlayer Hand => _gameplayPanel.Required.TutorialHand;

    protected override void OnEnter()
    {
        base.OnEnter();
        _currentPlaying = null;
        DefaultPlayerInventory.onItemRemoved += RefillBomb;
        UntilExit(() => DefaultPlayerInventory.onItemRemoved -= RefillBomb);
        RegisterToEventField(_explosion, OnExplosion);
        StartRoutine(Teach());
    }

    protected override void OnExit()
    {
        Stop(_mine_Right_1);
        Stop(_mine_Right_2);
        Hide(_lesson);
        if (Hand.IsAlive()) Hide(Hand.sceneObject);
        _terrainSpawnedResourcesGlobal.Data?.MineSpawnBlockingList.Remove(this);
        base.OnExit();
    }

    static void RefillBomb(string itemKey, int count)
    {
        if (BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb is { } bomb && itemKey == bomb.Key)
            DefaultPlayerInventory.AddItem(bomb, 1, saveImmediately: false);
    }

    // The map's ore is placed after this tutorial and must avoid the holes.
    void OnExplosion(EventArgs args, ExplosionSignalArgs blast) =>
        GlobalDataSets.TryGetDataSet<DS_MapHollows>()?.AddEarlyHole(blast.Position.XY(), blast.ExplosionRadius);

    IEnumerator Teach()
    {
        // The map's ore is set up later in the same frame.
        yield return Wait.Frame;
        _terrainSpawnedResourcesGlobal.GetDataSet(Actor)!.MineSpawnBlockingList.Add(this);
        yield return UntilInRun;
        Register("MoveAndDig_Base");
        var panels = GlobalServices.GetService<IToggleableProvideService>();
        yield return Wait.Until(() => panels.IsToggleablePrepared(_inGamePanelKey.ID));

        // Remove it now, so that the player does not see the relic disappear later.
        RelicRenderer.RemoveBehind(_buriedUnit.Position.XY());
        _lesson.SetActive(true);
        Hand.sceneObject.SetActive(true);
        Begin(_mine_Right_1);
        Begin(_mine_Right_2);
        var input = _inputDataset.GetDataSet(BRIXPlayerHelper_Blastrix.BlastrixActor)!;
        var (first, second) = (_healthAttribute.GetDataSet(_mine_Right_1)!, _healthAttribute.GetDataSet(_mine_Right_2)!);
        var firstArrow = _mine_Right_1.GetComponentInChildren<NavigationAssistBehaviour>()!;
        var secondArrow = _mine_Right_2.GetComponentInChildren<NavigationAssistBehaviour>()!;
        var (gesture, stick) =
            (Hand.GetComponent<CanvasGroup>()!, GlobalDataSets.GetDataSet<DS_UIJoystick>().JoystickHandleContainer.sceneObject);
        while (true)
        {
            gesture.Alpha = stick.ActiveSelf ? 0 : 1; // the player's own joystick appears where the hand shows it
            var hasArrived = Physics.OverlapCollider(_rightDiggingArea, PlayerContactFilter, _colliders) > 0;
            _arrows_Right.SetActive(!hasArrived);
            _dots_Right.SetActive(hasArrived);
            if (first.Current <= 0 && second.Current <= 0) break;
            // Show one direction at a time: first along the surface, then to one ore after the other.
            var (toFirst, toSecond) = (WayTo(_mine_Right_1), WayTo(_mine_Right_2));
            var isFirstNext = second.Current <= 0 || first.Current > 0 && toFirst.LengthSquared() <= toSecond.LengthSquared();
            firstArrow.enabled = hasArrived && isFirstNext;
            secondArrow.enabled = hasArrived && !isFirstNext;
            var way = isFirstNext ? toFirst : toSecond;
            Play(hasArrived || way.X < 0 ? GestureFor(way)
                : input.HasInput ? _movingAnimation_Right : _startMoveAnimation);
            yield return Wait.Frame;
        }
        // A finished step only exits at the end of its sequence, so hide its texts now.
        Hide(_lesson);
        Hide(Hand.sceneObject);
        FinishIfNot();
    }

    static Vector2 WayTo(Actor ore) => (ore.transform.Position - BRIXPlayerHelper_Blastrix.MovementTransform.Position).XY();

    ClipTransition GestureFor(Vector2 way)
    {
        var isOnSurface = BRIXPlayerHelper_Blastrix.MovementTransform.Position.Y > 0;
        if (MathF.Abs(way.X) < (isOnSurface ? AboveOre : MathF.Abs(way.Y))) return way.Y < 0 ? _digVerticalAnimation : _digUpAnimation;
        if (way.X > 0) return isOnSurface ? _movingAnimation_Right : _digHorizontalAnimation_Right;
        return isOnSurface ? _movingAnimation_Left : _digHorizontalAnimation_Left;
    }

    void Play(ClipTransition gesture)
    {
        if (gesture != _currentPlaying) Hand.Play(_currentPlaying = gesture);
    }
}
