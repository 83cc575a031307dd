namespace Blastrix;

/// <summary>The widgets of the focus overlay.</summary>
public class DS_FocusTutorialPanel : DataSet
{
    public CanvasGroup FocusPanel;
    /// <summary>The hole. The hand and the caption are its children.</summary>
    public RectTransform FocusMask;
    public RectTransform FocusHand;
    /// <summary>Beside the hand: the key of the button that it points at.</summary>
    public KeyCap HandKey;
    /// <summary>Hides the overlay while another panel covers its button.</summary>
    public CanvasGroup Veil;
    public SceneObject FocusTextBackgroundImage;
    /// <summary>The images that dim the screen.</summary>
    public Image[] FocusImages = [];
    public Mask FocusMaskComponent;
    public Label TextOnFocus;
    public FocusTextPositioner FocusTextPositioner;
}

public class MNF_FocusTutorialPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_FocusTutorialPanel> _focusTutorial = new();

    public override void OnInstallManifestData(IActor? actor) => _focusTutorial.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_focusTutorial];
}
