using Backend;

namespace Norvane;

/// <summary>
/// Stores accounts, documents and files for the player, on this computer or on a server. Call it from the main thread. Results also arrive
/// there, at once or later. Every failure is a <see cref="CloudException"/>.
/// </summary>
public interface IBackend
{
    /// <summary>The server's host name, or "This computer".</summary>
    string Name { get; }
    /// <summary>Whether the player has signed in to it on this computer, even if the session has ended.</summary>
    bool IsJoined { get; }
    IAccounts Accounts { get; }
    IDocuments Documents { get; }
    IFiles Files { get; }
    ILeaderboards Leaderboards { get; }
    IRemoteValues RemoteValues { get; }

    /// <summary>Restores the signed-in player. Nothing else may be called until this has completed. Needs no network.</summary>
    Task Open();

    /// <summary>
    /// Called when the player moves to another backend. All calls to a server then fail, even those that are running, so that no sync or
    /// sign-in begins in one account and ends in another.
    /// </summary>
    void Leave() { }
}

public enum CloudFailure
{
    /// <summary>No connection, a timeout, or an invalid response. Can be retried later.</summary>
    NoAnswer,
    /// <summary>No player is signed in, or the session has ended.</summary>
    NotSignedIn,
    /// <summary>A wrong password, an expired join code, or no permission.</summary>
    Refused,
    /// <summary>The document to update does not exist.</summary>
    Missing,
    /// <summary>The name is already in use, or another computer has changed the data first.</summary>
    Conflict,
    /// <summary>The document or file is too large, or the player's storage is full.</summary>
    TooLarge,
    /// <summary>Too many calls or attempts. Can be retried later.</summary>
    TooOften,
}

/// <summary>The message is short and suitable for players.</summary>
public sealed class CloudException(CloudFailure failure, string message, Exception? inner = null) : Exception(message, inner)
{
    public CloudFailure Failure => failure;

    /// <summary>Converts an error response of a backend to an exception.</summary>
    /// <param name="status">An HTTP status code.</param>
    internal static CloudException Of(int status, string message) => new((Refusal)status switch
    {
        Refusal.NotSignedIn => CloudFailure.NotSignedIn,
        Refusal.Malformed or Refusal.Forbidden => CloudFailure.Refused,
        Refusal.Missing => CloudFailure.Missing,
        Refusal.Conflict => CloudFailure.Conflict,
        Refusal.TooLarge => CloudFailure.TooLarge,
        Refusal.TooOften => CloudFailure.TooOften,
        _ => CloudFailure.NoAnswer,
    }, message);

    internal static CloudException TooLarge() => new(CloudFailure.TooLarge, "The file is too large.");

    /// <summary>
    /// Logs a failed call. If a server cannot be reached, that is only a warning, because it is not an error in the game.
    /// </summary>
    internal static void Report(string text, Exception error)
    {
        if (error is CloudException) Log.Warning($"{text}: {error.Message}");
        else
        {
            Log.Error(text);
            Log.Exception(error);
        }
    }
}
