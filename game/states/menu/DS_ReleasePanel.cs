namespace Blastrix;

/// <summary>The menu's page from which a run starts.</summary>
public class DS_ReleasePanel : DataSet
{
    public Transform CardsSpawnTransform;
    public Actor UpgradeButton;
    public SceneObject ButtonGroupGO;
    /// <summary>These run while the page is open, with the page as their user.</summary>
    public Actor[] ButtonGroupActors = [];

    public Dictionary<ItemKeyProvider, IActor> CardInstances { get; } = [];
}

public class MNF_ReleasePanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ReleasePanel> _releasePanel = new();

    public override void OnInstallManifestData(IActor? actor) => _releasePanel.InstallField(actor);
}

/// <summary>Base class for states of the release page.</summary>
public class State_ReleaseMenuBaseControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ReleasePanel> _releasePanel = new();

    protected DS_ReleasePanel ReleasePanel => _releasePanel.Required;
}

/// <summary>Shows the release page's buttons with an animation, and runs them until a run starts.</summary>
public class State_ReleaseMenuReleaseButtonGroupControl : State_ReleaseMenuBaseControl
{
    const float PopDelay = 0.1f, PopSeconds = 0.25f;

    [Authored] AsyncEventField _releaseRequested = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var group = ReleasePanel.ButtonGroupGO;
        group.SetActive(true);
        Tweens.Kill(group.transform);
        group.transform.LocalScale = new(0, 0, 1);
        group.transform.ScaleTo(1, PopSeconds).Eased(Ease.OutBack).Delayed(PopDelay);

        foreach (var button in ReleasePanel.ButtonGroupActors)
        {
            button.InitializeIfNot();
            button.UserActor = Actor;
            button.BeginIfNot();
        }
        _releaseRequested.TryRegisterEvent(Actor, OnPreRelease, PreReleasePriorities.HideMenuPanelBottom, "HideReleaseMenuButtons");
    }

    protected override void OnExit()
    {
        base.OnExit();
        _releaseRequested.TryUnregisterEvent(Actor);
        StopButtons();
    }

    void OnPreRelease(IEventContext? context)
    {
        StopButtons();
        _releaseRequested.FinishOperation();
    }

    void StopButtons()
    {
        foreach (var button in ReleasePanel.ButtonGroupActors) Guard.Run(button.StopIfNot, this);
    }
}
