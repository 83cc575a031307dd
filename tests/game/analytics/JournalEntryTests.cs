namespace Blastrix.Tests;

public class JournalEntryTests
{
    [Theory]
    [InlineData(
        """{"time":"2026-03-11T12:00:00Z","kind":"design","event":"Rebase:Attempt_001:Depth:025","level":3,"coins":70,"seconds":90.5}""",
        "Rebase:Attempt_001:Depth", "25", 3)]
    [InlineData("""{"time":"2026-03-11T12:00:00Z","kind":"design","event":"Release:Map:OldQuarry"}""", "Release:Map:OldQuarry", null, null)]
    [InlineData("""{"time":"2026-03-11T12:00:00Z","kind":"event","event":"purchase","details":{"currency":"USD","value":4.99}}""",
        "purchase", "4.99", null)]
    [InlineData("""{"time":"2026-03-11T12:0""", null, null, null)]
    public void A_number_at_the_end_of_a_line_is_its_value(string line, string? name, string? value, int? level)
    {
        var entry = JournalEntry.Parse(line);
        Assert.Equal((name, value, level), (entry?.Event, entry?.Value, entry?.Level));
    }
}
