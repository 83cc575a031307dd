namespace Blastrix;

/// <summary>One use of a bomb, from the launcher that asks for it to all who hear that it was used.</summary>
public struct BlastrixUseBombRequestArgs
{
    /// <summary>What to spawn; without it the request is refused.</summary>
    public SceneObject? UseRequestedBombBlueprint;
    public Vector3 Direction;
    /// <summary>On whose behalf the bomb works; the unit itself if nobody is named.</summary>
    public IActor? CustomUser;
    /// <summary>Receives the bomb once it is in its place, before it begins.</summary>
    public Action<IActor>? OnBeforeBegin;
    /// <summary>The launcher or ability that asks.</summary>
    public IActor? Requester;
    /// <summary>The unit that dropped the bomb; filled in as it does.</summary>
    public IActor? UsingBlastrix;
    public ItemKeyProvider? UsedBombItemKeyProvider;
    public bool ByPassCooldown;
}
