namespace Blastrix;

/// <summary>One use of a bomb. Passed from the launcher that requests it to the listeners after the use.</summary>
public struct BlastrixUseBombRequestArgs
{
    /// <summary>The bomb to spawn. If null, the request is refused.</summary>
    public SceneObject? UseRequestedBombBlueprint;
    public Vector3 Direction;
    /// <summary>The bomb's user; by default, the unit.</summary>
    public IActor? CustomUser;
    /// <summary>Called when the bomb is in its place, before it begins.</summary>
    public Action<IActor>? OnBeforeBegin;
    /// <summary>The launcher or ability that makes the request.</summary>
    public IActor? Requester;
    /// <summary>The unit that dropped the bomb. Set when it is dropped.</summary>
    public IActor? UsingBlastrix;
    public ItemKeyProvider? UsedBombItemKeyProvider;
    public bool ByPassCooldown;
}
