namespace Norvane;

/// <summary>
/// The current backend: this computer, or the server that the player has joined. It is registered as a global service before the first
/// scene loads. Without it, the game runs without accounts.
/// </summary>
public sealed class BackendChoice(IBackend local, IBackend? joined = null)
{
    Task? _opening;

    /// <summary>This computer, to which the player can always return.</summary>
    public IBackend Local => local;
    public IBackend Current { get; private set; } = joined ?? local;
    public bool IsLocal => Current == local;

    /// <summary>Raised after the player has joined or left a server. The signed-in account is then a different one, or none.</summary>
    public event Action? Changed;

    /// <summary>Opens the current backend. Later calls wait for the first one.</summary>
    public Task Open() => _opening ??= Current.Open();

    /// <summary>Returns whether it is open. For callers that do not have to report an error.</summary>
    public async Task<bool> TryOpen()
    {
        try { await Open(); }
        catch (Exception) { return false; }
        return true;
    }

    /// <summary>Switches to another backend. If that cannot be opened, the old one stays.</summary>
    public async Task Use(IBackend backend)
    {
        var opening = backend.Open();
        await opening;
        if (Current != backend) Current.Leave();
        (Current, _opening) = (backend, opening);
        Changed.InvokeSafe();
    }
}
