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
public class DS_UserConsent_Persistent : DataSet<DS_UserConsent_Persistent>
{
    /// <summary>The player has answered.</summary>
    public bool UserConsentFlowShown;
    public bool AnalyticsConsentGranted;
    public bool AdvertisingConsentGranted;
}

/// <summary>The parts of the dialog.</summary>
public class DS_UserConsentPanel : DataSet<DS_UserConsentPanel>
{
    public SceneObject Container = null!;
    public SceneObject InitialPage = null!;
    public SceneObject CustomizePage = null!;
    /// <summary>One line of the small print.</summary>
    public SceneObject PrivacyLinkBlueprint = null!;
    public Transform PrivacyLinksContainer = null!;
    public Button AcceptAllButton = null!;
    public Button DenyAllButton = null!;
    public Button CustomizeButton = null!;
    public Button SavePreferencesButton = null!;
    public Toggle AnalyticsToggle = null!;
    public Toggle AdvertisementsToggle = null!;
    public ToggledStringDictionary? PrivacyLinks;
}

public class SOManifest_UserConsent : SODataSetManifest
{
    [Authored] DSInstaller<DS_UserConsent> _userConsent = new();
    [Authored] DSInstaller<DS_UserConsent_Persistent> _userConsentPersistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        // Answers come from the player's save and from nowhere else.
        _userConsentPersistent.DataSet = new();
        return [_userConsent, _userConsentPersistent];
    }
}

/// <summary>Tells the start-up whether the player has been asked about his data.</summary>
public class ZelkAppInitializeDataSetManifest : SODataSetManifest
{
    [Authored] DSInstaller<BoolVar> _isGDPRDone = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_isGDPRDone];
}
