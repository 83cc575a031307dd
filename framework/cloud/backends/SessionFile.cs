using Backend;

namespace Norvane;

/// <summary>
/// The session that a backend stores between starts. The token and the key are secrets: they are enough to sign in as this player.
/// </summary>
/// <param name="Invitation">Null for this computer's own backend.</param>
/// <param name="DeviceKey">The key with which this computer signs in to its own account.</param>
sealed record Session(string? Invitation = null, string? DeviceKey = null, string? Token = null, Account? Account = null);

/// <summary>Stores a session in a file that only the current user of this computer can read. It is never synced or logged.</summary>
sealed class SessionFile(string path)
{
    // Shared by all instances, because the game can restart while an old backend is still writing.
    static readonly Lock _writing = new();

    /// <summary>Returns null if there is no session, or it cannot be read.</summary>
    public Session? Read()
    {
        try
        {
            if (SafeFile.Read(path) is not { } bytes) return null;
            var fields = DocumentJson.Read(System.Text.Encoding.UTF8.GetString(bytes));
            var account = Text("Id") is { } id
                ? new Account(id, Text("DisplayName") ?? "", new(fields["Created"] as long? ?? 0, DateTimeKind.Utc)) : null;
            return new(Text("Invitation"), Text("DeviceKey"), Text("Token"), account);

            string? Text(string name) => fields.GetValueOrDefault(name) as string;
        }
        catch (Exception error)
            when (error is IOException or UnauthorizedAccessException or BackendException or KeyNotFoundException or ArgumentException)
        {
            Log.Warning("The stored sign-in cannot be read: " + error.Message);
            return null;
        }
    }

    /// <param name="latest">
    /// Called when it is this write's turn: of several at the same time, the last one must not store an older session.
    /// </param>
    public void Write(Func<Session> latest)
    {
        lock (_writing) Write(latest());
    }

    void Write(Session session)
    {
        var json = DocumentJson.Write(new Dictionary<string, object?>
        {
            ["Invitation"] = session.Invitation, ["DeviceKey"] = session.DeviceKey, ["Token"] = session.Token,
            ["Id"] = session.Account?.Id, ["DisplayName"] = session.Account?.DisplayName, ["Created"] = session.Account?.Created.Ticks ?? 0,
        });
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            File.Delete(path + ".tmp"); // an old one could have other permissions
            using (var file = new StreamWriter(path + ".tmp", options)) file.Write(json);
            File.Move(path + ".tmp", path, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("The sign-in cannot be stored for the next start: " + error.Message);
        }
    }

    public void Delete()
    {
        try { File.Delete(path); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("The stored sign-in cannot be deleted: " + error.Message);
        }
    }
}
