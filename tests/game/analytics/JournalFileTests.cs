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
            var path = Path.Combine(folder.FullName, "lines");
            File.WriteAllText(path, "0"); // the program was killed while it wrote this line
            var file = new JournalFile(path, 8);
            Write(file, "1\n");
            Assert.Equal("0\n1\n", File.ReadAllText(path));
            foreach (var line in (string[])["2\n", "3\n", "4\n"]) Write(file, line);
            Assert.Equal(["2\n3\n", "4\n"], file.Files.Select(File.ReadAllText));
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    static void Write(JournalFile file, string line)
    {
        file.Lines.Write(Encoding.UTF8.GetBytes(line));
        file.Flush();
    }
}
