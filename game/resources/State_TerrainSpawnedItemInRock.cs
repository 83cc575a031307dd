/*
 * Guards the handled attribute of the rock against blasts that are too weak, and plays the break
 * when the attribute reaches 0. Modify can set a change to 0 before it is applied;
 * OnModificationApplied sees the result afterwards and starts Burst. The fragments and their
 * places are recorded once, at the first enable, so that the same pieces can be put back and
 * thrown again when the object is reused.
 */
namespace Blastrix;

/// <summary>
/// Surrounds an object with a rock that only a unit with enough Power can break. Weaker blasts do no damage, but show the required Power.
/// </summary>
public class State_TerrainSpawnedItemInRock : AttributeHandleOwnerState, IAttributeModificationModifier
{
    const int RequiredPowerStep = 50, PowerStep = 5, StepsBetweenFragments = 5;
    const float CellSearchRadius = 0.5f;
    static readonly Wait _signShown = Wait.Seconds(5);
    static readonly int _ground = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    /// <summary>Resolved on the unit that caused the blast.</summary>
    [Authored] DSGetter<INumericAttribute> _power = new();
    [Authored] EventField<IActor> _terrainSpawnedInRockDenied = new();
    /// <summary>Contains the rock's fragments; hidden until it breaks.</summary>
    [Authored] Transform _fractureParent;
    /// <summary>The rock requires the Power for a position this much deeper.</summary>
    [Authored] int _pressureOffset = 50;
    [Authored] SceneObject _requiredLevelSign;
    [Authored] WorldText _requiredPowerText;
    /// <summary>These get the colour of the surrounding ground.</summary>
    [Authored] SpriteRenderer[] _spriteRenderers = [];

    /// <summary>
    /// Each fragment with its place inside the unbroken rock, relative to _fractureParent.
    /// </summary>
    readonly Dictionary<Body, Vector2> _fractures = [];
    Routine? _requiredLevelRoutine;

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    protected override void OnFirstEnable()
    {
        base.OnFirstEnable();
        _fractureParent.sceneObject.SetActive(false);
        // ActiveSelf is tested because the parent has just been switched off, which makes its
        // children inactive in the scene whatever their own setting. Children that are switched
        // off themselves are not used as fragments.
        foreach (var child in _fractureParent.Children)
            if (child.sceneObject.ActiveSelf && child.sceneObject.TryGetComponent<Body>(out var piece))
                _fractures.Add(piece, child.LocalPosition.XY());
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // OnExit may have stopped a routine halfway, leaving the fragments or the sign visible, so
        // both are hidden again here.
        _fractureParent.sceneObject.SetActive(false);
        _requiredLevelSign.SetActive(false);
        _handle.Required.AttributeModificationModifiers.Add(this);
        var color = GetRockColor();
        foreach (var renderer in _spriteRenderers) renderer.Color = color;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _handle.Required.AttributeModificationModifiers.Remove(this);
        StopAllRoutines();
    }

    public void Modify(AttributeModificationArgs args)
    {
        // A blast without a user, or from a user without the Power attribute, does nothing and
        // shows no sign.
        if (args.RequesterFinalUser is not { } user || !_power.TryGetDataSet(user))
        {
            args.ModifyValue(0, this);
            return;
        }
        var depth = -Actor.MovementTransform.Position.Y;
        // At Y -120 with an offset of 50, the curve is read at 170. A result of 148 is rounded to
        // 150, the number that the sign then shows.
        var required = DS_MapLoad.GlobalSingle.ActiveMapItem!.PressureCurve.Evaluate(_pressureOffset + depth).RoundToInt(RequiredPowerStep);
        // The unit's Power is rounded in finer steps: against a requirement of 150, a Power of 148
        // counts as 150 and passes, while 140 does not.
        if (_power.Required.Current.RoundToInt(PowerStep) >= required) return;

        _terrainSpawnedInRockDenied.Raise(Actor, Actor);
        _requiredPowerText.Text = required.ToString();
        // Passing the routine's field lets a repeated weak blast restart the sign's time instead
        // of running a second routine beside the first.
        this.StartCleanRoutine(ShowRequiredPower(), ref _requiredLevelRoutine);
        args.ModifyValue(0, this);
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        base.OnModificationApplied(args, change);
        // Only the step from above 0 to 0 or less breaks the rock, so further hits on a broken one
        // do not start another burst.
        if (change.NewValue > 0 || change.OldValue <= 0) return;
        // Burst moves this parent towards the blast, so it must return to the centre before the
        // fragments are restored.
        _fractureParent.LocalPosition = Vector3.Zero;
        _fractureParent.sceneObject.SetActive(true);
        foreach (var (piece, place) in _fractures) Fragments.Restore(piece, place.XYZ());
        StartRoutine(Burst(args.Applier));
    }

    IEnumerator ShowRequiredPower()
    {
        _requiredLevelSign.SetActive(true);
        yield return _signShown;
        _requiredLevelSign.SetActive(false);
    }

    IEnumerator Burst(IActor? applier)
    {
        // Start the fragments halfway to the blast.
        if (applier is not null && applier.TryGetDataSet<DamageDataset>(out var damage))
            _fractureParent.Position = (_fractureParent.Position + (damage.DamagePosition ?? applier.MovementTransform.Position)) / 2;
        else Log.Error($"{Actor.name} was broken by a blast without a position.", this);

        yield return Wait.Step;
        yield return Wait.Step;
        foreach (var piece in _fractures.Keys)
        {
            if (!piece.sceneObject.IsActive) continue;
            Fragments.Throw(piece);
            // Spreads the throws out: four fragments take 20 steps.
            for (var i = 0; i < StepsBetweenFragments; i++) yield return Wait.Step;
        }
        yield return Fragments.Vanish(_fractures.Keys);
        // Hidden last, since the fragments are its children and would disappear before they had
        // shrunk.
        _fractureParent.sceneObject.SetActive(false);
    }

    /// <summary>
    /// Looks for the cell's actor on the parent of the collider that was hit, then on the
    /// collider's own object. No hit, no cell item or no colour gives white, which leaves the
    /// sprites untinted.
    /// </summary>
    Color GetRockColor()
    {
        if (Physics.OverlapCircle(transform.Position.XY(), CellSearchRadius, _ground) is not { } hit) return Color.White;
        var cell = hit.transform.Parent?.sceneObject.GetComponent<IActor>() ?? hit.sceneObject.GetComponent<IActor>();
        return DS_TerrainCellItem.Of(cell)?.SpawnedRockColor ?? Color.White;
    }
}
