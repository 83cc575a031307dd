namespace Backend;

/// <summary>
/// Players can only mark letters as read. The game then grants the letter's rewards, so it sends a key of its own with the mark: only with
/// the same key can it repeat the call, in case the first response or the save with the rewards was lost.
/// </summary>
internal static class MailRule
{
    private const string _isRead = "IsRead", _readBy = "ReadBy";

    public static string MarkRead(string stored, string json)
    {
        var letters = DocumentJson.Read(stored);
        foreach (var (id, change) in DocumentJson.Read(json))
        {
            if (change is not Dictionary<string, object?> mark || mark.GetValueOrDefault(_isRead) is not true)
                throw new BackendException(Refusal.Malformed, "A letter can only be marked as read.");
            if (letters.GetValueOrDefault(id) is not Dictionary<string, object?> letter)
                throw new BackendException(Refusal.Missing, "There is no such letter.");
            var reader = mark.GetValueOrDefault(_readBy) as string;
            if (letter.GetValueOrDefault(_isRead) is true && letter.GetValueOrDefault(_readBy) as string != reader)
                throw new BackendException(Refusal.Conflict, "This letter was read on another computer.");
            (letter[_isRead], letter[_readBy]) = (true, reader);
        }
        return DocumentJson.Write(letters);
    }
}
