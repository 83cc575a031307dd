namespace Blastrix;

/// <summary>Enables the main camera's fluid passes only while a drop is in or near the view. Checks once per second.</summary>
public class State_FluidRenderFeatureSwitchControl : MonoStateComponent
{
    /// <summary>Tells the drops' material whether the passes are enabled. If not, each drop draws itself as a simple blob.</summary>
    static readonly int _passesRun = PropertyId.Of("_FluidPasses");

    /// <summary>In view heights: how far the unit can fall between two checks.</summary>
    const float Ahead = 1;

    [Authored] int _defaultRendererIndex;
    [Authored] int _fluidRendererIndex = 1;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(ControlRoutine(ActorUtility.GetOrCreateActorGroupList(FluidActor.Group).MainList));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Select(showsFluid: false);
    }

    IEnumerator ControlRoutine(List<IActor> drops)
    {
        var second = Wait.Seconds(1);
        while (true)
        {
            Select(drops.Exists(static drop => Camera.Main?.Sees(drop.MovementTransform.Position, Ahead) == true));
            yield return second;
        }
    }

    void Select(bool showsFluid)
    {
        Camera.Main?.PassListIndex = showsFluid ? _fluidRendererIndex : _defaultRendererIndex;
        Material.Shared.SetFloat(_passesRun, showsFluid ? 1 : 0);
    }
}
