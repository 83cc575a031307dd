using System.Globalization;
using System.Net.NetworkInformation;
using System.Reflection;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>What is known of the machine and the program. Tests put other facts in its place.</summary>
public sealed record DeviceFacts
{
    public string Model { get; init; } = "";
    public string OperatingSystem { get; init; } = "";
    /// <summary>In megabytes.</summary>
    public int SystemMemory { get; init; }
    public int ProcessorCount { get; init; }
    public int PointerSize { get; init; } = IntPtr.Size;

    public string GraphicsDevice { get; init; } = "";
    /// <summary>The graphics interface with its version.</summary>
    public string GraphicsInterface { get; init; } = "";
    /// <summary>In megabytes; 0 is unknown.</summary>
    public int GraphicsMemory { get; init; }
    /// <summary>In pixels.</summary>
    public Vector2Int ScreenSize { get; init; }
    /// <summary>Dots an inch; 0 is unknown.</summary>
    public float ScreenDensity { get; init; }

    public TimeZoneInfo TimeZone { get; init; } = TimeZoneInfo.Utc;
    /// <summary>The player's language by its English name.</summary>
    public string Language { get; init; } = "English";
    /// <summary>The player's own culture; the program itself runs in the invariant one.</summary>
    public CultureInfo Culture { get; init; } = CultureInfo.InvariantCulture;
    /// <summary>The two-letter code of the region in the player's culture; empty if it names none.</summary>
    public string Region => RegionOf(Culture);

    public string ApplicationId { get; init; } = "";
    public string ApplicationVersion { get; init; } = "";
    public string EngineVersion { get; init; } = "";
    public bool IsDebugBuild { get; init; }
    /// <summary>Stays the same from the first start on this machine.</summary>
    public string InstallationId { get; init; } = "";

    static string RegionOf(CultureInfo culture)
    {
        if (culture.Name.Length == 0 || culture.IsNeutralCulture) return "";
        try { return new RegionInfo(culture.Name).TwoLetterISORegionName is { Length: 2 } region && region.All(char.IsAsciiLetter) ? region : ""; }
        catch (ArgumentException) { return ""; } // a culture of the user's own making
    }
}

public static class Device
{
    const int MegaByte = 1 << 20;

    // Read before anything sets the invariant culture.
    static readonly CultureInfo playersCulture = CultureInfo.InstalledUICulture is { Name.Length: > 0 } installed
        && CultureInfo.CurrentCulture.Name.Length == 0 ? installed : CultureInfo.CurrentCulture;

    static DeviceFacts? facts;
    static bool warnedOfMemory, watchesNetwork;
    static int collections;
    static volatile bool hasNetwork;

    static Device()
    {
        Statics.OnReset(() =>
        {
            facts = null;
            IsOffline = IsSimulated = warnedOfMemory = false;
            LowMemory = null;
        });
        Loop.Add(Phase.End, WatchMemory);
    }

    public static DeviceFacts Facts { get => facts ??= IsSimulated ? Capable(Read()) : Read(); set => facts = value; }

    /// <summary>Behaves as if there were no network.</summary>
    public static bool IsOffline { get; set; }

    /// <summary>Assumes a network and a capable machine with memory to spare, so that a simulation runs the same everywhere.</summary>
    public static bool IsSimulated { get; internal set; }

    /// <summary>Whether there is a network at all; not whether a certain server answers.</summary>
    public static bool IsReachable
    {
        get
        {
            if (IsSimulated) return !IsOffline;
            if (!watchesNetwork) WatchNetwork();
            return !IsOffline && hasNetwork;
        }
    }

    /// <summary>Raised on the main loop when the machine runs out of memory.</summary>
    public static event Action? LowMemory;

    /// <summary>Lets everybody drop what can be made again.</summary>
    public static void WarnOfLowMemory()
    {
        if (LowMemory is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener);
    }

    /// <summary>Reads the player's culture, then lets all threads write numbers and dates the same way everywhere.</summary>
    public static void UseInvariantCulture()
    {
        _ = playersCulture;
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
        CultureInfo.CurrentUICulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
    }

    // Asking the system takes too long for every frame, but it tells of changes.
    static void WatchNetwork()
    {
        watchesNetwork = true;
        NetworkChange.NetworkAvailabilityChanged += static (_, change) => hasNetwork = change.IsAvailable;
        hasNetwork = NetworkInterface.GetIsNetworkAvailable();
    }

    // One warning each time the load climbs over the limit. What the runtime knows is as old as its last collection.
    static void WatchMemory()
    {
        if (IsSimulated || Clock.Frame % 300 != 0 || GC.CollectionCount(0) == collections) return;
        collections = GC.CollectionCount(0);
        var memory = GC.GetGCMemoryInfo();
        var isLow = memory.HighMemoryLoadThresholdBytes > 0 && memory.MemoryLoadBytes >= memory.HighMemoryLoadThresholdBytes;
        if (isLow && !warnedOfMemory) WarnOfLowMemory();
        warnedOfMemory = isLow;
    }

    static DeviceFacts Read()
    {
        var program = Assembly.GetEntryAssembly() ?? typeof(Device).Assembly;
        return GraphicsFacts.AddTo(new()
        {
            Model = ModelName(),
            OperatingSystem = RuntimeInformation.OSDescription,
            SystemMemory = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / MegaByte),
            ProcessorCount = Environment.ProcessorCount,
            ScreenSize = new(Screen.PixelWidth, Screen.PixelHeight),
            TimeZone = TimeZoneInfo.Local,
            Language = playersCulture.Name.Length == 0 ? "English" : (playersCulture.IsNeutralCulture ? playersCulture : playersCulture.Parent).EnglishName,
            Culture = playersCulture,
            ApplicationId = "Blastrix",
            ApplicationVersion = VersionOf(program),
            EngineVersion = VersionOf(typeof(Device).Assembly),
            IsDebugBuild = program.GetCustomAttribute<System.Diagnostics.DebuggableAttribute>()?.IsJITOptimizerDisabled ?? false,
            InstallationId = Installation(),
        });
    }

    static DeviceFacts Capable(DeviceFacts real) => real with { SystemMemory = 8192, ProcessorCount = 8, PointerSize = 8, GraphicsMemory = 0 };

    static string VersionOf(Assembly assembly) => assembly.GetName().Version?.ToString(3) ?? "0.0.0";

    static string ModelName()
    {
        try
        {
            const string product = "/sys/devices/virtual/dmi/id/product_name";
            if (File.Exists(product) && File.ReadAllText(product).Trim() is { Length: > 0 } name) return name;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { }
        return $"{RuntimeInformation.OSArchitecture} computer";
    }

    static string Installation()
    {
        const string name = "InstallationId";
        if (!Preferences.Has(name)) Preferences.Set(name, Guid.NewGuid().ToString("N"));
        return Preferences.GetText(name);
    }
}
