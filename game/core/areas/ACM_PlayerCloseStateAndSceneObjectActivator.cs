/*
 * Compares the player's position with this object or a rectangle and passes the answer to Apply,
 * which switches the container, the state and the public flag together. The player is the first
 * actor in a group list looked up by key. Checks run between StartChecking and StopChecking;
 * SetPlayerClose reaches the same Apply without a check. Listeners hear only of changes, because
 * Note filters out repeats.
 */
namespace Blastrix;

/// <summary>
/// Activates a part of the world while the player's unit is near it, and deactivates it otherwise. Checks once per second.
/// </summary>
public class ACM_PlayerCloseStateAndSceneObjectActivator : ActorBehaviour
{
    const float CloseHeight = 10, Interval = 1;

    [Authored] StateField _playerCloseState = new();
    [Authored] GenericKey _playerBlastrixKey;
    [Authored] SceneObject? _container;
    [Authored] bool _autoStart;
    /// <summary>If true, the player is close when inside the rectangle; otherwise when at about the same depth.</summary>
    [Authored] bool _checkWithBounds;
    [Authored] Rect _bounds;
    [Authored] bool _moveBelowPlayerOnActivated;
    [Authored] float _moveBelowPlayerDistance = 5;
    UniqueActorListDataSet _playerBlastrixList = null!;
    Rect _worldBounds;
    bool _isChecking;
    float _nextCheck;

    public event Action<bool>? onIsPlayerCloseChanged;

    public bool IsPlayerClose { get; private set; }
    public SceneObject? Container { get => _container; set => _container = value; }
    public bool CheckWithBounds { get => _checkWithBounds; set => _checkWithBounds = value; }
    /// <summary>
    /// Null while the group is empty, for instance before the player's unit has registered.
    /// </summary>
    public IActor? PlayerBlastrix => _playerBlastrixList.Count > 0 ? _playerBlastrixList[0] : null;

    // Setting one rectangle updates the other. They do not follow the object when it moves.

    public Rect CheckedLocalBounds
    {
        get => _bounds;
        set => (_bounds, _worldBounds) = (value, RectUtility.GetWorldRect(value, transform));
    }

    public Rect CheckedWorldBounds
    {
        get => _worldBounds;
        set => (_bounds, _worldBounds) = (RectUtility.GetLocalRect(value, transform), value);
    }

    protected override void OnRegisterActor()
    {
        base.OnRegisterActor();
        _playerCloseState.InitializeIfNeedsInitialize(Actor.SOPool);
        // Assigning the field to itself looks redundant, but the setter also works out the world
        // rectangle, which IsClose reads.
        CheckedLocalBounds = _bounds;
        _playerBlastrixList = ActorUtility.GetOrCreateActorGroupList(_playerBlastrixKey.ID);
    }

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        Note(false);
        if (_autoStart) StartChecking();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        StopChecking(deactivateContainer: true, setPlayerCloseFalse: true);
    }

    /// <summary>
    /// Checks at once instead of waiting for the interval, so the container is right from the start
    /// if there is a player.
    /// </summary>
    public void StartChecking()
    {
        _isChecking = true;
        Check();
    }

    /// <summary>
    /// With setPlayerCloseFalse false, only the checks stop: the container, the state and the flag
    /// stay as they are, and deactivateContainer has no effect.
    /// </summary>
    public void StopChecking(bool deactivateContainer, bool setPlayerCloseFalse)
    {
        _isChecking = false;
        if (!setPlayerCloseFalse) return;
        _playerCloseState.State.CheckoutIf(Actor, false);
        if (deactivateContainer && _container.IsAlive()) _container.SetActive(false);
        Note(false);
    }

    /// <summary>Overrides the distance check, for callers that know whether the player is close.</summary>
    public void SetPlayerClose(bool isClose)
    {
        // While checks are running, the next one replaces this answer with its own.
        if (isClose != IsPlayerClose) Apply(isClose);
    }

    protected override void WhenTicked()
    {
        if (_isChecking && Clock.Now >= _nextCheck) Check();
    }

    void Check()
    {
        _nextCheck = Clock.Now + Interval;
        // Without a player nothing is applied, so the last answer stands until one appears.
        if (PlayerBlastrix is { } player) Apply(IsClose(player.MovementTransform.Position));
    }

    /// <summary>
    /// By depth, an object at -100 is close to a player at -95, as 5 is below 10, but not to one at
    /// -110, as the limit itself is excluded.
    /// </summary>
    bool IsClose(Vector3 player) =>
        _checkWithBounds ? _worldBounds.Contains(player.XY()) : MathF.Abs(player.Y - transform.Position.Y) < CloseHeight;

    void Apply(bool isClose)
    {
        if (_container.IsAlive()) _container.SetActive(isClose);
        var state = _playerCloseState.State;
        // Compares with the state itself and not with IsPlayerClose, so a state that ended by
        // other means while the player stayed near is entered again at the next check.
        if (isClose != state.IsRunning)
        {
            state.CheckoutIf(Actor, isClose);
            // Moves only when the state was not running yet, otherwise the object would follow the
            // player at each check. With a distance of 5, a player at height -40 puts it at -45.
            if (isClose && _moveBelowPlayerOnActivated && PlayerBlastrix is { } player)
                Actor.MovementTransform.Position = player.MovementTransform.Position - new Vector3(0, _moveBelowPlayerDistance, 0);
        }
        Note(isClose);
    }

    void Note(bool isClose)
    {
        if (isClose == IsPlayerClose) return;
        // Set before the event, so that listeners that read the property see the new value.
        IsPlayerClose = isClose;
        onIsPlayerCloseChanged?.Invoke(isClose);
    }
}
