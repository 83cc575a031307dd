using System.Diagnostics;

namespace Norvane;

/// <summary>Switches the framework's progress logging on or off.</summary>
public class DebugSettings : DataAsset
{
    [Authored] bool _normalLogsEnabled = true;

    public bool NormalLogsEnabled => _normalLogsEnabled;
}

/// <summary>
/// Progress logging for developers. Only debug builds contain the calls, and they only write if the "DebugSettings" asset enables it.
/// </summary>
public static class HDebug
{
    static DebugSettings? _DebugSettings;
    static bool _isInitialized, _debugSettingsFound;

    static HDebug() => Statics.OnReset(() =>
    {
        _DebugSettings = null;
        _isInitialized = _debugSettingsFound = false;
    });

    [Conditional("DEBUG")]
    public static void Log(string message) => Log(message, null);

    [Conditional("DEBUG")]
    public static void Log(string message, EngineObject? obj)
    {
        EnsureInitialize();
        if (LogsEnabled) Engine.Log.Info(message, obj);
    }

    static void EnsureInitialize()
    {
        if (_isInitialized) return;
        _isInitialized = true;
        _DebugSettings = Assets.Find<DebugSettings>("DebugSettings");
        _debugSettingsFound = _DebugSettings is not null;
    }

    static bool LogsEnabled => _debugSettingsFound && _DebugSettings!.NormalLogsEnabled;
}
