/*
 * Checks that a save gets the migrations it lacks, once and in order, and that a save from a later
 * version is recognised. Start plays one launch of the game: it renews the host, registers and
 * runs the migrations, and flushes the result to the folder, which stays the same. SaveNewGame
 * writes files that take their version from the migrations in use. Append adds a letter to a saved
 * text, so the text shows which migrations ran and in what order.
 */
using Engine;

namespace Norvane.Tests;

public sealed class SaveMigrationTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("saves").FullName;
    HeadlessHost host = null!;

    public SaveMigrationTests() => Restart();

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    void Restart()
    {
        // There is no host at the first call, which comes from the constructor. The folder is set
        // once the new host exists.
        host?.Dispose();
        host = new();
        Folders.Persistent = folder;
    }

    /// <summary>Appends a letter to a saved string.</summary>
    class Append(char letter) : InitializeSaveFileProcess
    {
        public bool Fails;
        public string ProcessName => $"Append {letter}";

        public void Process()
        {
            // It throws before it saves, so a failed migration leaves the text unchanged.
            if (Fails) throw new InvalidOperationException("It cannot be appended.");
            SaveStore.Local.Save("Text", "Default.save", Text + letter);
        }
    }

    static string Text => SaveStore.Local.Load("Text", "Default.save", "");

    void Start(params InitializeSaveFileProcess[] migrations)
    {
        Restart();
        SaveMigrations.Use(migrations);
        SaveMigrations.Run(migrations);
        SaveStore.Local.Flush();
    }

    void SaveNewGame()
    {
        SaveStore.Local.Save("Text", "Default.save", "-");
        SaveStore.Local.Save("Text", "Map.save", "-");
        SaveStore.Local.Flush();
    }

    [Fact]
    public void A_save_gets_the_migrations_that_are_newer_than_itself_once_and_in_order()
    {
        Append a = new('a'), b = new('b'), c = new('c');
        Start();
        SaveNewGame();
        Start(a, b);
        Assert.Equal("-ab", Text);
        Start(a, b, c);
        // The same launch again must add nothing, or the text would end in a second "c".
        Start(a, b, c);
        Assert.Equal("-abc", Text);
        // The version is one more than the number of migrations, so three give 4. Map.save is
        // raised as well, although no migration touches it.
        Assert.All(Directory.GetFiles(folder, "*.save"), file => Assert.Equal(4, SaveFormat.VersionIn(File.ReadAllBytes(file))));
    }

    [Fact]
    public void A_new_game_needs_no_migration()
    {
        Start(new Append('a'));
        SaveNewGame();
        Start(new Append('a'));
        Assert.Equal("-", Text);
    }

    [Fact]
    public void A_migration_that_fails_is_repeated_at_the_next_start_before_those_behind_it()
    {
        ExpectError("It cannot be appended");
        Start();
        SaveNewGame();
        // "a" is recorded as done, "b" fails and "c" is held back. The next launch goes on with
        // "b", so no letter is doubled or out of order.
        Start(new Append('a'), new Append('b') { Fails = true }, new Append('c'));
        Assert.Equal("-a", Text);
        Start(new Append('a'), new Append('b'), new Append('c'));
        Assert.Equal("-abc", Text);
    }

    /// <summary>
    /// The save was made with two migrations, so a game that knows one is too old for it. The array
    /// holds nulls because its length is what counts here. Default.save is deleted, so Map.save has
    /// to give the answer.
    /// </summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(2, false)]
    [InlineData(3, false)]
    public void A_save_of_a_later_version_is_recognised_by_any_of_its_files(int migrations, bool isTooNew)
    {
        Start(new Append('a'), new Append('b'));
        SaveNewGame();
        Restart();
        File.Delete(Path.Combine(folder, "Default.save"));
        SaveMigrations.Use(new InitializeSaveFileProcess[migrations]);
        Assert.Equal(isTooNew, SaveMigrations.IsTooNew(folder));
    }
}
