/*
 * Sets the override on entering and removes it on leaving, through the service that it looked up
 * on entering. A panel that already exists keeps its blueprint, so enter the state before the
 * panel is loaded.
 */
namespace Norvane;

/// <summary>Makes a panel load from another blueprint while the state is active.</summary>
[Toolkit]
public class State_OverrideToggleableProviderBlueprint : MonoStateComponent
{
    [Authored] GenericKey _panelKey;
    [Authored] AssetReference<SceneObject>? _blueprint;
    IToggleableProvideService _toggleableProvideService = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _toggleableProvideService = GlobalServices.GetService<IToggleableProvideService>();
        _toggleableProvideService.OverrideBlueprint(_panelKey.ID, _blueprint);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _toggleableProvideService.RemoveOverride(_panelKey.ID);
    }
}
