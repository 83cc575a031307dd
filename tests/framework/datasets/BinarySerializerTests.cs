/*
 * Checks the binary save files of BinarySerializer: the order and types of their entries, the
 * repair from .tmp and .bak files after an interrupted write, and what can still be read from a
 * cut file. The serializer finds its files through static state, so the constructor resets that
 * state and points it to a temporary folder of the test's own. Dispose resets it again before the
 * folder goes.
 */
namespace Norvane.Tests;

public sealed class BinarySerializerTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("saves").FullName;

    public BinarySerializerTests()
    {
        Statics.Reset();
        Folders.Persistent = folder;
    }

    public void Dispose()
    {
        Statics.Reset();
        Directory.Delete(folder, recursive: true);
    }

    string PathOf(string name) => Path.Combine(folder, name);

    [Fact]
    public void Keys_keep_their_order_and_their_last_value()
    {
        // Expected errors are announced before the calls that cause them. The first comes from the
        // Save to "../slot" at the end, the second from loading "a" as an int.
        ExpectError("leads out of the save folder");
        ExpectError("Failed to deserialize key 'a'");
        Assert.Empty(BinarySerializer.GetKeys("slot"));
        Assert.False(BinarySerializer.DeleteKey("slot", "a"));
        Assert.False(BinarySerializer.FileExists("slot"));

        Assert.True(BinarySerializer.Save("slot", "a", 1));
        // "slot" and "slot.bin" name the same file. "a" keeps its first place although it is
        // written after "b" here, and its value turns from an int into a long.
        Assert.True(BinarySerializer.SaveMultiple("slot.bin", new Dictionary<string, object?> { ["b"] = "two", ["a"] = 3L }));
        Assert.Equal(["a", "b"], BinarySerializer.GetKeys("slot"));
        Assert.Equal(new Dictionary<string, object?> { ["a"] = 3L, ["b"] = "two" }, BinarySerializer.LoadAll("slot"));
        // "a" now holds a long, so loading it as an int fails and returns the default 9.
        Assert.Equal((9, "two"), (BinarySerializer.Load("slot", "a", 9), BinarySerializer.Load("slot", "b", "")));

        Assert.True(BinarySerializer.DeleteKey("slot", "a"));
        Assert.True(BinarySerializer.DeleteKey("slot", "b"));
        // Deleting the last key leaves a file of 12 bytes without entries, not a missing file.
        Assert.Equal("44534552 02000000 00000000".Replace(" ", ""), Convert.ToHexString(File.ReadAllBytes(PathOf("slot.bin"))));

        File.WriteAllText(PathOf("slot.bin.bak"), "");
        Assert.True(BinarySerializer.DeleteFile("slot"));
        Assert.Empty(Directory.GetFiles(folder));
        Assert.Throws<ArgumentException>(() => BinarySerializer.GetFilePath("../slot"));
        Assert.False(BinarySerializer.Save("../slot", "a", 1));
    }

    /// <summary>
    /// The old file holds "a" and the new one "b", so the letter found tells which of them was
    /// used. If both a .tmp and a .bak are there, the backup wins.
    /// </summary>
    [Theory]
    [InlineData(true, false, true, "a")]  // damage that a backup can repair
    [InlineData(true, false, false, "")]
    [InlineData(false, true, true, "a")]  // interrupted between the two renames of a write
    [InlineData(false, true, false, "b")] // the very first write, not yet renamed
    [InlineData(false, false, true, "a")]
    public void Reading_first_repairs_what_an_interrupted_write_left(bool hasDamaged, bool hasFresh, bool hasOld, string found)
    {
        if (hasDamaged) ExpectError("Invalid file format");
        BinarySerializer.Save("old", "a", 1);
        BinarySerializer.Save("new", "b", 2);
        if (hasDamaged) File.WriteAllText(PathOf("slot.bin"), "DSE");
        if (hasFresh) File.Copy(PathOf("new.bin"), PathOf("slot.bin.tmp"));
        if (hasOld) File.Copy(PathOf("old.bin"), PathOf("slot.bin.bak"));

        ISaveService service = new BinarySerializeSaveService();
        Assert.Equal(found == "a", service.TryGetSave<int>("a", "slot", out _));
        Assert.Equal(found, string.Concat(BinarySerializer.GetKeys("slot")));
        // The damaged file is kept under another name, even if there was no backup to replace it.
        Assert.Equal(hasDamaged, File.Exists(PathOf("slot.bin.damaged")));
    }

    [Fact]
    public void A_cut_file_keeps_its_readable_entries_and_a_locked_one_all()
    {
        ExpectError("used by another process");
        ExpectError("beyond the end of the stream");
        ExpectError("negative length");
        BinarySerializer.Save("slot", "a", 1);
        BinarySerializer.Save("slot", "b", "a longer text");
        // While the file is locked, Save must fail. If it took the unreadable file for an empty
        // one, it would replace "a" and "b".
        using (File.Open(PathOf("slot.bin"), FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            Assert.False(BinarySerializer.Save("slot", "c", 3));
            Assert.False(BinarySerializer.HasKey("slot", "a"));
        }
        Assert.Equal(["a", "b"], BinarySerializer.GetKeys("slot"));

        var whole = File.ReadAllBytes(PathOf("slot.bin"));
        // The first entry ends at byte 28. Cuts from 12 to 27 therefore give the default 0, and
        // longer ones still give 1. Each cut file must accept a new save.
        for (var length = 12; length < whole.Length; length++) Damage(whole[..length], readable: length >= 28 ? 1 : 0);
        // This makes the length negative, so not even the first entry can be read.
        whole[17] = 0xff; // the first entry's length
        Damage(whole, readable: 0);

        void Damage(byte[] content, int readable)
        {
            File.WriteAllBytes(PathOf("slot.bin"), content);
            Assert.Equal(readable, BinarySerializer.Load("slot", "a", 0));
            Assert.True(BinarySerializer.Save("slot", "c", 3));
        }
    }
}
