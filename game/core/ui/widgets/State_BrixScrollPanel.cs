namespace Blastrix;

public interface IBrixScrollController
{
    /// <summary>Jumps to the display of an item. Throws if there is none.</summary>
    void ScrollToItemKey(ItemKeyProvider itemKey);
}

/// <summary>A carousel of the actor's item displays: they shrink away from the centre, follow a drag, and snap when it ends.</summary>
public class State_BrixScrollPanel : MonoStateActorService<IBrixScrollController>, IBrixScrollController
{
    [Authored, Resolved] DSGetter<DS_BrixScrollPanel> _brixScrollPanel = new();
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();

    protected override IBrixScrollController Service => this;
    DS_BrixScrollPanel Panel => _brixScrollPanel.Required;
    List<Actor> Displays => _itemDisplays.Required.DisplayOrder;
    bool IsPointerDown => Panel.PointerDownUpBehaviour.IsPointerDown;

    protected override void OnEnter()
    {
        base.OnEnter();
        Panel.Scroll = 0;
        LayOut();
        Panel.onScrollChanged += OnScrollChanged;
        StartRoutine(DragAndSnap());
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _itemDisplays.Required.Clear(alsoStopActors: true, alsoDestroyActors: false);
        Panel.onScrollChanged -= OnScrollChanged;
        Panel.DisplayedActor = null;
    }

    public void ScrollToItemKey(ItemKeyProvider itemKey)
    {
        var display = _itemDisplays.Required.ItemKeyMainDictionary[itemKey.Key];
        Panel.Scroll = ScrollOf(display);
        Panel.DisplayedActor = display;
    }

    float ScrollOf(Actor display) => Displays.IndexOf(display) * -Panel.Padding;

    void OnScrollChanged(IActor actor, float oldScroll, float newScroll) => LayOut();

    void LayOut()
    {
        for (var i = 0; i < Displays.Count; i++)
        {
            var (rect, position) = (Panel.RectOf(Displays[i]), Panel.Padding * i + Panel.Scroll);
            rect.AnchoredPosition = Panel.VerticalScroll ? rect.AnchoredPosition with { Y = position }
                : rect.AnchoredPosition with { X = position };
            rect.LocalScale = new(Panel.DistanceScaleCurve.Evaluate(MathF.Abs(position)));
        }
    }

    IEnumerator DragAndSnap()
    {
        while (true)
        {
            while (!IsPointerDown) yield return Wait.Frame;

            for (var lastX = Touches.PointerPosition.X; IsPointerDown;)
            {
                var x = Touches.PointerPosition.X;
                Panel.Scroll += (x - lastX) * Panel.ScrollSpeed;
                lastX = x;
                yield return Wait.Frame;
            }

            var closest = Displays.MinBy(display => MathF.Abs(Panel.Scroll - ScrollOf(display)));
            Panel.DisplayedActor = closest;
            if (closest is null) continue;

            var target = ScrollOf(closest);
            var snapTime = MathF.Min(MathF.Abs(Panel.Scroll - target) / Panel.SnapSpeed, 1);
            for (var time = 0f; time < snapTime && !IsPointerDown && Panel.DisplayedActor == (IActor)closest;)
            {
                time += Clock.Delta;
                var share = MathF.Min(time / snapTime, 1);
                Panel.Scroll = float.Lerp(Panel.Scroll, target, share * share * (3 - 2 * share));
                yield return Wait.Frame;
            }
            // A jump to another item during the snap wins.
            if (Panel.DisplayedActor == (IActor)closest) Panel.Scroll = target;
        }
    }
}

public class DS_BrixScrollPanel : DataSet
{
    /// <summary>The area that receives the drag.</summary>
    public PointerDownUpBehaviour PointerDownUpBehaviour;
    /// <summary>A display's scale by its distance from the centre.</summary>
    public AnimationCurve DistanceScaleCurve = new();
    /// <summary>Changes only the layout: the drag is always horizontal.</summary>
    public bool VerticalScroll;
    /// <summary>The distance between two displays.</summary>
    public float Padding;
    public float ScrollSpeed = 1;
    /// <summary>Units per second. No snap takes longer than a second.</summary>
    public float SnapSpeed = 15;
    float _scroll;
    IActor? _displayedActor;

    public event Action<IActor, float, float>? onScrollChanged;
    public event Action<IActor?, IActor?>? onDisplayedActorChanged;

    public Dictionary<IActor, RectTransform> RectTransformCache { get; } = [];
    public float Scroll { get => _scroll; set => Change(ref _scroll, value, onScrollChanged); }

    /// <summary>The display that the carousel last snapped or jumped to.</summary>
    public IActor? DisplayedActor
    {
        get => _displayedActor;
        set
        {
            var old = _displayedActor;
            _displayedActor = value;
            if (old != value) onDisplayedActorChanged?.Invoke(old, value);
        }
    }

    public RectTransform RectOf(IActor display) =>
        RectTransformCache.TryGetValue(display, out var rect) ? rect : RectTransformCache[display] = (RectTransform)display.transform;
}

public class MNF_BrixScrollPanel : MBDataSetManifest
{
    public DSInstaller<DS_BrixScrollPanel> ScrollPanel = new();
    public DSInstaller<DS_ItemDisplays> ItemDisplays = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        ScrollPanel.InstallField(actor);
        ItemDisplays.InstallField(actor);
    }
}
