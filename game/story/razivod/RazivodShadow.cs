namespace Blastrix;

/// <summary>The boss in the dark, before the player has wings. It stamps on a unit that comes close to its feet.</summary>
public class RazivodShadow : Component
{
    /// <summary>The area around its middle that a stamp hits.</summary>
    const float Reach = 4.5f, Height = 1.5f;
    const float Damage = 60;
    static readonly Vector2 Throw = new(11, 8);
    static readonly Wait LiftFoot = Wait.Seconds(1), Rest = Wait.Seconds(1.5f);

    [Authored] ClipPlayer _figure;
    [Authored] SceneObject _damageBlueprint;
    [Authored] EngineEvent _onStamp = new();

    /// <summary>Stamps on the unit whenever it is close. Never ends.</summary>
    public IEnumerator Guard(IActor unit, IActor chapter)
    {
        while (true)
        {
            yield return Rest;
            while (!IsInReach(unit)) yield return null;
            _figure.Play("Stamp");
            yield return LiftFoot;
            _onStamp.Invoke();
            if (IsInReach(unit)) Hit(unit, chapter);
            yield return Rest;
            _figure.CrossFade("Breathing", 0.3f);
        }
    }

    bool IsInReach(IActor unit)
    {
        var way = unit.MovementTransform.Position - transform.Position;
        return MathF.Abs(way.X) < Reach && way.Y < Height;
    }

    void Hit(IActor unit, IActor chapter)
    {
        // The first stamp never wrecks the unit: it leaves one point of health.
        var health = unit.GetDataSet<IBlastrixAttributeProvider>().HealthAttribute!.Current;
        unit.TryAddEffect(chapter, chapter, _damageBlueprint, beginEffect: true, setParentOnEnter: true, snapPosRotToParent: true,
            effect => effect.GetDataSet<FloatEffectDataset>().Value = -Math.Min(Damage, health > 1 ? health - 1 : health));
        var side = MathF.Sign(unit.MovementTransform.Position.X - transform.Position.X);
        unit.GetDataSet<BasePhysicsDataSet>().Rigidbody!.SetVelocity(new(side * Throw.X, Throw.Y));
    }
}
