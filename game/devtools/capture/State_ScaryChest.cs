namespace Blastrix.VideoAd;

/// <summary>Opens a chest on an event, or when something passes its filter. The animation reports when it is open.</summary>
public class State_ScaryChest : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ItemChest> _chest = new();
    [Authored] EventField _open = new();
    [Authored] Animator _animator;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_open, _ => Open());
        if (_chest.Required is not { OpenOnTrigger: true, TriggerFilter: { } filter }) return;
        filter.Register(OnTouched);
        UntilExit(() => filter.Unregister(OnTouched));
    }

    void OnTouched(Collider other, IActor? actor) => Open();

    void Open()
    {
        if (_chest.Required.IsOpened) return;
        _animator.SetTrigger("Open");
        _chest.Required.HitParticle.Play();
        _chest.Required.OpenSound.Play();
    }
}
