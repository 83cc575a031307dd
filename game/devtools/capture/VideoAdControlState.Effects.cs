/*
 * Plays the staged sequences as routines that wait for keys or for Released, then switch on
 * authored objects and act on the unit's body. A frame is let pass between two cues, so that one
 * press can't answer both. Ad16 and Ad17 share the list of whole eggs and the explosion handler,
 * and Ad25 and Ad27 share HoldUnit. Ad21, Ad28 and Ad29 loop without an end of their own and run
 * until their routine is stopped. CollectResources is no routine: it does its work at once, at the
 * position that it is given.
 */
using static Blastrix.BrixLayersHelper;

namespace Blastrix.VideoAd;

/// <summary>The sequences that stage something in the world.</summary>
public partial class VideoAdControlState
{
    const float EggReach = 3, ProbeRadius = 0.175f, ProbeDrag = 0.925f, ProbeDamage = 10;
    const float DeepestDirt = 10, FirstDirtHeight = 0.1f;
    static readonly QueryFilter _resourceFilter = GetLayer(KnownLayers.Resource);

    [Authored] SceneObject _damageBlueprint;
    /// <summary>Explosions with this damage don't break eggs.</summary>
    [Authored] SceneObject _shapeDamageBlueprint;

    [Authored] SceneObject _ad12lock;
    [Authored] TimelineDirector _ad12Timeline;
    [Authored] SceneObject _ad16lock;
    [Authored] SceneObject[] _ad16Eggs = [];
    [Authored] SceneObject _ad16Timeline, _ad16BreakSplash;
    [Authored] Animator _ad16Web;
    [Authored] Actor[] _ad17Webs = [];
    [Authored] SceneObject _ad17Timeline;
    [Authored] SceneObject[] _ad17Eggs = [];
    [Authored] Actor _ad17Chest;
    [Authored] RigCamera _ad18Camera;
    [Authored] SceneObject _ad23MineInstances;
    [Authored] SceneObject _ad24LightSaber, _ad24LightSaberLight, _ad24LightSaberCollectVFX;
    [Authored] AudioSource _ad24LightSaberSound;
    [Authored] LightSaber _ad24LightSaberComponent;
    [Authored] SpriteRenderer _ad24LightSaberHandleLigth;
    [Authored] AudioSource _ad26LightSaberSound;
    [Authored] LightSaber _ad26LightSaberComponent;
    [Authored] Body _ad26LightSaberRigidbody;
    [Authored] SceneObject _ad27MineInstances, _ad27Timeline;
    [Authored] SceneObject _ad28FilledDirt, _ad28SoilStackBlueprint;
    [Authored] ParticleSystem _ad28DirtParticle;
    /// <summary>How fast the column grows, in units per second.</summary>
    [Authored] float _ad28FillSpeed;
    /// <summary>
    /// Texture repeats per unit of the column's size: with a Y of 0.5, a column 4 units high shows
    /// two.
    /// </summary>
    [Authored] Vector2 _ad28Tiling;
    [Authored] float _ad28Width = 3;
    /// <summary>The height of the dirt's sprite.</summary>
    [Authored] float _ad28DirtUniformHeight = 0.713f;
    [Authored] SceneObject[] _ad29Resources = [];
    /// <summary>Per second.</summary>
    [Authored] float _ad29ResourceSpawnRate;
    [Authored] float _ad29ResourceScale = 0.25f;
    /// <summary>Over the seconds since the key was pressed.</summary>
    [Authored] AnimationCurve _ad29ScaleMultiplier;

    /// <summary>
    /// Reused by each call of CollectResources, which therefore handles at most 50 colliders at a
    /// time.
    /// </summary>
    readonly Collider[] _resourceColliders = new Collider[50];
    /// <summary>The eggs that are still whole.</summary>
    List<SceneObject> _stableEggs = [];
    /// <summary>
    /// The number of eggs at the start, against which the web's health is measured.
    /// </summary>
    int _eggCount;

    /// <summary>A lock appears, bursts, and the unit is shot into the sky.</summary>
    IEnumerator Ad12()
    {
        yield return null;
        yield return null;
        yield return Pressed(Key.Space);
        PopIn(_ad12lock);
        yield return null;
        yield return null;
        yield return Pressed(Key.Space);
        _ad12Timeline.Play();
        yield return Wait.Seconds(1.5f);
        Shake();
        Body.SetVelocity(450, 850);
    }

    /// <summary>Behind the lock are eggs in a web, which explosions break.</summary>
    IEnumerator Ad16()
    {
        yield return null;
        yield return Pressed(Key.Space);
        PopIn(_ad16lock);
        yield return null;
        yield return Pressed(Key.Space);
        yield return Wait.Seconds(2);
        _ad16Timeline.SetActive(true);
        // The handler is registered only here, so explosions before the end of the two seconds
        // leave the eggs whole.
        ListEggs(_ad16Eggs);
    }

    IEnumerator Ad17()
    {
        // The webs are made ready before the first cue, while the timeline is still off.
        foreach (var web in _ad17Webs)
        {
            web.InitializeIfNot();
            web.BeginIfNot();
        }
        yield return null;
        yield return Pressed(Key.Space);
        _ad17Timeline.SetActive(true);
        yield return Wait.Seconds(2);
        ListEggs(_ad17Eggs);
        yield return Pressed(Key.Space);
        _openChest.Raise(_ad17Chest);
    }

    void ListEggs(SceneObject[] eggs)
    {
        // A copy, because broken eggs are removed from the list while the authored array must keep
        // them.
        _stableEggs = [.. eggs];
        _eggCount = eggs.Length;
        // Removing the handler first keeps it registered once when eggs are listed again.
        // Registered twice, it would break two eggs with one explosion.
        UnRegisterFromEventField(_explosionEvent, Ad16Explosion);
        RegisterToEventField(_explosionEvent, Ad16Explosion);
    }

    /// <summary>Breaks the nearest egg.</summary>
    void Ad16Explosion(EventArgs _, ExplosionSignalArgs explosion)
    {
        if (explosion.DamageBlueprint == _shapeDamageBlueprint) return;
        SceneObject? nearest = null;
        // Squared distances are compared, which spares the root: the limit is 3 * 3 = 9. An egg
        // exactly 3 units away stays whole, and of two equally near ones the earlier in the list
        // breaks.
        var least = EggReach * EggReach;
        foreach (var egg in _stableEggs)
        {
            var distance = Vector3.DistanceSquared(egg.transform.Position, explosion.Position);
            if (distance < least) (nearest, least) = (egg, distance);
        }
        if (nearest is null) return;

        Objects.Clone(_ad16BreakSplash, nearest.transform.Position, nearest.transform.Rotation).SetActive(true);
        nearest.SetActive(false);
        _stableEggs.Remove(nearest);
        // Runs from 0 to 1 as the eggs break: with four eggs, the first leaves three and gives 1 -
        // 3/4 = 0.25, and the last gives 1. Without the cast, the integer division would give 0
        // for each count below the full one.
        _ad16Web.SetFloat("Health", 1 - (float)_stableEggs.Count / _eggCount);
        if (_stableEggs.Count == 0) UnRegisterFromEventField(_explosionEvent, Ad16Explosion);
    }

    /// <summary>The camera rests on the set, and the unit can hardly move sideways until the second cue.</summary>
    IEnumerator Ad18()
    {
        _ad18Camera.Priority = 99;
        yield return null;
        yield return Pressed(Key.Space);
        yield return null;
        _ad18Camera.Priority = 0;
        // A routine of its own, which sees each press: there are frames without a physics step.
        var cue = StartRoutine(Pressed(Key.Space));
        while (!cue.IsEnded)
        {
            // Keeps 60 percent of the sideways speed at each step, so 10 becomes 6 and then 3.6.
            // The vertical speed is left alone, so the unit still rises and falls.
            Body.SetVelocity(Body.Velocity.X * 0.6f, Body.Velocity.Y);
            yield return Wait.Step;
        }
    }

    /// <summary>Aims down to the right and to the left in turn.</summary>
    IEnumerator Ad21()
    {
        yield return null;
        yield return Released(3);
        var input = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<DS_InputDataset>();
        for (var side = 1; ; side = -side)
        {
            yield return Pressed(Key.T);
            // The first press gives (0.5, -0.5), which is about (0.71, -0.71) at length 1, and the
            // next one mirrors X.
            input.InputDirection = Vector2.Normalize(new(side * 0.5f, -0.5f));
            input.HasInput = false;
            yield return null;
        }
    }

    IEnumerator Ad23()
    {
        yield return null;
        yield return Released(1);
        _ad23MineInstances.SetActive(true);
    }

    /// <summary>A light saber opens, and the unit takes it.</summary>
    IEnumerator Ad24()
    {
        yield return null;
        yield return Released(1);
        yield return Pressed(Key.Space);
        yield return null;
        _ad24LightSaberSound.Play();
        GrowBlade(_ad24LightSaberLight.transform);
        _ad24LightSaberComponent.Active = true;
        _ad24LightSaberHandleLigth.FadeTo(0, 0.5f);
        yield return null;
        yield return Pressed(Key.Space);
        // The saber disappears in the same frame in which the effect appears and begins to follow,
        // so the one seems to turn into the other.
        _ad24LightSaber.SetActive(false);
        _ad24LightSaberCollectVFX.SetActive(true);
        Follow(_ad24LightSaberCollectVFX.transform);
        yield return null;
        yield return null;
        yield return Pressed(Key.Space);
        Select(_itemKeyList[0]);
        _physics.Required.CircleCollider!.Radius = 0.15f;
        Power = _bombLevel + 3;
        Shake();
    }

    /// <summary>
    /// Only Y is changed, to 1 within a second. The blade keeps its authored width, and grows only
    /// if its authored Y is smaller.
    /// </summary>
    static void GrowBlade(Transform blade) => blade.ScaleTo(blade.LocalScale with { Y = 1 }, 1);

    /// <summary>Holds the unit in the air between two cues.</summary>
    IEnumerator Ad25()
    {
        yield return null;
        yield return Released(1);
        yield return Pressed(Key.Space);
        yield return HoldUnit();
    }

    IEnumerator HoldUnit()
    {
        yield return null;
        // A static body isn't moved by forces or gravity, which holds the unit in place until the
        // next press makes it dynamic again.
        Body.Type = BodyType.Static;
        yield return null;
        yield return Pressed(Key.Space);
        Body.Type = BodyType.Dynamic;
    }

    /// <summary>A light saber opens and falls through the ground.</summary>
    IEnumerator Ad26()
    {
        yield return null;
        yield return Released(1);
        yield return Pressed(Key.Space);
        _ad26LightSaberSound.Play();
        GrowBlade(_ad26LightSaberComponent.transform);
        _ad26LightSaberComponent.Active = true;
        // As long as GrowBlade takes, so the saber falls once its blade has its full length.
        yield return Wait.Seconds(1);
        _ad26LightSaberRigidbody.Type = BodyType.Dynamic;
    }

    IEnumerator Ad27()
    {
        yield return null;
        yield return Released();
        _ad27MineInstances.SetActive(true);
        yield return Pressed(Key.Space);
        _ad27Timeline.SetActive(true);
        yield return null;
        yield return Pressed(Key.Space);
        // With this, the sequence takes three presses: the first starts the timeline, the second
        // freezes the unit, and the third frees it.
        yield return HoldUnit();
    }

    /// <summary>While the key is held, a column of dirt grows below the unit.</summary>
    IEnumerator Ad28()
    {
        yield return null;
        yield return Released();
        while (true)
        {
            while (!Keyboard.IsHeld(Key.Space)) yield return null;
            yield return null;

            // Each hold of the key makes a column and a stack of its own. Those of earlier holds
            // stay in the scene.
            var dirt = SpawnDirt();
            var height = FirstDirtHeight;
            Resize(dirt, height);
            PlaceParticles();
            _ad28DirtParticle.Play();
            var stack = Objects.Clone(_ad28SoilStackBlueprint);
            stack.SetActive(true);
            stack.transform.LocalScale = Vector3.Zero;
            stack.transform.ScaleTo(2, 0.5f);
            while (Keyboard.IsHeld(Key.Space))
            {
                var unit = Body.transform;
                // Turns the unit upright by a share of the remaining angle: with a delta of 0.02,
                // a tenth of it at each step. It slows down as it nears the upright position.
                unit.Rotation = Quaternion.Lerp(unit.Rotation, Quaternion.Identity, Clock.Delta * 5);
                height += Clock.Delta * _ad28FillSpeed;
                Resize(dirt, height);
                stack.transform.Position = Place;
                PlaceParticles();
                yield return Wait.Step;
            }

            (Body.FreezePosition, Body.FreezeRotation) = (false, false);
            _ad28DirtParticle.Stop();
            foreach (var follower in stack.GetComponentsInChildren<PathFollower>(true)) follower.enabled = false;
            yield return null;
        }

        void PlaceParticles() => _ad28DirtParticle.transform.Position = Place with { Z = -0.03f };
    }

    // Without ground in reach, the column starts at the end of the ray.
    SpriteRenderer SpawnDirt()
    {
        // Looks for the ground up to 10 units below the unit, in the foreground layer only.
        var hit = Physics.Raycast(Body.Position, -Vector2.UnitY, DeepestDirt, GetLayer(KnownLayers.ForeGround));
        var foot = hit.IsHit ? hit.Point : Body.Position - new Vector2(0, DeepestDirt);
        var dirt = Objects.Clone(_ad28FilledDirt, foot.XYZ(0.01f), Quaternion.Identity);
        dirt.SetActive(true);
        return dirt.GetComponent<SpriteRenderer>()!;
    }

    void Resize(SpriteRenderer dirt, float height)
    {
        // The scale is relative to the sprite's own height: at 0.713, a column of 1.426 units
        // needs a scale of 2. The tiling grows with the size, so the texture repeats instead of
        // stretching, and both must be set together.
        dirt.transform.LocalScale = new(_ad28Width, height / _ad28DirtUniformHeight, 0);
        dirt.Material.SetVector("_Tilling", new(_ad28Width * _ad28Tiling.X, height * _ad28Tiling.Y, 0, 0));
    }

    /// <summary>While the key is held, ore pours out below the unit, and grows with time.</summary>
    IEnumerator Ad29()
    {
        yield return null;
        yield return Released();
        while (true)
        {
            while (!Keyboard.IsHeld(Key.Space)) yield return null;
            yield return null;

            var start = Clock.Now;
            // The timer starts out full, so the first piece comes without a wait. At a rate of 4,
            // the next follow every 0.25 seconds. Since each frame spawns one piece at most, the
            // frame rate limits the flow.
            var timer = new Timer(1 / _ad29ResourceSpawnRate) { Percentage = 1 };
            while (Keyboard.IsHeld(Key.Space))
            {
                timer.Tick();
                if (timer.IsFinished)
                {
                    timer.Reset();
                    SpawnResource(Clock.Now - start);
                }
                yield return null;
            }
            yield return null;
        }
    }

    void SpawnResource(float age)
    {
        if (_ad29Resources.GetRandom() is not { } blueprint) return;
        // Angles from 180 to 360 degrees cover the lower half of a circle: 270 gives (0, -1), a
        // point half a unit straight below.
        var (sin, cos) = MathF.SinCos(Chance.Range(180, 360) * MathF.PI / 180);
        var resource = Objects.Clone(blueprint, Place + 0.5f * new Vector3(cos, sin, 0), Quaternion.Identity);
        resource.SetActive(true);
        resource.transform.LocalScale = Vector3.Zero;
        // The age sets the final size: where the curve gives 2, a piece grows to 0.25 * 2 = 0.5.
        // OutBack overshoots this a little before it settles.
        resource.transform.ScaleTo(_ad29ResourceScale * _ad29ScaleMultiplier.Evaluate(age), 0.25f).Eased(Ease.OutBack);
    }

    /// <summary>Breaks the ore at this position. Each piece slows the unit down.</summary>
    void CollectResources(Vector3 position)
    {
        var count = Physics.OverlapCircle(position.XY(), ProbeRadius, _resourceFilter, _resourceColliders);
        // Only the first entries, up to the count, belong to this call. Those behind them may be
        // left from an earlier one.
        for (var i = 0; i < count; i++)
        {
            // Comes before the search for an actor, so a collider without one brakes too. Three
            // pieces at once leave 0.925 to the third power, about 79 percent of the speed.
            Body.SetVelocity(Body.Velocity * ProbeDrag);
            if (!InteractionExtension.TryGetActorFrom(_resourceColliders[i], out var ore) || ore is null) continue;
            var damage = ore.TryAddEffect(Actor.FinalUser, Actor, _damageBlueprint, beginEffect: false, setParentOnEnter: true,
                snapPosRotToParent: true);
            if (damage is null) continue;
            // The effect was added without being begun, so that its position and amount are in
            // place by the time BeginIfNot starts it.
            damage.GetDataSet<DamageDataset>().Set(null, null, position);
            damage.GetDataSet<FloatEffectDataset>().Value = -ProbeDamage;
            damage.MovementTransform.Position = position;
            damage.BeginIfNot();
        }
    }
}
