/*
 * Decides which effects may harm a web and shows its health. On entering it joins the actor's
 * effect handlers, where HandleEffect returns true only for effects that pass _damageFilter and
 * may raise the hint events for others. When a change to the health has been applied,
 * OnModificationApplied plays the flames and hands the new value to ShowDamage, which also runs on
 * entering.
 */
namespace Blastrix;

/// <summary>A web that only one kind of bomb damages. A hint names that bomb when the player tries another.</summary>
public class State_SpiderWeb : AttributeHandleOwnerState, IEffectApplierHandler
{
    const float HintCooldown = 12;

    /// <summary>
    /// Shared by all webs, so a hint at one also holds back hints at the others.
    /// </summary>
    static float _lastPlayedTime;

    [Authored, Resolved] DSGetter<EffectApplyAbleDataset> _effectAppliable = new();
    [Authored] EventField<ItemKeyProvider> _bombRequired = new(), _itemRequiredSprite = new();
    [Authored] InteractionFilter _damageFilter = new();
    [Authored] GenericKey _blastrixTag;
    [Authored] ItemKeyProvider _required;
    /// <summary>Their parameter "Health" rises from 0 to 1 as the web burns away.</summary>
    [Authored] Animator[] _animators = [];
    [Authored] Collider[] _colliders = [];
    [Authored] ParticleSystem _flameParticle;

    static State_SpiderWeb() => Statics.OnReset(() => _lastPlayedTime = 0);

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    protected override void OnEnter()
    {
        base.OnEnter();
        _effectAppliable.Required.ActiveHandlers.Add(this);
        UntilExit(() => _effectAppliable.Required.ActiveHandlers.Remove(this));
        // The web may begin damaged, since Actor_SpiderNest restores its saved health.
        ShowDamage(_attribute.Required.Current, _attribute.Required.CurrentMax);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _flameParticle.OrNull()?.sceneObject.SetActive(false);
    }

    public bool HandleEffect(IActor effectActor)
    {
        if (_damageFilter.CheckForTags(effectActor)) return true;
        var owner = effectActor.GetDataSet<EffectApplierDataset>().EffectFinalOwner;
        // The hint needs an owner with the tag; an effect without an owner is refused silently, as
        // is one within the cooldown.
        if (Clock.Now - _lastPlayedTime <= HintCooldown || owner?.ContainsTag(_blastrixTag.ID) != true) return false;
        _lastPlayedTime = Clock.Now;
        _bombRequired.Raise(Actor, _required);
        _itemRequiredSprite.Raise(Actor, _required);
        return false;
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        var bounds = _colliders[0].Bounds;
        _flameParticle.sceneObject.SetActive(true);
        // A random point in the bounds of the first collider, so each hit flares up somewhere
        // else.
        _flameParticle.transform.Position = new(Chance.Range(bounds.Min.X, bounds.Max.X), Chance.Range(bounds.Min.Y, bounds.Max.Y), 0);
        _flameParticle.Restart();
        ShowDamage(change.NewValue, change.MaxValue);
    }

    void ShowDamage(float health, float maximum)
    {
        // A health of 30 out of 40 gives 0.25.
        foreach (var animator in _animators) animator.SetFloat("Health", 1 - health / maximum);
        // At zero the colliders go off and the way to the reward is open.
        foreach (var collider in _colliders) collider.enabled = health > 0;
    }
}
