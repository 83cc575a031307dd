using Backend;

namespace Norvane;

/// <summary>
/// Keeps accounts, documents and files for the player: on this computer, or on a server that somebody hosts. Call it from the main
/// thread; the answers arrive there too, at once or later. Whatever it cannot do fails with a <see cref="CloudException"/>.
/// </summary>
public interface IBackend
{
    /// <summary>The server's host name, or "This computer".</summary>
    string Name { get; }
    IAccounts Accounts { get; }
    IDocuments Documents { get; }
    IFiles Files { get; }
    ILeaderboards Leaderboards { get; }
    IRemoteValues RemoteValues { get; }

    /// <summary>Restores who was signed in. Until this has ended, nothing else may be called. Needs no network.</summary>
    Task Open();
}

public enum CloudFailure
{
    /// <summary>No connection, no answer in time, or one that makes no sense. Worth another try later.</summary>
    NoAnswer,
    /// <summary>Nobody is signed in, or the session has ended.</summary>
    NotSignedIn,
    /// <summary>A wrong password or an old join code, or something that this player may not touch.</summary>
    Refused,
    /// <summary>The document to update does not exist.</summary>
    Missing,
    /// <summary>The name is taken, or another computer was faster.</summary>
    Conflict,
    /// <summary>The document or file is too large, or the player has used up all space.</summary>
    TooLarge,
    /// <summary>Too many calls or tries. Worth another try later.</summary>
    TooOften,
}

/// <summary>The message is short and can be shown to the player.</summary>
public sealed class CloudException(CloudFailure failure, string message, Exception? inner = null) : Exception(message, inner)
{
    public CloudFailure Failure => failure;

    /// <summary>Turns the refusal of a backend into an exception.</summary>
    /// <param name="status">As in HTTP.</param>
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

    /// <summary>Logs what went wrong with a call. That a server is away is no fault of the game, so it is only a warning.</summary>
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
