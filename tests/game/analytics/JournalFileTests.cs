using System.Buffers;
using System.Text;

namespace Blastrix.Tests;

public class JournalFileTests
{
    [Fact]
    public void A_full_file_replaces_the_older_one()
    {
        var folder = Directory.CreateTempSubdirectory("journal");
        try
        {
            var file = new JournalFile(Path.Combine(folder.FullName, "lines"), 8);
            foreach (var line in (string[])["1\n", "2\n", "3\n", "4\n", "5\n"])
            {
                file.Lines.Write(Encoding.UTF8.GetBytes(line));
                file.Flush();
            }
            Assert.Equal(["3\n4\n", "5\n"], file.Files.Select(File.ReadAllText));
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }
}
