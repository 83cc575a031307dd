namespace Norvane;

/// <summary>
/// The backend in use: this computer, or the server that the player has joined. The program registers it as a global service before
/// the first scene loads; without one the game plays without accounts.
/// </summary>
public sealed class BackendChoice(IBackend local, IBackend? joined = null)
{
    Task? _opening;

    /// <summary>This computer, which is always there to go back to.</summary>
    public IBackend Local => local;
    public IBackend Current { get; private set; } = joined ?? local;
    public bool IsLocal => Current == local;

    /// <summary>Raised after the player has joined or left a server. Another account is signed in now, or none.</summary>
    public event Action? Changed;

    /// <summary>Opens the current backend. Later calls wait for the first one.</summary>
    public Task Open() => _opening ??= Current.Open();

    /// <summary>Returns whether it is open, for those who leave it to others to report an error.</summary>
    public async Task<bool> TryOpen()
    {
        try { await Open(); }
        catch (Exception) { return false; }
        return true;
    }

    /// <summary>Goes over to another backend. If that does not open, the old one stays.</summary>
    public async Task Use(IBackend backend)
    {
        var opening = backend.Open();
        await opening;
        (Current, _opening) = (backend, opening);
        Changed.InvokeSafe();
    }
}
