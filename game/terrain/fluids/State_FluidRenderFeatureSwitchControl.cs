namespace Blastrix;

/// <summary>Lets the main camera run the fluid passes only while a drop is in view, or close to it. It looks once a second.</summary>
public class State_FluidRenderFeatureSwitchControl : MonoStateComponent
{
    /// <summary>Tells the drops' material whether the passes run. Until they do, each drop draws itself as a plain blob.</summary>
    static readonly int _passesRun = PropertyId.Of("_FluidPasses");

    /// <summary>As far as the unit falls between two looks, in heights of the view.</summary>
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
