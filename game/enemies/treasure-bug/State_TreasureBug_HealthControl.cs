/*
 * Turns the damage that reaches the bug into hits of one fixed size. On entry the bug joins the
 * modifier actors of its attribute handle until the state ends, and OnModify rewrites the value of
 * each change it is handed. OnModificationApplied then looks at the result and marks the bug dead
 * if the change was lethal.
 */
namespace Blastrix;

/// <summary>Makes every hit do the same damage, whatever the bomb, and allows one hit per cooldown.</summary>
public class State_TreasureBug_HealthControl : AttributeHandleOwnerState
{
    [Authored, Resolved] DSVarGetter<bool> _isDead = new();
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _soundData = new();
    [Authored] EventField<AttributeModificationArgs> _onAttributeModify = new();
    /// <summary>The change in health per hit (negative).</summary>
    [Authored] float _damageLimit;
    [Authored] float _damageApplyCooldown;
    float _nextHitTime;

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    protected override void OnEnter()
    {
        base.OnEnter();
        _nextHitTime = float.NegativeInfinity;
        var (modifiers, bug) = (_handle.Required.AttributeModifierActors, Actor);
        modifiers.Add(bug);
        UntilExit(() => modifiers.Remove(bug));
        RegisterToEventField(_onAttributeModify, OnModify);
    }

    void OnModify(EventArgs _, AttributeModificationArgs args)
    {
        // The first hit passes because the field starts at negative infinity. With a cooldown of
        // 0.5, a hit accepted at 10 turns later ones into 0 until 10.5.
        var isAccepted = Clock.Now >= _nextHitTime;
        if (isAccepted) _nextHitTime = Clock.Now + _damageApplyCooldown;
        args.ModifyValue(isAccepted ? _damageLimit : 0, Actor);
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        if (!change.IsLethal) return;
        _soundData.Required.PlayRandom(1);
        _isDead.Value = true;
    }
}
