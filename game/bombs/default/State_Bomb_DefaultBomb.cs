namespace Blastrix;

/// <summary>
/// The blast of the default bomb pushes the unit, which lets the player fly with it. Beside a wall the push is stronger, especially for
/// rapid taps, and the unit sticks to the wall for a moment, so it can climb out of any shaft.
/// </summary>
public class State_Bomb_DefaultBomb : State_AddDirectionalForceOnExploded
{
    /// <summary>The boost of one unit. It is kept from one bomb to the next.</summary>
    sealed class ActorActiveClimbBoost
    {
        public required IActor Actor;
        public float RapidMultiplierStack;
    }

    /// <summary>The minimum upward part of the aim direction for climbing.</summary>
    const float MinUpwards = 0.2f;
    /// <summary>
    /// The width of the wall check, as a share of the unit's radius. It is narrower than the unit, so that the ground below does not count
    /// as a wall.
    /// </summary>
    const float FeelerShare = 0.75f;

    static readonly List<ActorActiveClimbBoost> _activeClimbBoosts = [];
    static readonly int _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored, Resolved]
    DSGetter<IBlastrixMovementController> _movementDataSet = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrix = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved(Optional = true)]
    DSGetter<DS_PlayerBlastrix> _playerBlastrix = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] SceneObject? _stickEffectBlueprint;
    [Authored] AnimationCurve _climbingBoostCurveOverExplosionRadius = new();
    /// <summary>The share of the boosted push that also rotates the unit.</summary>
    [Authored] float _torqueMultiplier = -1;
    DS_BlastrixGARemoteConfig _blastrixGARemoteConfig = null!;
    ActorActiveClimbBoost _activeClimbBoost = null!;
    float _explosionRadius = 1;
    bool _rayFound;

    static State_Bomb_DefaultBomb() => Statics.OnReset(_activeClimbBoosts.Clear);

    ClimbBoostMultiplierSetup Setup => _blastrixGARemoteConfig.ClimbBoostMultiplier;
    bool IsRapid => _blastrix.Required.LastUsableItemUseTime - _blastrix.Required.PreviousUsableItemUseTime < Setup.RapidTapThreshold;

    // The bomb must stay active until the push.
    protected override bool FinishOnEnter => false;

    protected override void OnGetData()
    {
        base.OnGetData();
        _blastrixGARemoteConfig = GlobalDataSets.GetOrAddDataset<DS_BlastrixGARemoteConfig>();
    }

    protected override void OnEnter()
    {
        var unit = Actor.FinalUser;
        if (_activeClimbBoosts.Find(boost => ReferenceEquals(boost.Actor, unit)) is { } known) _activeClimbBoost = known;
        else
        {
            _activeClimbBoosts.Add(_activeClimbBoost = new() { Actor = unit, RapidMultiplierStack = Setup.BaseTapMultiplier });
            unit.onDestroyActor += static gone => _activeClimbBoosts.RemoveAll(boost => boost.Actor == gone);
        }
        base.OnEnter();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _rayFound = false;
    }

    protected override void OnExplosionCalculated(ExplosionCalculatedArgs explosion)
    {
        _explosionRadius = explosion.Explosion.ExplosionRadius;
        base.OnExplosionCalculated(explosion);
    }

    protected override Vector2 CalculateForce(Vector2 direction)
    {
        if (IsThrownByCompanion) return default;
        var force = base.CalculateForce(direction);
        _rayFound = direction.Y > MinUpwards && IsClimbing && FindsWall(direction);
        if (!_rayFound)
        {
            SetStack(Setup.BaseTapMultiplier);
            return force;
        }
        force *= BoostBy(_climbingBoostCurveOverExplosionRadius.Evaluate(_explosionRadius));
        var turn = force.Length() * _torqueMultiplier;
        Rigidbody!.AddTorque(direction.X > 0 ? -turn : turn, ForceMode.Impulse);
        return force;
    }

    protected override Task AfterForceApplied()
    {
        if (_rayFound)
            Actor.FinalUser.TryAddEffect(Actor.FinalUser, Actor, _stickEffectBlueprint!, beginEffect: true, setParentOnEnter: true,
                snapPosRotToParent: true);
        return base.AfterForceApplied();
    }

    // A copy's bombs count as the player's, but must not push the player's unit.
    bool IsThrownByCompanion => Actor.UserActor is { } thrower && thrower != Actor.FinalUser && thrower.TryGetDataSet<DS_Blastrix>(out _);

    // Only while no other movement module than the basic ones controls the unit.
    bool IsClimbing => _movementDataSet.Required.ActiveModuleData is null
        or { ModulePriority: MovementModulePriority.Base or MovementModulePriority.Rune };

    bool FindsWall(Vector2 direction) =>
        Physics.CircleCast(Actor.MovementTransform.Position.XY(), Pushed.CircleCollider!.Radius * FeelerShare, direction,
            _explosionRadius, _rock);

    float BoostBy(float multiplier)
    {
        if (_playerBlastrix.Data is { ExplodeInputState: PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput })
        {
            _activeClimbBoost.RapidMultiplierStack = Setup.BaseTapMultiplier;
            return ApplyMultiplier(multiplier, Setup.AutoExplodeMultiplier);
        }
        SetStack(Setup.RapidTapMaxMultiplier);
        return ApplyMultiplier(multiplier, _activeClimbBoost.RapidMultiplierStack);
    }

    // Scales only the part of the multiplier above 1.
    static float ApplyMultiplier(float multiplier, float share) => (multiplier - 1) * share + 1;

    // A rapid tap moves the value one step towards the goal. After a pause it starts again.
    void SetStack(float goal)
    {
        ref var stack = ref _activeClimbBoost.RapidMultiplierStack;
        stack = IsRapid ? stack + Math.Clamp(goal - stack, -Setup.RapidTapIncrement, Setup.RapidTapIncrement) : Setup.BaseTapMultiplier;
    }
}
