/*
 * Connects a tab's button to a panel through the panel's toggle data. A click only raises a
 * request with the panel's ID; the look changes when the panel reports that it begins to open or
 * close. If the panel's actor is not running yet, the tab first waits for it to begin and only
 * then attaches its handlers. OnStop undoes whichever of these two stages was reached.
 */
namespace Blastrix;

/// <summary>A tab's panel and the tab's look while the panel is open.</summary>
public class DS_SimplePanelToggle : DataSet
{
    public Actor TargetPanel;
    public Button Button;
    public Animator Animator;
    /// <summary>The animator parameter that is true while the panel is open.</summary>
    public string ToggledParameterName = "Toggled";
    /// <summary>If true, the tab shows as closed as soon as the panel around it closes.</summary>
    public bool DeactivateOnUserPanelClosed;
    public bool SetSelfAsLastSiblingOnSelected = true;
    public bool SetPanelAsLastSiblingOnSelected = true;
    /// <summary>
    /// If true, the button moves to the ON parent when the panel opens and to the OFF parent when
    /// it closes.
    /// </summary>
    public bool SwitchParentOnToggle;
    public Transform? ToggleParent_ON;
    public Transform? ToggleParent_OFF;
}

/// <summary>A tab that requests its panel on click, and shows whether the panel is open, whoever opened it.</summary>
public class SimplePanelToggleActor : Actor
{
    [Authored] EventField<ToggleableRequestArgs> _openRequest = new();
    [Authored] DS_SimplePanelToggle _panelToggle = new();
    /// <summary>
    /// The targeted panel is set exactly while the handlers on panel and button are attached, and
    /// OnStop relies on this.
    /// </summary>
    DS_IToggleable? _targetedPanel, _userPanel;

    public Actor TargetPanel => _panelToggle.TargetPanel;
    public Button Button => _panelToggle.Button;
    public Animator Animator => _panelToggle.Animator;
    public string Toggled => _panelToggle.ToggledParameterName;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_panelToggle);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // Without toggle data on the user actor, the option has no effect.
        if (_panelToggle.DeactivateOnUserPanelClosed && UserActor?.TryGetDataSet<DS_IToggleable>() is { } userPanel)
        {
            _userPanel = userPanel;
            userPanel.onBeginClosing += OnUserPanelBeginClosing;
        }
        if (TargetPanel.IsRunning) InitializeToggle();
        else TargetPanel.onActorBegin += TargetPanelActorBegin;
    }

    protected override void OnStop()
    {
        base.OnStop();
        if (_targetedPanel is { } panel)
        {
            panel.onBeginOpening -= BeginOpening;
            panel.onBeginClosing -= BeginClosing;
            Button.Clicked -= OnButton;
            _targetedPanel = null;
        }
        else TargetPanel.onActorBegin -= TargetPanelActorBegin;
        if (_userPanel is not null) _userPanel.onBeginClosing -= OnUserPanelBeginClosing;
        _userPanel = null;
    }

    void TargetPanelActorBegin(IActor actor)
    {
        // Removed after the first call, since a restart of the panel would otherwise attach the
        // handlers a second time.
        TargetPanel.onActorBegin -= TargetPanelActorBegin;
        InitializeToggle();
    }

    void InitializeToggle()
    {
        _targetedPanel = TargetPanel.GetDataSet<DS_IToggleable>();
        _targetedPanel.onBeginOpening += BeginOpening;
        _targetedPanel.onBeginClosing += BeginClosing;
        Button.Clicked += OnButton;
        // The panel may have opened before the handlers were attached, so its present state is
        // applied by hand.
        if (_targetedPanel.IsOpeningOrOpened) BeginOpening(_targetedPanel);
        else BeginClosing(_targetedPanel);
    }

    void OnButton() => _openRequest.Raise(this, new(TargetPanel.ActorID));

    void BeginOpening(DS_IToggleable panel)
    {
        Animator.SetBool(Toggled, true);
        if (_panelToggle.SwitchParentOnToggle) Button.transform.SetParent(_panelToggle.ToggleParent_ON);
        // Comes after the change of parent, so that the button becomes last among its new
        // siblings.
        if (_panelToggle.SetSelfAsLastSiblingOnSelected) Button.transform.SetAsLastSibling();
        if (_panelToggle.SetPanelAsLastSiblingOnSelected) TargetPanel.transform.SetAsLastSibling();
    }

    void BeginClosing(DS_IToggleable panel)
    {
        if (_panelToggle.SwitchParentOnToggle) Button.transform.SetParent(_panelToggle.ToggleParent_OFF);
        Animator.SetBool(Toggled, false);
    }

    /// <summary>
    /// Changes only the tab's look and sends no request to the target panel.
    /// </summary>
    void OnUserPanelBeginClosing(DS_IToggleable panel) => BeginClosing(panel);
}
