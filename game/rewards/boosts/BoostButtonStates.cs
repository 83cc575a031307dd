namespace Blastrix;

/// <summary>Shows the boost button at the base from its unlock level on, with the remaining time of the active boosts.</summary>
public class State_BoostButton : MonoStateComponent
{
    [Authored] SceneObject _look;
    [Authored] BoostPurchaseRemainingTimeDisplay _clock;
    [Authored] ItemRepresentationList _tokens;

    protected override void OnEnter()
    {
        base.OnEnter();
        _look.SetActive(
            BlastrixFeatureUnlockLevels.IsBoostPurchaseUnlocked(GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel));
        if (!_look.ActiveSelf) return;
        _clock.SetDisplay([.. _tokens.KeyDictionary.Values.Select(token => token.GetDataSet<DS_BoostTokenItem>())]);
        UntilExit(_clock.ClearDisplay);
    }
}

/// <summary>Requests a marker on the boost button when boosts are unlocked.</summary>
public class State_BlastrixBoostPurchasePointNotificationRequest() : PointNotificationRequestState("BoostPurchase")
{
    protected override void OnEnter()
    {
        base.OnEnter();
        Request(BlastrixFeatureUnlockLevels.IsBoostPurchaseUnlocked(GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel));
    }
}
