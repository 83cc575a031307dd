namespace Blastrix;

/// <summary>The highlight of a row of tabs. It slides to the tab whose panel opens and takes that tab's width.</summary>
public class ACM_TabFooterDecoration : ActorBehaviour
{
    const float AppearDelay = 0.25f, AppearDuration = 0.25f;

    [Authored] List<ToggleSetup> _toggleSetups = [];
    [Authored] float _duration = 0.26f;
    [Authored] Ease _ease = Ease.InSine;
    readonly Dictionary<DS_IToggleable, ToggleSetup> _setupsByPanel = [];

    RectTransform Rect => (RectTransform)transform;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        StartRoutine(Appear());
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        foreach (var setup in _toggleSetups) setup.PanelToggleActor.onActorBegin -= OnTabBegin;
        foreach (var panel in _setupsByPanel.Keys) panel.onBeginOpening -= OnPanelBeginOpening;
        _setupsByPanel.Clear();
        Tweens.Kill(transform);
        StopAllRoutines();
    }

    // The delay gives the tabs and their panels time to begin.
    IEnumerator Appear()
    {
        transform.LocalScale = Vector3.Zero;
        yield return Wait.Seconds(AppearDelay);
        transform.ScaleTo(1, AppearDuration).Eased(_ease);
        // A page without a tab may have opened in the meantime.
        if (_toggleSetups.Find(setup => setup.PanelToggleActor.IsRunning) is { } first) Place(PlaceUnder(first));
        foreach (var setup in _toggleSetups)
        {
            setup.PanelToggleActor.onActorBegin += OnTabBegin;
            OnTabBegin(setup.PanelToggleActor);
        }
    }

    void OnTabBegin(IActor tab)
    {
        if (!tab.IsRunning) return;
        tab.onActorBegin -= OnTabBegin;
        var setup = _toggleSetups.Find(candidate => candidate.PanelToggleActor == tab)!;
        var panel = setup.PanelToggleActor.TargetPanel.GetDataSet<DS_IToggleable>();
        _setupsByPanel[panel] = setup;
        panel.onBeginOpening += OnPanelBeginOpening;
        if (!panel.IsOpeningOrOpened) return;
        Place(PlaceUnder(setup));
        Activate(setup);
    }

    void OnPanelBeginOpening(DS_IToggleable panel) => Activate(_setupsByPanel[panel]);

    void Activate(ToggleSetup active)
    {
        Tweens.To(() => new Vector2(Rect.LocalPosition.X, Rect.SizeDelta.X), Place, PlaceUnder(active), _duration, transform).Eased(_ease);
        foreach (var setup in _toggleSetups)
        {
            if (!setup.FadeInSceneObject || setup.SceneObjectToFadeIn is not { } group) continue;
            if (setup == active) group.sceneObject.SetActive(true);
            if (!group.sceneObject.ActiveSelf) continue;
            Tweens.Kill(group);
            var fade = group.FadeTo(setup == active ? 1 : 0, _duration).Eased(_ease);
            if (setup != active) fade.Then(() => group.sceneObject.SetActive(false));
        }
    }

    /// <summary>Returns the tab's x and width. The x is in the parent's space, so it stays right while the whole menu moves.</summary>
    Vector2 PlaceUnder(ToggleSetup setup)
    {
        var tab = (RectTransform)setup.PanelToggleActor.transform;
        var width = tab.Size.X;
        return new(transform.Parent!.InverseTransformPoint(tab.Position).X, width);
    }

    void Place(Vector2 xAndWidth)
    {
        Rect.LocalPosition = Rect.LocalPosition with { X = xAndWidth.X };
        Rect.SizeDelta = Rect.SizeDelta with { X = xAndWidth.Y };
    }

    public class ToggleSetup
    {
        public SimplePanelToggleActor PanelToggleActor;
        /// <summary>Whether the tab has a decoration that is only shown while it is the open one.</summary>
        public bool FadeInSceneObject;
        public CanvasGroup? SceneObjectToFadeIn;
    }
}
