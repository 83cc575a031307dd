/*
 * Starts with the open button visible and the cargo box hidden. A click swaps them, plays the box
 * animation and, after a fixed wait, copies the rewards to TotalGivenItems and picks a scrolling
 * or static parent for them. Raising ObtainedItemsSingularShowFinished then starts the summary.
 * The widgets come from DS_BrixObtainedPanel on the same panel.
 */
namespace Blastrix;

/// <summary>Waits until the player opens the cargo box, and then passes its contents to the summary.</summary>
public class State_BlastrixObtainedPanel : MonoStateComponent
{
    /// <summary>
    /// Three items still use the static parent; four use the scrolling one.
    /// </summary>
    const int MinScrolledItems = 4;
    static readonly Wait _boxOpening = Wait.Seconds(0.95f);

    [Authored, Resolved] DSGetter<DS_ObtainedItemPanel> _obtainedItemPanel = new();
    [Authored, Resolved] DSGetter<DS_BrixObtainedPanel> _brixObtainedPanel = new();

    public DS_ObtainedItemPanel ObtainedItemPanel => _obtainedItemPanel.Required;
    public DS_BrixObtainedPanel BrixObtainedPanel => _brixObtainedPanel.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        ShowBox(isOpening: false);
        BrixObtainedPanel.InitialOpenButton.Clicked += OnInitialOpenButton;
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Also cancels a box that is still opening, so the summary is not started after the state
        // has been left.
        StopAllRoutines();
        BrixObtainedPanel.InitialOpenButton.Clicked -= OnInitialOpenButton;
    }

    void ShowBox(bool isOpening)
    {
        BrixObtainedPanel.InitialOpenButton.sceneObject.SetActive(!isOpening);
        BrixObtainedPanel.CargoBoxAnimator.sceneObject.SetActive(isOpening);
    }

    void OnInitialOpenButton()
    {
        // Unsubscribes on the first click, so that a second one cannot start OpenBox again while
        // the box is opening.
        BrixObtainedPanel.InitialOpenButton.Clicked -= OnInitialOpenButton;
        StartRoutine(OpenBox());
    }

    IEnumerator OpenBox()
    {
        var (items, view) = (ObtainedItemPanel, BrixObtainedPanel);
        ShowBox(isOpening: true);
        view.CargoBoxAnimator.Play();
        yield return _boxOpening;

        // Makes a new list, so that clearing GivenItems later does not empty the totals.
        items.TotalGivenItems = [.. items.GivenItems];
        var scrolls = items.TotalGivenItems.Count >= MinScrolledItems;
        view.TogetherSpawn_Scroll.sceneObject.SetActive(scrolls);
        view.TogetherSpawn_Static.sceneObject.SetActive(!scrolls);
        // Set before the event below, so that its handlers find the final parent and totals.
        items.ObtainedItemTogetherSpawn = scrolls ? view.TogetherSpawn_Scroll : view.TogetherSpawn_Static;
        items.ObtainedItemsSingularShowFinished?.Invoke();
    }
}

public class DS_BrixObtainedPanel : DataSet
{
    public Button InitialOpenButton;
    /// <summary>Its object is only active after the box has been clicked.</summary>
    public TimelineDirector CargoBoxAnimator;
    public Label HeaderText;
    public Transform TogetherSpawn_Scroll;
    public Transform TogetherSpawn_Static;
}

public class MNF_BrixObtainedPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BrixObtainedPanel> _obtainedPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _obtainedPanel.InstallField(actor);
}
