/*
 * Listens for the upgrade event from entry on, and answers it by restarting the particle effects
 * and playing a sound and an animation.
 */
namespace Blastrix;

/// <summary>Plays the effects of an upgrade on the info panel.</summary>
public class State_ArmoryInfoUpgradeEffect : ItemKeyOwnerBaseState
{
    [Authored] EventField<UpgradedArgs> _upgradedEvent = new();
    [Authored] ParticleSystem[] _upgradeEffects = [];
    [Authored] QuickAnimComponent _upgradeAnim;
    [Authored] AudioClip? _upgradeSFX;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_upgradedEvent, OnUpgraded);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // OnUpgraded leaves the effect objects active, so they are switched off here and do not
        // show when the panel is next used.
        foreach (var effect in _upgradeEffects) effect.sceneObject.SetActive(false);
    }

    void OnUpgraded(EventArgs args, UpgradedArgs upgrade)
    {
        foreach (var effect in _upgradeEffects)
        {
            effect.sceneObject.SetActive(true);
            effect.Restart();
        }
        PlaySoundExtension.Play(_upgradeSFX, volume: 0.5f);
        _upgradeAnim.Play("Upgrade");
    }
}
