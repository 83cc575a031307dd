namespace Blastrix;

/// <summary>The dialog in which players decide about their data, and what other features need to know about it.</summary>
public class DS_UserConsent : DataSet<DS_UserConsent>
{
    bool _userConsentRequired;

    public event Action<bool>? onUserConsentRequiredChanged;

    public SceneObject? ConsentFlowBlueprint;
    /// <summary>For code that has no reference to the blueprint.</summary>
    public AssetReference<SceneObject> ConsentFlowBlueprintLoadable = new();
    [RunTime] public SceneObject? ConsentFlowInstance;

    public Action? OnUserConsentFlowOpened;
    public Action? OnUserConsentFlowClosed;

    /// <summary>Whether players can change their decision later. Set by the ad service.</summary>
    public bool UserConsentRequired
    {
        get => _userConsentRequired;
        set => Change(ref _userConsentRequired, value, onUserConsentRequiredChanged);
    }
}

/// <summary>The player's answers. Everything is denied until there is an answer.</summary>
[LocalSave]
public class DS_UserConsent_Persistent : DataSet<DS_UserConsent_Persistent>
{
    /// <summary>True once the player has answered.</summary>
    public bool UserConsentFlowShown;
    public bool AnalyticsConsentGranted;
    public bool AdvertisingConsentGranted;
}
