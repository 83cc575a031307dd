/*
 * MainRoutine drives the sequence: after a delay it shows the per-item panel, waits for the
 * blueprints, and then starts one display at a time, removing it after a click. The button handler
 * only sets a flag, which NextClick resets and polls each frame. At the end the packs move to
 * TotalGivenItems and ObtainedItemsSingularShowFinished is raised. Exit empties both lists.
 */
namespace Blastrix;

/// <summary>Shows the panel's rewards one by one. The claim button continues with the next one.</summary>
[Toolkit]
public class State_ObtainedItemPanel : ObtainedItemDisplaysState
{
    bool _obtainedPerItemPanelClicked;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(MainRoutine());
    }

    protected override void OnExit()
    {
        // The base call stops MainRoutine and removes the displays before the panel's data is
        // reset below.
        base.OnExit();
        Panel.ObtainedItemSingularInstance = null;
        HidePerItemPanel();
        Panel.GivenItems.Clear();
        Panel.TotalGivenItems.Clear();
    }

    protected override void Request(IObtainedItem item) => item.RequestSingleDisplayedBlueprint(PanelRequestID, this, OnBlueprintPrepared);
    protected override void Release(IObtainedItem item) => item.ReleaseSingleDisplayedBlueprint(this, OnBlueprintPrepared);

    IEnumerator MainRoutine()
    {
        HidePerItemPanel();
        yield return Wait.Seconds(Panel.ObtainedItemInitialDelay);
        Panel.ObtainedPerItemPanel.sceneObject.SetActive(true);
        Panel.ObtainedPerItemClaimButton.Clicked += OnObtainedPerItemPanelClicked;
        // Without AutoObtainFirstItem the first item needs its own click, so three items take four
        // clicks instead of three.
        if (!Panel.AutoObtainFirstItem) yield return NextClick();

        // A copy, so that changes to GivenItems during the waits do not disturb the loop.
        var packs = Panel.GivenItems.ToArray();
        yield return PrepareAllBlueprints(packs);
        foreach (var pack in packs)
        {
            // A pack whose display does not start is skipped without waiting for a click, but
            // still reaches TotalGivenItems.
            if (StartDisplay(pack, "StandartStart", OnObtainedItemSpawned) is not { } display) continue;
            Panel.ObtainedItemSingularInstance = display;
            Panel.ObtainedPerItemPanel.SetTrigger("Play");
            yield return NextClick();
            RemoveDisplay(display);
            Panel.ObtainedItemSingularInstance = null;
        }

        Panel.TotalGivenItems.AddRange(packs);
        // Raised before the clear, because handlers are given GivenItems itself.
        Panel.GivenItemLoopCompleted?.Invoke(Panel.GivenItems);
        Panel.GivenItems.Clear();
        Panel.ObtainedItemsSingularShowFinished?.Invoke();
        HidePerItemPanel();
    }

    IEnumerator NextClick()
    {
        // Drops earlier clicks, such as those made while blueprints were loading, so they cannot
        // dismiss the next item.
        _obtainedPerItemPanelClicked = false;
        while (!_obtainedPerItemPanelClicked) yield return Wait.Frame;
    }

    void OnObtainedPerItemPanelClicked() => _obtainedPerItemPanelClicked = true;

    void OnObtainedItemSpawned(ItemKeyProviderCountPack pack, IActor instance)
    {
        Fill(instance, pack, Panel.ObtainedItemSpawn);
        instance.GetDataSet<DS_ObtainedItemDisplay>().SpawnRequestID = PanelRequestID;
    }

    void HidePerItemPanel()
    {
        Panel.ObtainedPerItemPanel.sceneObject.SetActive(false);
        Panel.ObtainedPerItemClaimButton.Clicked -= OnObtainedPerItemPanelClicked;
    }
}
