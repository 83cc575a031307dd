/*
 * Alters a target's 2D body in two ways: lasting changes to mass, drag and type, and a one-off
 * push. The lasting kind registers its data with the per-body BodyChanges on entry and withdraws
 * it on exit; every Add or Remove recalculates the body from its unmodified values and the effects
 * still listed. The push keeps no state and is not undone on exit.
 */
namespace Blastrix;

/// <summary>Makes the target's body heavier, slower or static while the effect runs.</summary>
[Toolkit]
public class Rigidbody2DEffectApplierState : MonoStateComponent
{
    [Authored] DSGetter<RigidbodyEffectDataset> _applier = new();
    [Authored] DSGetter<IRigidbodyDataset> _rigidbodyDataset = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    Body? _body;

    protected override void OnEnter()
    {
        base.OnEnter();
        _body = _rigidbodyDataset.TryGetDataSet(Actor) ? (_rigidbodyDataset.Data as IRigidbodyDataset2D)?.Rigidbody : null;
        if (_body.IsAlive()) BodyChanges.Add(_body, _applier.GetDataSet(Actor)!);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Tests for null rather than IsAlive, so that a destroyed body still loses its entry in
        // the static dictionary.
        if (_body is not null) BodyChanges.Remove(_body, _applier.Required);
    }
}

/// <summary>
/// Combines the effects on one body. It always starts from the body's original values, so effects can end in any order without leaving a
/// trace.
/// </summary>
sealed class BodyChanges
{
    record struct Values(float Mass, float Drag, float AngularDrag, BodyType Type);

    /// <summary>
    /// Holds an entry only while at least one effect is on the body.
    /// </summary>
    static readonly Dictionary<Body, BodyChanges> _all = [];

    readonly List<RigidbodyEffectDataset> _effects = [];
    readonly Body _body;
    /// <summary>
    /// _own holds the values without effects; _changed is what the body reported after the last
    /// Apply.
    /// </summary>
    Values _own, _changed;

    static BodyChanges() => Statics.OnReset(_all.Clear);

    BodyChanges(Body body)
    {
        _body = body;
        _own = _changed = Current;
    }

    public static void Add(Body body, RigidbodyEffectDataset effect)
    {
        if (!_all.TryGetValue(body, out var changes)) _all[body] = changes = new(body);
        changes._effects.Add(effect);
        changes.Apply();
    }

    public static void Remove(Body body, RigidbodyEffectDataset effect)
    {
        if (!_all.TryGetValue(body, out var changes) || !changes._effects.Remove(effect)) return;
        // The entry goes first, then Apply runs with an empty list and so writes the original
        // values back.
        if (changes._effects.Count == 0) _all.Remove(body);
        if (body.IsAlive()) changes.Apply();
    }

    Values Current => new(_body.Mass, _body.Drag, _body.AngularDrag, _body.Type);

    /// <summary>
    /// With mass 2, a multiplier of 3 and an addition of 1 give 7. If other code then sets 10, the
    /// next Apply sees 10 instead of 7, takes 10 as the original and writes 31.
    /// </summary>
    void Apply()
    {
        // Values that other code has set since then become the original ones.
        var now = Current;
        if (now.Mass != _changed.Mass) _own.Mass = now.Mass;
        if (now.Drag != _changed.Drag) _own.Drag = now.Drag;
        if (now.AngularDrag != _changed.AngularDrag) _own.AngularDrag = now.AngularDrag;
        if (now.Type != _changed.Type) _own.Type = now.Type;

        var next = _own;
        foreach (var effect in _effects)
        {
            next.Drag = next.Drag * effect.DragMultiply + effect.DragAddition;
            next.AngularDrag = next.AngularDrag * effect.AngularDragMultiply + effect.AngularDragAddition;
            next.Mass = next.Mass * effect.MassMultiply + effect.MassAddition;
            if (effect.SetStatic) next.Type = BodyType.Static;
        }
        (_body.Drag, _body.AngularDrag, _body.Mass, _body.Type) = (next.Drag, next.AngularDrag, next.Mass, next.Type);
        // Reads the body back instead of storing next, so a value the body adjusts on assignment
        // is not mistaken for an outside change.
        _changed = Current;
    }
}

/// <summary>Pushes the target away from whoever caused the effect.</summary>
public class State_Effect_RigidbodyForce : MonoStateComponent
{
    [Authored, Resolved] DSGetter<EffectApplierDataset> _applier = new();
    [Authored] DSGetter<BasePhysicsDataSet> _physics = new();
    [Authored] Vector2 _force;
    [Authored] bool _resetVelocityOnForce;
    [Authored] bool _ignoreY;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_physics.TryGetDataSet(Actor.FinalUser, out var physics) && _applier.Required.EffectFinalOwner is { } attacker)
            Push(physics, attacker.MovementTransform.Position);
        FinishIfNot();
    }

    protected virtual void Apply(Body body, Vector2 push) => body.AddForce(push, ForceMode.Impulse);

    void Push(BasePhysicsDataSet physics, Vector3 from)
    {
        var body = physics.Rigidbody!;
        var direction = from.DirectionTo(physics.Collider.OrNull()?.Bounds.Center ?? body.Position.XYZ()).XY();
        if (_ignoreY) direction = Vector2.Zero.DirectionTo(direction.WithY(0));
        // Has to come before Apply, or it would wipe out the new impulse.
        if (_resetVelocityOnForce) body.SetVelocity(default);
        // The force scales each axis separately, while one random factor varies the strength of
        // both: direction (0.6, 0.8), factor 1 and force (10, 5) give (6, 4).
        Apply(body, direction * Chance.Range(0.8f, 1.2f) * _force);
    }
}
