using System.Text;
using Backend;

namespace Blastrix;

/// <summary>
/// A bug report, with the log and a document that describes it. Until both have reached a server, the rest is kept in the folder "reports"
/// beside the saves.
/// </summary>
sealed class KeptReport
{
    /// <summary>The oldest reports are deleted when there are more.</summary>
    const int Most = 20;

    byte[]? _log;

    KeptReport(string id, Dictionary<string, object?> document, byte[]? log) => (Id, Document, _log) = (id, document, log);

    static string Folder => Path.Combine(Folders.Persistent, "reports");
    string LogFile => Path.Combine(Folder, $"Log_{Id}.txt");
    string DocumentFile => Path.Combine(Folder, $"Log_{Id}.json");

    /// <summary>The ID of the log's session.</summary>
    public string Id { get; }
    public Dictionary<string, object?> Document { get; }
    /// <summary>False if the log has already been uploaded.</summary>
    public bool HasLog => _log is not null || File.Exists(LogFile);
    public byte[] Log => _log ??= File.ReadAllBytes(LogFile);
    /// <summary>The path in the player's folder on the server.</summary>
    public string FilePath => $"PlayerLogs/Log_{Id}.txt";

    /// <summary>Creates a report of the current log, which contains the message already.</summary>
    public static KeptReport OfLog(string? message)
    {
        var (id, device) = (LogCollection.SessionId ?? "", Device.Facts);
        var report = new KeptReport(id, [], LogCollection.GetLogsAsBytes());
        report.Document["ReportTime"] = Clock.UtcTime;
        report.Document["DestinationPath"] = report.FilePath;
        report.Document["ReportMessage"] = message ?? "None";
        report.Document["AdditionalInfo"] =
            $"Device: {device.Model}, OS: {device.OperatingSystem}, App Version: {device.ApplicationVersion}";
        return report;
    }

    /// <summary>Returns the kept reports, from the oldest to the newest. Files that cannot be read are skipped.</summary>
    public static List<KeptReport> All()
    {
        var reports = new List<KeptReport>();
        if (Directory.Exists(Folder))
            foreach (var file in new DirectoryInfo(Folder).GetFiles("Log_*.json").OrderBy(file => file.LastWriteTimeUtc))
                try
                {
                    reports.Add(new(Path.GetFileNameWithoutExtension(file.Name)["Log_".Length..],
                        DocumentJson.Read(File.ReadAllText(file.FullName)), null));
                }
                catch (Exception error) when (error is IOException or UnauthorizedAccessException or BackendException)
                {
                    Engine.Log.Warning($"The kept report {file.Name} cannot be read: {error.Message}");
                }
        return reports;
    }

    /// <summary>Writes it to the disk. Returns false if that fails.</summary>
    public bool Keep(bool withLog)
    {
        try
        {
            Directory.CreateDirectory(Folder);
            if (withLog) File.WriteAllBytes(LogFile, Log);
            File.WriteAllText(DocumentFile, DocumentJson.Write(Document), Encoding.UTF8);
            foreach (var old in All().SkipLast(Most)) old.Forget();
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Engine.Log.Warning("The bug report cannot be kept: " + error.Message);
            return false;
        }
    }

    public void Forget()
    {
        ForgetLog();
        TryDelete(DocumentFile);
    }

    public void ForgetLog()
    {
        TryDelete(LogFile);
        _log = null;
    }

    static void TryDelete(string path)
    {
        try { File.Delete(path); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Engine.Log.Warning("A sent report cannot be deleted: " + error.Message);
        }
    }
}
