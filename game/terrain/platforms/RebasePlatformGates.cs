namespace Blastrix;

/// <summary>Base class for states that keep a section's platform and pipe hidden until they call <see cref="BeginPlatform"/>.</summary>
public abstract class RebasePlatformGate : MonoStateComponent
{
    [Authored] Actor _platformToRun, _pipeToRun;
    /// <summary>The key through which the section and its platform refer to each other.</summary>
    [Authored] RelationKey _relationKey;

    protected virtual bool SectionKnowsPlatform => true;

    protected override void OnEnter()
    {
        base.OnEnter();
        _platformToRun.sceneObject.SetActive(false);
        _pipeToRun.sceneObject.SetActive(false);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _platformToRun.StopIfNot();
        _pipeToRun.StopIfNot();
    }

    /// <summary>Does nothing if they are already running.</summary>
    protected void BeginPlatform()
    {
        if (_platformToRun.IsRunning) return;
        _platformToRun.sceneObject.SetActive(true);
        _pipeToRun.sceneObject.SetActive(true);
        Actor.StartAnActor(_platformToRun.sceneObject, doNotParentToUser: true,
            usedToUserRelations: [_relationKey], userToUsedRelations: SectionKnowsPlatform ? [_relationKey] : null);
        Actor.StartAnActor(_pipeToRun.sceneObject, doNotParentToUser: true);
    }

    protected void CallWhenCompleted(object? condition, Action<string> onCompleted)
    {
        if (condition is not ICompleteFirstTimeInforming informing) return;
        informing.OnCompletedFirstTime += onCompleted;
        UntilExit(() => informing.OnCompletedFirstTime -= onCompleted);
    }
}

/// <summary>Shows the platform from the start.</summary>
public class State_OpenRebasePlatform : RebasePlatformGate
{
    protected override void OnEnter()
    {
        base.OnEnter();
        BeginPlatform();
    }
}

/// <summary>Shows the platform when an item is unlocked.</summary>
[Toolkit]
public class State_EquipmentLockedRebasePlatform : RebasePlatformGate
{
    [Authored] ItemKeyProvider? _equipmentKey;

    protected override bool SectionKnowsPlatform => false;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_equipmentKey?.GetDataSet<DS_LockedItem>() is not { } equipment) return;
        if (equipment.IsUnlocked) BeginPlatform();
        else CallWhenCompleted(equipment.Lock, OnUnlocked);
    }

    void OnUnlocked(string key)
    {
        Log.Info("Equipment Unlocked from " + Actor.name, this);
        BeginPlatform();
    }
}
