/*
 * Carries a prize's display from its appearance to its collection. The spawning code writes the
 * prize into DS_SpinItemDisplay before the display begins, and the states read it on entry or when
 * an event arrives. Collection needs two events in order: the first plays the pop and gives the
 * items, the second spawns the effect actor, which runs its own routine and then stops itself. The
 * curved states bend only the content inside the display, so they do not disturb whatever moves
 * it.
 */
namespace Norvane;

/// <summary>Shows what a prize gives: icon and count.</summary>
public class State_SpinItemDisplayControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_SpinItemDisplay> _spinItemDisplay = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var display = _spinItemDisplay.Required;
        if (display.GivenItemCountPack is not { } given) return;
        var icons = new IconRequester_Images(display.Images, given.Count);
        icons.Request(given.ItemKey);
        UntilExit(icons.Release);
        var count = given.Count.ToString();
        foreach (var text in display.GivenItemCountTexts) text.Text = count;
    }
}

/// <summary>Gives the player a prize when it pops, and shows an effect on it when it is collected.</summary>
public class State_SpinItemDisplayCollectControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IAnimPlayerDataSet> _animPlayer = new();
    [Authored, Resolved] DSGetter<IAnimationDataSet> _animation = new();
    /// <summary>What the machine has given since it was opened.</summary>
    [Authored, Resolved] DSGetter<IInventory> _spinInventory = new();
    [Authored, Resolved] DSGetter<IGOPool> _goPool = DSGetter<IGOPool>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_SpinItemDisplay> _spinItemDisplay = new();
    [Authored, Resolved] DSGetter<ItemDisplayBaseElementsDataset> _baseElements = new();
    [Authored] EventField _collectStartEvent = new();
    [Authored] EventField _collectEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_collectStartEvent, OnCollectStart);
        RegisterToEventField(_collectEvent, OnCollect);
        _baseElements.Required.DisplayContainer!.sceneObject.SetActive(true);
        // The display is pooled: its next prize must not keep the size of this one.
        UntilExit(_animPlayer.Required.AnimPlayer!.Stop);
    }

    void OnCollectStart(EventArgs eventArgs)
    {
        var player = _animPlayer.Required.AnimPlayer!;
        player.enabled = true;
        _animation.Required.PlayOnAnimPlayer(0, player, 1);
        var display = _spinItemDisplay.Required;
        // The pop above plays for a prize without a pack too; only the giving is skipped.
        if (display.GivenItemCountPack is not { } given) return;
        // A pack of 3 adds 3 to the prize's own inventory and 3 to the machine's tally.
        // GivenInventory must be set whenever there is a pack.
        display.GivenInventory!.AddItem(given.ItemKey.Key, given.Count, false);
        _spinInventory.Required.AddItem(given.ItemKey.Key, given.Count, false);
    }

    void OnCollect(EventArgs eventArgs)
    {
        // A prize without an effect needs nothing here, as OnCollectStart has already given its
        // items.
        if (_spinItemDisplay.Required.CollectActor is not { } blueprint) return;
        var effect = _goPool.Required.Retrieve(blueprint)!;
        var actor = effect.GetComponent<IActor>()!;
        actor.InitializeIfNot();
        actor.UserActor = Actor;
        effect.transform.SetParent(Actor.transform);
        (effect.transform.LocalScale, effect.transform.LocalPosition) = (Vector3.One, default);
        // Begun last, so that its states start with the user actor, parent and scale in place.
        actor.BeginIfNot();
    }
}

/// <summary>The effect of a collected prize: its content grows and shrinks, and bursts into particles.</summary>
public class State_SpinItemCollect_Particle : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ItemDisplayBaseElementsDataset> _baseElements = new();
    [Authored] AnimationCurve _scaleCurve = new();
    [Authored] Timer _scaleTimer = new();
    [Authored] ParticleSystem _particle;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(ParticleRoutine());
    }

    IEnumerator ParticleRoutine()
    {
        var container = _baseElements.Required.DisplayContainer!;
        container.sceneObject.SetActive(true);
        _scaleTimer.Reset();
        while (_scaleTimer.IsRunning)
        {
            container.LocalScale = new(_scaleCurve.Evaluate(_scaleTimer.Percentage));
            _scaleTimer.Tick();
            yield return Wait.Frame;
        }
        // Back to full size before hiding, since the curve need not end at 1 and the container is
        // shown again on the next entry.
        container.LocalScale = Vector3.One;
        container.sceneObject.SetActive(false);
        _particle.Play();
        while (_particle.IsPlaying) yield return Wait.Frame;
        FinishIfNot();
        // OnCollect keeps no reference to the effect, so it must stop itself. A looping particle
        // system would never let the routine get here.
        Actor.StopIfNot();
    }
}

/// <summary>Bends the reels: follows the height of a prize and adjusts its content.</summary>
public abstract class SpinItemCurvedState : MonoStateComponent
{
    /// <summary>
    /// Compared with a squared distance, so it stands for a move of 0.00001 units.
    /// </summary>
    const float SameWithin = 1e-10f;

    [Authored, Resolved] DSGetter<ItemDisplayBaseElementsDataset> _displayBase = new();
    /// <summary>By the prize's height in the panel.</summary>
    [Authored] protected AnimationCurve _curve = new();
    Vector2 _lastPosition;
    RectTransform _rectTransform = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _rectTransform = (RectTransform)Actor.transform;
        RegisterUpdate(UpdateMode.LateUpdate, Follow);
    }

    protected abstract void Bend(RectTransform container, Vector2 position);

    void Follow()
    {
        var position = _rectTransform.AnchoredPosition;
        if (Vector2.DistanceSquared(position, _lastPosition) < SameWithin) return;
        // Kept only when a bend happens, so that tiny moves add up until they pass the limit.
        _lastPosition = position;
        Bend(_displayBase.Required.DisplayContainer!, position);
    }
}

public class State_SpinItemCurvedMovement : SpinItemCurvedState
{
    [Authored] float _xMultiplier;

    /// <summary>
    /// At x = 200, a curve value of 0.1 and a multiplier of 0.5 shift the content by 10 units. A
    /// reel at x = 0 stays straight, and the two sides bend in opposite directions.
    /// </summary>
    protected override void Bend(RectTransform container, Vector2 position) =>
        container.AnchoredPosition = new(position.X * _curve.Evaluate(position.Y) * _xMultiplier, 0);
}

public class State_SpinItemCurvedScale : SpinItemCurvedState
{
    [Authored] float _scaleMultiplier = 1;

    /// <summary>
    /// The curve gives the difference from full size: a value of 0.2 with a multiplier of -0.5
    /// scales to 0.9, and 0 changes nothing.
    /// </summary>
    protected override void Bend(RectTransform container, Vector2 position) =>
        container.LocalScale = new(_curve.Evaluate(position.Y) * _scaleMultiplier + 1);
}
