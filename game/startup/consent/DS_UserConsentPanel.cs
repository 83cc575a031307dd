/*
 * Holds references to the dialog's objects; UserConsentActor publishes them as shared data and
 * connects the buttons.
 */
namespace Blastrix;

/// <summary>The parts of the dialog.</summary>
public class DS_UserConsentPanel : DataSet<DS_UserConsentPanel>
{
    public SceneObject Container;
    public SceneObject InitialPage;
    public SceneObject CustomizePage;
    /// <summary>One link of the privacy information.</summary>
    public SceneObject PrivacyLinkBlueprint;
    public Transform PrivacyLinksContainer;
    public Button AcceptAllButton;
    public Button DenyAllButton;
    public Button CustomizeButton;
    public Button SavePreferencesButton;
    public Toggle AnalyticsToggle;
    public Toggle AdvertisementsToggle;
    /// <summary>
    /// Read when the actor begins, so it must be set before that. Null means no links.
    /// </summary>
    public ToggledStringDictionary? PrivacyLinks;
}
