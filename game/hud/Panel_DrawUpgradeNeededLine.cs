namespace Blastrix;

/// <summary>
/// Marks the depth at which the selected bomb becomes too weak: the rock below it looks hard, with a tape along the border, and a sign
/// shows the required Power.
/// </summary>
public class Panel_DrawUpgradeNeededLine : QAToggleableActor
{
    const float LineZ = -0.03f;
    const float FollowSpeed = 15, NotFollowing = -1;
    const float MinViewPortStep = 0.001f;
    const float SignShrinkSeconds = 0.2f;
    /// <summary>The minimum distance of the sign from the sides of the window. The depth is at the right one.</summary>
    const float LeftRoom = 120, RightRoom = 640;
    /// <summary>The sign leaves this much room for the unit, and more before it returns to its usual side.</summary>
    const float UnitRoom = 200, RoomToReturn = 400;

    static readonly int _hardFrom = PropertyId.Of("_HardFrom"), _hardMetres = PropertyId.Of("_HardMetres");

    /// <summary>Reaches from the bottom of the screen up to the line.</summary>
    [Authored] RectTransform _lineRectTransform;
    [Authored] Label _requiredPowerText;
    /// <summary>Names a special bomb, because the line moves with the selected one.</summary>
    [Authored] Label _bombText;
    /// <summary>The panel opens when the unit is this far above the line, in world units.</summary>
    [Authored] float _fadeInDistance = 5;
    [Authored] Image _layerImage;
    [Authored] float _layerImageMaxOpacity = 1;
    [Authored] float _layerImageMinOpacity;
    [Authored] float _pulseAmplitude = 0.1f;
    [Authored] float _pulseSpeed = 2;
    [Authored] RectTransform[] _playerHorizontalFollowingRects = [];
    /// <summary>Their horizontal distance from the unit.</summary>
    [Authored] float _followingOffset;
    [Authored] RectTransform? _sign;
    /// <summary>
    /// The sign is only visible while the line is this far from the bottom and the top of the screen, where the HUD's buttons and bars are.
    /// </summary>
    [Authored] float _roomBelowSign = 500, _roomAboveSign = 620;
    DS_PlayerLogic _playerLogic = null!;
    RectTransform _canvasRect = null!;
    int _lastSetPower = -1;
    ItemKeyProvider? _shownBomb;
    float _lastViewPortY = float.MinValue;
    float _followedViewPortX;
    float _signScale;
    /// <summary>1 while the sign is on its usual side of the unit, and -1 on the other.</summary>
    int _side = 1;

    protected override void OnBegin()
    {
        base.OnBegin();
        _canvasRect = (RectTransform)transform;
        _playerLogic = DS_PlayerLogic.GlobalSingle;
        // Late, or the line would lag a frame behind the camera.
        StaticUpdater.onLateUpdate += UpdateLine;
    }

    protected override void OnStop()
    {
        base.OnStop();
        StaticUpdater.onLateUpdate -= UpdateLine;
        Material.Shared.Remove(_hardFrom);
        Material.Shared.Remove(_hardMetres);
    }

    void UpdateLine()
    {
        if (!BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive() || Camera.Main is not { } camera) return;
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform.Position;
        var (depth, requiredDepth) = (-unit.Y, _playerLogic.UpgradeRequiredDepth);
        var lineViewPortY = camera.WorldToViewportPoint(new(unit.X, -requiredDepth, LineZ)).Y;
        var isHidden = PlayerStatusInfoModificationZone.IsHardRockHidden(depth)
            || DS_MapLoad.GlobalSingle.ActiveMapItem!.EndsAt(requiredDepth);
        ShowHardRock(isHidden ? 0 : requiredDepth, isInView: lineViewPortY > -0.1f);

        var fadeStart = requiredDepth - _fadeInDistance;
        SetOpen(depth > fadeStart && !isHidden && !PlayerStatusInfoModificationZone.IsUpgradeNeededVisualBlocked(depth) && !IsSceneOn());
        if (_toggleableData.Status == ToggleableStatus.Closed) return;

        var opacity = float.Lerp(_layerImageMinOpacity, _layerImageMaxOpacity, ((depth - fadeStart) / _fadeInDistance).Clamp01());
        _layerImage.Color = _layerImage.Color with { A = (opacity + MathF.Sin(Clock.Now * _pulseSpeed) * _pulseAmplitude).Clamp01() };

        SetRequiredPowerText(requiredDepth);
        ShowBomb(BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!);
        UpdateLinePosition(lineViewPortY);
        UpdateHorizontalFollowingRects(camera.WorldToViewportPoint(unit).X);
        UpdateSign(camera);
    }

    /// <summary>
    /// Passes the depth to the shaders of the ground and of the depth scale. The ground's shader only gets it while hard rock is in view,
    /// because it costs time.
    /// </summary>
    static void ShowHardRock(float depth, bool isInView)
    {
        Material.Shared.SetFloat(_hardFrom, isInView ? depth : 0);
        // The service belongs to the map, and is briefly missing during a change of maps.
        var isKnown = GlobalServices.TryGetService<IPlayerDepthProvider>(out var depths);
        Material.Shared.SetFloat(_hardMetres, depth > 0 && isKnown ? depths!.GetMultipliedDepth(depth) : 0);
    }

    /// <summary>True during a cut-scene or dialogue, which the sign must not cover.</summary>
    static bool IsSceneOn() =>
        BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<DS_Blastrix>().Holders.Count > 0
        || GlobalDataSets.TryGetDataSet<DS_DialogueSystem>() is { ActiveDialogue: not null };

    void SetOpen(bool open)
    {
        if (open == _toggleableData.IsOpeningOrOpened) return;
        if (!open)
        {
            _toggleableData.CloseIfNot(default);
            return;
        }
        _followedViewPortX = NotFollowing;
        _toggleableData.OpenIfNot(default);
    }

    void UpdateSign(Camera camera)
    {
        if (_sign is null) return;
        // Not before the robot has explained Power: the sign would be confusing.
        var height = _lastViewPortY * _canvasRect.Size.Y;
        var isShown = height > _roomBelowSign && height < _canvasRect.Size.Y - _roomAboveSign
            && GlobalDataSets.GetDataSet<DS_TutorialPersistent>().PowerUpgradeUnlocked && !IsOverRoom(_sign, camera)
            && _side == FreeSide(_sign);
        _signScale = (_signScale + (isShown ? 1 : -1) * Clock.Delta / SignShrinkSeconds).Clamp01();
        _sign.sceneObject.SetActive(_signScale > 0);
        _sign.LocalScale = new(_signScale, _signScale, 1);
        if (_signScale == 0) _side = FreeSide(_sign);
    }

    /// <summary>On its usual side, the sign would cover the unit at the edge of the world, and be covered by a chest.</summary>
    int FreeSide(RectTransform sign)
    {
        if (StaysClearOfUnit.IsAnyLeft) return -1;
        var room = MathF.Abs(PlaceOf(sign, side: 1) - UnitX) - sign.Size.X / 2;
        return room < (_side == 1 ? UnitRoom : RoomToReturn) ? -1 : 1;
    }

    /// <summary>Hidden rooms have no rock, so the sign would make no sense there.</summary>
    bool IsOverRoom(RectTransform sign, Camera camera)
    {
        if (GlobalDataSets.TryGetDataSet<DS_MapHollows>() is not { } hollows) return false;
        var distance = camera.WorldToViewportPoint(BRIXPlayerHelper_Blastrix.MovementTransform.Position).Z;
        for (var side = -0.5f; side <= 0.5f; side += 0.5f)
        {
            var x = 0.5f + (sign.AnchoredPosition.X + side * sign.Size.X) / _canvasRect.Size.X;
            if (hollows.IsInHiddenRoom(camera.ViewportToWorldPoint(new(x, _lastViewPortY, distance)).XY())) return true;
        }
        return false;
    }

    void SetRequiredPowerText(float depth)
    {
        var shown = DS_PlayerLogic.GetRequiredPower(depth);
        if (shown == _lastSetPower) return;
        _lastSetPower = shown;
        _requiredPowerText.Text = $"{shown}+";
    }

    void ShowBomb(DS_Blastrix unit)
    {
        var bomb = unit.SelectedBombKey == unit.DefaultBomb ? null : unit.SelectedBombKey;
        if (bomb == _shownBomb) return;
        _shownBomb = bomb;
        _bombText.Text = bomb is null ? "" : $"For the {bomb.GetItemName()}:";
    }

    void UpdateLinePosition(float viewPortY)
    {
        if (MathF.Abs(viewPortY - _lastViewPortY) < MinViewPortStep) return;
        _lastViewPortY = viewPortY;
        _lineRectTransform.AnchorMax = _lineRectTransform.AnchorMax with { Y = viewPortY };
        _lineRectTransform.OffsetMax = default;
    }

    void UpdateHorizontalFollowingRects(float unitViewPortX)
    {
        _followedViewPortX = _followedViewPortX == NotFollowing
            ? unitViewPortX
            : float.Lerp(_followedViewPortX, unitViewPortX, (Clock.Delta * FollowSpeed).Clamp01());
        foreach (var rect in _playerHorizontalFollowingRects)
            rect.AnchoredPosition = rect.AnchoredPosition with { X = PlaceOf(rect, _side) };
    }

    float UnitX => (_followedViewPortX - 0.5f) * _canvasRect.Size.X;

    float PlaceOf(RectTransform rect, int side)
    {
        var (free, clearOfUnit) = ((_canvasRect.Size.X - rect.Size.X) / 2, rect.Size.X / 2 + UnitRoom);
        return Math.Clamp(UnitX + side * _followingOffset, -Math.Max(0, free - LeftRoom), Math.Max(clearOfUnit, free - RightRoom));
    }
}

/// <summary>Keeps the panel of this line loaded during a run.</summary>
public class Canvas_LoadUpgradeNeededLinePanel : AmbrelGameModeBehaviour
{
    [Authored] LoadableReferenceHandlerSceneObject _panelBlueprint = new();
    SceneObject? _panelInstance;

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        BrixGameStateProvider.onPlayerReleasedChanged += OnPlayerReleasedChanged;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleasedChanged;
        Unload();
    }

    void OnPlayerReleasedChanged(bool isReleased)
    {
        if (isReleased) _panelBlueprint.RequestAsset(this, OnPanelLoaded).Forget(this);
        else Unload();
    }

    void OnPanelLoaded(SceneObject? blueprint)
    {
        if (blueprint is null) return;
        _panelInstance = Objects.Clone(blueprint, transform);
        var panel = _panelInstance.GetComponent<Actor>()!;
        panel.InitializeIfNot();
        panel.BeginIfNot();
    }

    void Unload()
    {
        if (_panelInstance.IsAlive()) Objects.Destroy(_panelInstance);
        _panelInstance = null;
        _panelBlueprint.RequestRelease(this, OnPanelLoaded);
    }
}
