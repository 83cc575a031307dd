namespace Blastrix;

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
