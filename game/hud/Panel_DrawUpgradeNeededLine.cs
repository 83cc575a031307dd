namespace Blastrix;

/// <summary>Draws a line across the screen at the depth where the selected bomb becomes too weak, with the Power that is needed there.</summary>
public class Panel_DrawUpgradeNeededLine : QAToggleableActor
{
    const float LeastDistanceBelowUnit = 0.5f, LineZ = -0.03f;
    const float FollowSpeed = 15, NotFollowing = -1;
    const float LeastViewPortStep = 0.001f;
    const float SignShrinkSeconds = 0.2f;
    /// <summary>What follows the unit leaves this much room at the sides, for the buttons.</summary>
    const float SideRoom = 620;

    /// <summary>Reaches from the bottom of the screen up to the line.</summary>
    [Authored] RectTransform _lineRectTransform;
    [Authored] Label _requiredPowerText;
    /// <summary>How far above the line the panel opens, in world units.</summary>
    [Authored] float _fadeInDistance = 5;
    [Authored] Image _layerImage;
    [Authored] float _layerImageMaxOpacity = 1;
    [Authored] float _layerImageMinOpacity;
    [Authored] float _pulseAmplitude = 0.1f;
    [Authored] float _pulseSpeed = 2;
    [Authored] RectTransform[] _playerHorizontalFollowingRects = [];
    [Authored] RectTransform? _sign;
    /// <summary>How far the sign hangs below the line, in canvas units.</summary>
    [Authored] float _signDrop = 300;
    /// <summary>The sign stays this high above the bottom of the screen, clear of the HUD's notices.</summary>
    [Authored] float _leastSignHeight = 620;
    /// <summary>Who digs on below the line has read the sign after so many seconds, and wants to see the ground behind it.</summary>
    [Authored] float _signSecondsBelow = 6;
    DS_PlayerLogic _playerLogic = null!;
    RectTransform _canvasRect = null!;
    int _lastSetPower = -1;
    float _lastViewPortY = float.MinValue;
    float _followedViewPortX;
    float _secondsBelow;

    protected override void OnBegin()
    {
        base.OnBegin();
        _canvasRect = (RectTransform)transform;
        _playerLogic = DS_PlayerLogic.GlobalSingle;
        // Late, so that the line does not trail the camera by a frame.
        StaticUpdater.onLateUpdate += UpdateLine;
    }

    protected override void OnStop()
    {
        base.OnStop();
        StaticUpdater.onLateUpdate -= UpdateLine;
    }

    void UpdateLine()
    {
        if (!BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive() || Camera.Main is not { } camera) return;
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform.Position;
        var (depth, requiredDepth) = (-unit.Y, _playerLogic.UpgradeRequiredDepth);
        var fadeStart = requiredDepth - _fadeInDistance;
        SetOpen(depth > fadeStart && IsValidToOpen(depth), Math.Max(requiredDepth, depth));
        if (_toggleableData.Status == ToggleableStatus.Closed) return;

        var opacity = float.Lerp(_layerImageMinOpacity, _layerImageMaxOpacity, ((depth - fadeStart) / _fadeInDistance).Clamp01());
        _layerImage.Color = _layerImage.Color with { A = (opacity + MathF.Sin(Clock.Now * _pulseSpeed) * _pulseAmplitude).Clamp01() };

        var lineDepth = Math.Max(requiredDepth, depth + LeastDistanceBelowUnit);
        UpdateLinePosition(camera.WorldToViewportPoint(new(unit.X, -lineDepth, LineZ)).Y);
        UpdateHorizontalFollowingRects(camera.WorldToViewportPoint(unit).X);
        _secondsBelow = depth > requiredDepth ? _secondsBelow + Clock.Delta : 0;
        UpdateSign(((_signSecondsBelow - _secondsBelow) / SignShrinkSeconds).Clamp01());
    }

    void UpdateSign(float scale)
    {
        if (_sign is null) return;
        // It would only puzzle the player without its tape in view, or before the robot has explained what Power is.
        _sign.sceneObject.SetActive(scale > 0 && _lastViewPortY > 0 && GlobalDataSets.GetDataSet<DS_TutorialPersistent>().PowerUpgradeUnlocked);
        _sign.LocalScale = new(scale, scale, 1);
    }

    /// <summary>A scene that holds the unit is to be watched, and a dialogue to be read, without a warning across it.</summary>
    static bool IsValidToOpen(float depth) =>
        !PlayerStatusInfoModificationZone.IsUpgradeNeededVisualBlocked(depth)
        && BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<DS_Blastrix>().Holders.Count == 0
        && GlobalDataSets.TryGetDataSet<DS_DialogueSystem>() is not { ActiveDialogue: not null };

    void SetOpen(bool open, float depth)
    {
        if (open == _toggleableData.IsOpeningOrOpened) return;
        if (!open)
        {
            _toggleableData.CloseIfNot(default);
            return;
        }
        _followedViewPortX = NotFollowing;
        SetRequiredPowerText(depth);
        _toggleableData.OpenIfNot(default);
    }

    void SetRequiredPowerText(float depth)
    {
        var shown = GetRequiredPowerForDepth(depth) + 5;
        if (shown == _lastSetPower) return;
        _lastSetPower = shown;
        _requiredPowerText.Text = $"{shown}+";
    }

    static int GetRequiredPowerForDepth(float depth) =>
        (int)MathF.Ceiling(DS_MapLoad.GlobalSingle.ActiveMapItem!.PressureCurve.Evaluate(depth) / 10) * 10;

    void UpdateLinePosition(float viewPortY)
    {
        if (MathF.Abs(viewPortY - _lastViewPortY) < LeastViewPortStep) return;
        _lastViewPortY = viewPortY;
        _lineRectTransform.AnchorMax = _lineRectTransform.AnchorMax with { Y = viewPortY };
        _lineRectTransform.OffsetMax = default;
        var y = Math.Max(-_signDrop, _leastSignHeight - viewPortY * _canvasRect.Size.Y);
        _sign?.AnchoredPosition = _sign.AnchoredPosition with { Y = y };
    }

    void UpdateHorizontalFollowingRects(float unitViewPortX)
    {
        _followedViewPortX = _followedViewPortX == NotFollowing
            ? unitViewPortX
            : float.Lerp(_followedViewPortX, unitViewPortX, (Clock.Delta * FollowSpeed).Clamp01());
        var x = (_followedViewPortX - 0.5f) * _canvasRect.Size.X;
        foreach (var rect in _playerHorizontalFollowingRects)
        {
            var reach = Math.Max(0, (_canvasRect.Size.X - rect.Size.X) / 2 - SideRoom);
            rect.AnchoredPosition = rect.AnchoredPosition with { X = Math.Clamp(x, -reach, reach) };
        }
    }
}

/// <summary>Keeps the panel of the too-weak line loaded for the length of a run.</summary>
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
