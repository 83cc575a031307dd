using System.Text.Json.Nodes;

namespace Blastrix;

/// <summary>The order in which the bomb button steps through its ways to explode.</summary>
public enum PlayerAutoExplodeSwitchOrderType { ManualOffAuto, ManualAutoOff, ManualOff }

/// <summary>What can be tuned from outside while the game is out.</summary>
public class DS_BlastrixGARemoteConfig : DataSet<DS_BlastrixGARemoteConfig>
{
    /// <summary>By this much the shake is divided for use, since it comes as a whole number.</summary>
    public const int DefaultBombShakeDivisor = 100;

    [Authored] int _defaultBombShake = 40;
    public ItemKeyProvider? DefaultItemKeyProvider;
    public PlayerAutoExplodeSwitchOrderType AutoExplodeSwitchOrder;
    public ClimbBoostMultiplierSetup ClimbBoostMultiplier = new();

    public event Action<int>? onDefaultBombScreenShakeChanged;

    public int DefaultBombScreenShake { get => _defaultBombShake; set => Change(ref _defaultBombShake, value, onDefaultBombScreenShakeChanged); }
}

/// <summary>How much a blast lifts the unit beside a wall, by the way in which the player taps.</summary>
public class ClimbBoostMultiplierSetup
{
    /// <summary>The share of the boost while bombs go off by themselves.</summary>
    public float AutoExplodeMultiplier = 1;
    /// <summary>The greatest share for quick taps, and what each of them adds.</summary>
    public float RapidTapMaxMultiplier = 1;
    public float RapidTapIncrement = 0.1f;
    /// <summary>Seconds between two taps that still count as quick.</summary>
    public float RapidTapThreshold = 1;
    /// <summary>The share of a single tap.</summary>
    public float BaseTapMultiplier = 0.2f;

    /// <summary>Takes over what the text names and leaves the rest.</summary>
    public void Parse(string? json)
    {
        if (string.IsNullOrEmpty(json))
        {
            Log.Info("ClimbBoostMultiplierSetup json is null or empty, using default values.");
            return;
        }
        Log.Info("Parsing ClimbBoostMultiplierSetup from json: " + json);
        try
        {
            if (JsonNode.Parse(json) is not { } values) return;
            Take(ref AutoExplodeMultiplier, nameof(AutoExplodeMultiplier));
            Take(ref RapidTapMaxMultiplier, nameof(RapidTapMaxMultiplier));
            Take(ref RapidTapIncrement, nameof(RapidTapIncrement));
            Take(ref RapidTapThreshold, nameof(RapidTapThreshold));
            Take(ref BaseTapMultiplier, nameof(BaseTapMultiplier));

            void Take(ref float field, string member) => field = values[member]?.GetValue<float>() ?? field;
        }
        catch (Exception error) { Log.Error("Failed to parse ClimbBoostMultiplierSetup from json: " + error.Message); }
    }
}

/// <summary>Installs what can be tuned from outside.</summary>
public class SOManifest_GARemoteConfig : SODataSetManifest
{
    [Authored] DSInstaller<BoolVar> _spinEnabled = new();
    [Authored] DSInstaller<BoolVar> _iapCoinNewSystem = new();
    [Authored] DSInstaller<DS_BlastrixGARemoteConfig> _remoteConfigGlobal = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_spinEnabled, _iapCoinNewSystem, _remoteConfigGlobal];
}
