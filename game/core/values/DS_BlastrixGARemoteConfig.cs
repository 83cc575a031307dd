using System.Text.Json.Nodes;

namespace Blastrix;

/// <summary>The order in which the bomb button cycles through the fire modes.</summary>
public enum PlayerAutoExplodeSwitchOrderType { ManualOffAuto, ManualAutoOff, ManualOff }

/// <summary>Settings that can be changed remotely after the release.</summary>
public class DS_BlastrixGARemoteConfig : DataSet<DS_BlastrixGARemoteConfig>
{
    /// <summary>The configured shake is a whole number and is divided by this.</summary>
    public const int DefaultBombShakeDivisor = 100;

    [Authored] int _defaultBombShake = 40;
    public ItemKeyProvider? DefaultItemKeyProvider;
    public PlayerAutoExplodeSwitchOrderType AutoExplodeSwitchOrder;
    public ClimbBoostMultiplierSetup ClimbBoostMultiplier = new();

    public event Action<int>? onDefaultBombScreenShakeChanged;

    public int DefaultBombScreenShake
    {
        get => _defaultBombShake;
        set => Change(ref _defaultBombShake, value, onDefaultBombScreenShakeChanged);
    }
}

/// <summary>How much a blast lifts the unit beside a wall, depending on how the player taps.</summary>
public class ClimbBoostMultiplierSetup
{
    /// <summary>The factor while bombs go off automatically.</summary>
    public float AutoExplodeMultiplier = 1;
    /// <summary>The highest factor for rapid taps, and how much each of them adds.</summary>
    public float RapidTapMaxMultiplier = 1;
    public float RapidTapIncrement = 0.1f;
    /// <summary>Taps within this many seconds count as rapid.</summary>
    public float RapidTapThreshold = 1;
    /// <summary>The factor for a single tap.</summary>
    public float BaseTapMultiplier = 0.2f;

    /// <summary>Sets the values that the JSON contains and keeps the others.</summary>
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

/// <summary>Installs the remote settings.</summary>
public class SOManifest_GARemoteConfig : SODataSetManifest
{
    [Authored] DSInstaller<BoolVar> _spinEnabled = new();
    [Authored] DSInstaller<BoolVar> _iapCoinNewSystem = new();
    [Authored] DSInstaller<DS_BlastrixGARemoteConfig> _remoteConfigGlobal = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_spinEnabled, _iapCoinNewSystem, _remoteConfigGlobal];
}
