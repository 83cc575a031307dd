namespace Blastrix;

/// <summary>Constants that several features share.</summary>
public static class BrixStaticContent
{
    public enum FrequentlyUsedPanels { Panel_IAP = 0, Panel_InGame = 1, Panel_BombStore = 2, Panel_Menu = 3 }

    /// <summary>Attempts before the second and the third request for a rating.</summary>
    public const int RateUs2AttemptSkip = 5, RateUs3AttemptSkip = 6;

    /// <summary>Converts world units to the displayed metres.</summary>
    public const int DepthDisplayMultiplier = 20;

    public const float LowChargeConsideredFuel = 0.2f;

    /// <summary>
    /// Seconds of play before the first ad between two runs and before the first request for a rating. Remote configuration can change
    /// them.
    /// </summary>
    public static float ForcedInterstitialPlayTime = 600;

    /// <summary>The share of a terrain section's area that has to be dug, by prestige level.</summary>
    public static readonly float[] PrestigeRequiredSoil = [0.15f, 0.3f, 0.4f, 0.5f, 0.5f];

    /// <summary>The player levels at which the offers to remove ads appear, in order.</summary>
    public static readonly int[] RemoveAdsOfferLevels = [0, 4, 7, 13, 18];

    static BrixStaticContent() => Statics.OnReset(() => ForcedInterstitialPlayTime = 600);
}
