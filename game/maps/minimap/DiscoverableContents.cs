/*
 * Offers three ways to attach the same discovery check to an object, each forwarding its
 * properties and event to a MiniMapDiscoverableRendererContentClass that does the work. They
 * differ in what starts and stops the check: the component's enabling, the actor's running or the
 * service's life. Initialize must come before EnableCalculation, because the check reads the
 * renderer and the transform. The two actor variants also fill in a missing name from their actor;
 * the plain component does not.
 */
namespace Blastrix;

/// <summary>Makes its object discoverable while the component is enabled.</summary>
public class MiniMapDiscoverableRendererContent : Component, IMiniMapDiscoverableRendererContent
{
    [Authored] MiniMapDiscoverableRendererContentClass _rendererContent = new();

    /// <summary>
    /// Setting this while the component is enabled restarts or stops the check at once; before that
    /// it only stores the value, which EnableCalculation then reads.
    /// </summary>
    public bool IsActive { get => _rendererContent.IsActive; set => _rendererContent.IsActive = value; }
    /// <summary>
    /// False while the content is inactive, even if its ID is already saved.
    /// </summary>
    public bool IsDiscovered => _rendererContent.IsDiscovered;
    public string? MiniMapContentName { get => _rendererContent.MiniMapContentName; set => _rendererContent.MiniMapContentName = value; }
    public event Action OnDiscovered { add => _rendererContent.OnDiscovered += value; remove => _rendererContent.OnDiscovered -= value; }

    protected override void WhenCreated() => _rendererContent.Initialize(GetComponent<Renderer>(), transform);
    protected override void WhenEnabled() => _rendererContent.EnableCalculation();
    protected override void WhenDisabled() => _rendererContent.DisableCalculation();
}

/// <summary>Makes its object discoverable while its actor runs.</summary>
public class ACM_MiniMapDiscoveredContent : ActorBehaviour, IMiniMapDiscoverableRendererContent
{
    [Authored] MiniMapDiscoverableRendererContentClass _rendererContent = new();

    public MiniMapDiscoverableRendererContentClass RendererContent => _rendererContent;
    public bool IsActive { get => _rendererContent.IsActive; set => _rendererContent.IsActive = value; }
    public bool IsDiscovered => _rendererContent.IsDiscovered;
    public string? MiniMapContentName { get => _rendererContent.MiniMapContentName; set => _rendererContent.MiniMapContentName = value; }
    public event Action OnDiscovered { add => _rendererContent.OnDiscovered += value; remove => _rendererContent.OnDiscovered -= value; }

    protected override void WhenCreated() => _rendererContent.Initialize(GetComponent<Renderer>(), transform);

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        // The name is set before the check starts, because IsDiscovered needs it to skip an object
        // that was found earlier. CategoryID "fish" and ActorID "7" give "fish_7", an empty
        // category just "7"; an existing name stays.
        _rendererContent.UseDefaultName(Actor);
        _rendererContent.EnableCalculation();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _rendererContent.DisableCalculation();
    }
}

/// <summary>Makes its actor discoverable, as a service that a spawner can look up to name and activate it.</summary>
public class ACS_MiniMapDiscoverableRendererContent : ActorMonoService<IMiniMapDiscoverableRendererContent>,
    IMiniMapDiscoverableRendererContent
{
    [Authored] MiniMapDiscoverableRendererContentClass _rendererContent = new();
    /// <summary>
    /// Authored here, where the other two use GetComponent. If it is missing and no custom bounds
    /// are used, the check tests the transform's position instead.
    /// </summary>
    [Authored] Renderer? _renderer;

    public bool IsActive { get => _rendererContent.IsActive; set => _rendererContent.IsActive = value; }
    public bool IsDiscovered => _rendererContent.IsDiscovered;
    public string? MiniMapContentName { get => _rendererContent.MiniMapContentName; set => _rendererContent.MiniMapContentName = value; }
    public event Action OnDiscovered { add => _rendererContent.OnDiscovered += value; remove => _rendererContent.OnDiscovered -= value; }

    protected override IMiniMapDiscoverableRendererContent Service => this;

    public override void OnServiceBegin()
    {
        _rendererContent.Initialize(_renderer, transform);
        _rendererContent.UseDefaultName(Actor);
        _rendererContent.EnableCalculation();
    }

    public override void OnServiceStop() => _rendererContent.DisableCalculation();
}
