/*
 * Turns changes of health into the sights and sounds of damage and breaking. MazeBreakable listens
 * to two sources between OnBegin and OnStop: a change of health switches the stable object, and an
 * applied modification becomes OnHit with a direction. MazeFracturing adds Break, called when
 * health drops to zero, and ClearPieces, which subclasses start when the fragments should go.
 * Actor_MazeDoor uses both and shows its damage from the change of health, not from OnHit.
 */
namespace Blastrix;

/// <summary>Base class for objects in a maze that blasts can destroy.</summary>
public abstract class MazeBreakable : CoreActor
{
    protected const float PunchSeconds = 0.25f, PunchDelay = 0.05f;

    [Authored] DSGetter<INumericAttribute> _health = new();
    [Authored] DSGetter<IAttributeModificationHandler> _healthModification = new();
    /// <summary>The undamaged object with its collider.</summary>
    [Authored] protected SceneObject _stable;
    [Authored] SpriteRenderer[] _stableRenderers = [];
    [Authored] AudioClip _hitSound;
    [Authored] ParticleSystem _hitParticle;

    protected INumericAttribute Health => _health.Required;
    protected RestPose[] Sprites { get; private set; } = [];

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _health.GetDataSet(this);
        _healthModification.GetDataSet(this);
        // Taken once, before a punch can move the sprites, as each later punch starts from these
        // poses.
        Sprites = [.. _stableRenderers.Select(sprite => new RestPose(sprite.transform))];
    }

    /// <summary>Set the health before calling this, so that no effects are played.</summary>
    protected override void OnBegin()
    {
        base.OnBegin();
        // The last visit may have ended in the middle of a punch.
        foreach (var sprite in Sprites) sprite.Restore();
        _stable.SetActive(Health.Current > 0);
        // Listening starts last, so a health set beforehand causes neither effects nor a break.
        Health.onCurrentChanged += OnHealthChanged;
        _healthModification.Required.onModificationApplied += OnModificationApplied;
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        Health.onCurrentChanged -= OnHealthChanged;
        _healthModification.Required.onModificationApplied -= OnModificationApplied;
        _hitParticle.sceneObject.SetActive(false);
    }

    protected virtual void OnHealthChanged(IActor? actor, float oldHealth, float health) => _stable.SetActive(health > 0);

    /// <param name="push">1 for a hit from the left, -1 for one from the right.</param>
    protected virtual void OnHit(AttributeModificationArgs hit, int push) { }

    protected void PlayHit()
    {
        PlaySoundExtension.Play(_hitSound, transform.Position, 0.8f);
        Play(_hitParticle);
    }

    protected void Punch(Vector3 way, float vibrato, float elasticity, float mostGrowth = 0)
    {
        foreach (var sprite in Sprites)
        {
            // Back to rest first, so that quick hits do not add up their offsets.
            sprite.Restore();
            sprite.Transform.PunchPosition(way, PunchSeconds, vibrato, elasticity).Delayed(PunchDelay);
            if (mostGrowth > 0)
                sprite.Transform.PunchScale(new(Chance.Range(-mostGrowth, mostGrowth)), PunchSeconds, 20).Delayed(PunchDelay);
        }
    }

    protected static void Play(ParticleSystem particles)
    {
        // OnStop leaves the particle objects inactive, so they are activated before playing.
        particles.sceneObject.SetActive(true);
        particles.Play();
    }

    void OnModificationApplied(AttributeModificationArgs hit, AttributeChange change)
    {
        // A modification that leaves the health as it was causes no effects and no reward.
        if (change.OldValue.IsApproximately(change.NewValue)) return;
        // An applier at X = 2 hits an object at X = 5 from the left, which gives 1. Without an
        // applier the comparison with null is false, so the result is -1, as it is for an equal X.
        OnHit(hit, hit.Applier?.MovementTransform.Position.X < transform.Position.X ? 1 : -1);
    }
}

/// <summary>Base class for objects that break into fragments, which disappear after a while.</summary>
public abstract class MazeFracturing : MazeBreakable
{
    const float PiecesLieSeconds = 5, ShortestShrink = 0.4f, LongestShrink = 0.8f;

    [Authored] SceneObject _fracturedParts;
    [Authored] AudioClip _breakSound;

    protected RestPose[] Pieces { get; private set; } = [];

    protected override void OnInitialize()
    {
        base.OnInitialize();
        // Direct children without a body stay out of the list, so they are neither restored nor
        // shrunk.
        Pieces = [.. _fracturedParts.transform.Children.Where(child => child.GetComponent<Body>() is not null)
            .Select(child => new RestPose(child))];
    }

    protected override void OnStop()
    {
        base.OnStop();
        _fracturedParts.SetActive(false);
    }

    protected override void OnHealthChanged(IActor? actor, float oldHealth, float health)
    {
        base.OnHealthChanged(actor, oldHealth, health);
        // Going from 10 to 0 breaks the object; going from 0 to 0 does nothing, so the break
        // happens once. Positive health hides fragments left from before.
        if (health > 0) _fracturedParts.SetActive(false);
        else if (oldHealth > 0) Break();
    }

    protected virtual void Break()
    {
        // Ends a ClearPieces still waiting from an earlier break, which would hide the new
        // fragments. Overrides must therefore call the base first, and start routines or set
        // velocities afterwards.
        StopAllRoutines();
        foreach (var piece in Pieces) piece.Restore();
        _fracturedParts.SetActive(true);
        foreach (var body in _fracturedParts.GetComponentsInChildren<Body>()) (body.Velocity, body.AngularVelocity) = (Vector2.Zero, 0);
        PlaySoundExtension.Play(_breakSound, transform.Position, 1);
    }

    protected IEnumerator ClearPieces()
    {
        yield return Wait.Seconds(PiecesLieSeconds);
        foreach (var piece in Pieces) piece.Transform.ScaleTo(0, Chance.Range(ShortestShrink, LongestShrink));
        // Waits for the longest possible shrink, so the fragments are switched off 5.8 seconds
        // after the start.
        yield return Wait.Seconds(LongestShrink);
        _fracturedParts.SetActive(false);
    }
}

public class Actor_MazeDoor : MazeFracturing
{
    protected override void OnHealthChanged(IActor? actor, float oldHealth, float health)
    {
        base.OnHealthChanged(actor, oldHealth, health);
        // Just a loss that leaves some health gets these effects: a fatal one is left to Break,
        // and healing shows nothing.
        if (health <= 0 || health >= oldHealth) return;
        PlayHit();
        // The punch goes downwards, tilted by up to 15 degrees either way, and is a third of a
        // unit long.
        Punch(Vector3.Transform(-Vector3.UnitY, Rotations.AboutZ(Chance.Range(-15, 16))) / 3, vibrato: 210, elasticity: 1,
            mostGrowth: 0.1f);
    }

    protected override void Break()
    {
        base.Break();
        StartRoutine(ClearPieces());
    }
}
