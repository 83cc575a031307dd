/*
 * Runs a chest that opens once per entry into the state, by an explosion or by a visitor,
 * depending on the flags of its data set. OnEnter readies the sonar and registers the listeners;
 * the first signal reaches Unlock, which removes them and starts the delayed opening.
 */
namespace Blastrix.VideoAd;

/// <summary>A chest with a sonar inside, which starts when an explosion or a visitor opens the chest.</summary>
public class State_SonarChest : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ItemChest> _chest = new();
    [Authored] EventField<CameraRigImpulseArgs> _cameraRigImpulse = new();
    [Authored] EventField<ExplosionSignalArgs> _unlockEvent = new();
    [Authored] Actor _sonarAbility;

    DS_ItemChest Chest => _chest.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _sonarAbility.UserActor = Actor;
        _sonarAbility.InitializeIfNot();
        _sonarAbility.BeginIfNot();
        Chest.Model.SetActive(true);
        if (Chest.OpenOnTrigger) Chest.TriggerFilter!.Register(OnTrigger);
        if (!Chest.TriggerOnly) RegisterToEventField(_unlockEvent, OnUnlock);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopListening();
        // Leaving the state during the delay cancels the opening.
        StopAllRoutines();
        _sonarAbility.StopIfNot();
    }

    void OnTrigger(Collider other, IActor? actor) => Unlock();
    void OnUnlock(EventArgs args, ExplosionSignalArgs explosion) => Unlock();

    void Unlock()
    {
        // Listening ends before the delay begins. Otherwise a second explosion within OpenDelay
        // would start another routine, and the sonar would be used twice.
        StopListening();
        Chest.HitParticle.Play();
        StartRoutine(CollectRoutine());
    }

    // It opens only once, whatever comes first.
    void StopListening()
    {
        if (Chest.OpenOnTrigger) Chest.TriggerFilter!.Unregister(OnTrigger);
        if (!Chest.TriggerOnly) UnRegisterFromEventField(_unlockEvent, OnUnlock);
    }

    IEnumerator CollectRoutine()
    {
        yield return Wait.Seconds(Chest.OpenDelay);
        Chest.Model.SetActive(false);
        Chest.OpenSound.Play();
        _cameraRigImpulse.Raise(Actor, new(1));
        _sonarAbility.GetDataSet<IBlastrixAbility>().TryUseAbility(null);
    }
}
