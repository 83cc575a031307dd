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

/// <summary>
/// Requests a marker on the boost button when boosts are unlocked, unless the player owns every boost that a clip could give.
/// </summary>
public class State_BlastrixBoostPurchasePointNotificationRequest() : PointNotificationRequestState("BoostPurchase")
{
    [Authored] ItemRepresentationList _tokens;

    bool OwnsAll => _tokens.KeyDictionary.Values.Select(item => item.GetDataSet<DS_BoostTokenItem>())
        .All(token => token.IsInfiniteToken || DS_BlastrixBoostGlobal.IsOwned(token.BoostKey));

    protected override void OnEnter()
    {
        base.OnEnter();
        Request(BlastrixFeatureUnlockLevels.IsBoostPurchaseUnlocked(GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel)
            && !OwnsAll);
        var boosts = DS_BlastrixBoostGlobal.GlobalSingle;
        boosts.OnBoostInstanceAdded += OnBoostAdded;
        UntilExit(() => boosts.OnBoostInstanceAdded -= OnBoostAdded);
    }

    void OnBoostAdded(BoostTypeData type, BoostInstanceData boost)
    {
        if (OwnsAll) Request(false);
    }
}
