namespace Blastrix;

/// <summary>Makes sure that the player can afford the first upgrade until it is bought.</summary>
public class Tutorial_Upgrade : FirstRunState
{
    static readonly Wait _interval = Wait.Seconds(0.25f);

    [Authored] ItemKeyProvider _currency;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(KeepAffordable());
    }

    IEnumerator KeepAffordable()
    {
        yield return Wait.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base);
        Register("Upgrade_Base");
        while (BRIXPlayerHelper_Upgrade.MaxLevelOfAllAttributeUpgrades < 1)
        {
            TopUpFor(BRIXPlayerHelper_Upgrade.PowerKey, _currency);
            TopUpFor(BRIXPlayerHelper_Upgrade.CountKey, _currency);
            yield return _interval;
        }
        Unregister();
        FinishIfNot();
    }
}
