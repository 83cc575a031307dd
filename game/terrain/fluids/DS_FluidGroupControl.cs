namespace Blastrix;

/// <summary>A pocket of fluid in the rock. Its drops hang still until someone wakes them.</summary>
public class DS_FluidGroupControl : DataSet
{
    public bool IsActive { get; set; }

    public event Action<IActor>? OnFluidActivationRequested;

    /// <summary>Callers ask only where the group still sleeps, and name the drop that was touched.</summary>
    public void RequestActivation(IActor requester) => OnFluidActivationRequested?.Invoke(requester);
}
