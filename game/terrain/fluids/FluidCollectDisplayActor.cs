/*
 * Plays one collect display from begin to stop. OnBegin requests the icon and writes the count,
 * then the routine opens the stack, waits, closes it, spawns the flying items and stops the actor,
 * which releases the icon and returns the object to its pool. Whoever retrieves it must set the
 * fluid and the count after initialization and before the begin.
 */
namespace Blastrix;

/// <summary>Shows how much fluid was collected, then flies its icons to the counter, and stops.</summary>
public class FluidCollectDisplayActor : Actor
{
    const string Opened = "Opened";
    const float StopDelay = 1;

    [Authored] SceneObject _flowingItemBlueprint;
    IconRequester_Images? _icon;

    public DS_FluidCollectDisplay CollectDisplay => GetDataSet<DS_FluidCollectDisplay>();
    public ItemKeyProvider ItemKeyProvider => CollectDisplay.CollectedFluid;

    protected override void OnBegin()
    {
        base.OnBegin();
        _icon = new(CollectDisplay.FluidIcon);
        _icon.Request(ItemKeyProvider);
        CollectDisplay.CollectedFluidCount.Write(CollectDisplay.CollectCount);
        StartRoutine(MainRoutine(CollectDisplay));
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        // Null if the display was never begun.
        _icon?.Release();
        if (!IsBeingDestroyed) GetComponent<IGOPoolMember>()?.ReturnToPool();
    }

    IEnumerator MainRoutine(DS_FluidCollectDisplay display)
    {
        display.FluidStackAnimator.SetBool(Opened, true);
        yield return Wait.Seconds(display.OpenedDuration);
        display.FluidStackAnimator.SetBool(Opened, false);
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            MovementArgs = new() { SpawnTransform = display.FluidIcon.transform, SplineType = CurveMotionSplineType.UShapedSpline },
            ItemFlowArgs = new()
            {
                GivenItems = [new(ItemKeyProvider, display.CollectCount)],
                SpawnCountRange = new(20, 30),
                SpawnPositionRandomnessForAxises = new(100),
                OptionalBlueprint = _flowingItemBlueprint,
            },
        });
        // The flying items start at the icon's transform, so the display stays for this time after
        // spawning them.
        yield return Wait.Seconds(StopDelay);
        // Ends in OnStop. State_FluidCollectControl sees that the display no longer runs and may
        // then show the next one.
        StopIfNot();
    }
}

public class DS_FluidCollectDisplay : DataSet
{
    public Animator FluidStackAnimator;
    public Label CollectedFluidCount;
    public Image FluidIcon;
    public float OpenedDuration;

    /// <summary>
    /// Used twice: as the written number and as the amount given to the flying items.
    /// </summary>
    public int CollectCount { get; set; }
    public ItemKeyProvider CollectedFluid { get; set; } = null!;
}

public class MNF_FluidCollectDisplay : TemplateSingleDataManifest<DS_FluidCollectDisplay>;
