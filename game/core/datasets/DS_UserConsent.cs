namespace Blastrix;

/// <summary>The dialog in which the player decides about his data, and what others need to know of it.</summary>
public class DS_UserConsent : DataSet<DS_UserConsent>
{
    bool _userConsentRequired;

    public event Action<bool>? onUserConsentRequiredChanged;

    public SceneObject? ConsentFlowBlueprint;
    /// <summary>Loaded where there is no blueprint at hand.</summary>
    public AssetReference<SceneObject> ConsentFlowBlueprintLoadable = new();
    [RunTime] public SceneObject? ConsentFlowInstance;
    public bool WaitUntilConsentFlowClosed;

    public Action? OnUserConsentFlowOpened;
    public Action? OnUserConsentFlowClosed;

    /// <summary>Whether the player can change his mind later; whoever shows ads says so.</summary>
    public bool UserConsentRequired { get => _userConsentRequired; set => Change(ref _userConsentRequired, value, onUserConsentRequiredChanged); }
}

/// <summary>The player's answers. As long as he has given none, all is denied.</summary>
[LocalSave]
public class DS_UserConsent_Persistent : DataSet<DS_UserConsent_Persistent>
{
    /// <summary>The player has answered.</summary>
    public bool UserConsentFlowShown;
    public bool AnalyticsConsentGranted;
    public bool AdvertisingConsentGranted;
}
