namespace Blastrix;

/// <summary>Helps players who cannot pay: opens the panel that offers coins for an ad, or shows a short text if there is no offer.</summary>
public static class MoreCoinsHelp
{
    static bool HasOffer => GlobalServices.GetService<IBlastrixAdsService>() is { IsRewardedAvailable: true } ads
        && ads.IsRewardedBoostAllowed(RewardedPlacementType.ExtraCoins);

    public static void Give(GenericKey panel, ClickHint words)
    {
        if (HasOffer) GlobalServices.GetService<IGameStateDependentPanelProvideService>().PreparePanel(panel, null, null, alsoOpen: true);
        else words.Say();
    }
}

/// <summary>A price tag that shows this help when it is clicked.</summary>
public class MoreCoinsButton : Component
{
    [Authored] GenericKey _panel;
    [Authored] ClickHint _words;

    protected override void WhenEnabled() => GetComponent<Button>()!.Clicked += Help;
    protected override void WhenDisabled() => GetComponent<Button>()!.Clicked -= Help;

    void Help() => MoreCoinsHelp.Give(_panel, _words);
}
