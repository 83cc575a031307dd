using Engine;
using Engine.Tests;

namespace Blastrix.Tests;

public class PlayerNameTests : GameTest
{
    [Theory]
    [InlineData("  Ann  ", "Ann")]
    [InlineData("abcdefghijklmnopqrst!!!", "abcdefghijklmnopqrst")]
    [InlineData("abcdefghijklmnopqr!!!stu", "abcdefghijklmnopqr")] // shortened before the invalid characters are removed
    [InlineData("a!b", "ab")]
    [InlineData("a ! b", "a  b")]
    [InlineData("a   b", "a  b")]
    [InlineData("<size=900>A\n\tB", "size900AB")]
    [InlineData("!?", "?")]
    [InlineData("!!", "")]
    [InlineData("", "")]
    [InlineData(null, "")]
    // Never half an emoji.
    [InlineData("x👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷", "x👷👷👷👷👷👷👷👷👷")]
    public void A_name_is_cleaned(string? typed, string expected) =>
        Assert.Equal(expected, BlastrixPlayerInformation.ValidatePlayerName(typed));

    [Theory]
    [InlineData("zork", "Zorkish", "****ish", "Z***ish", "ish")]
    [InlineData("zork zorkon", "Zorkon", "******", "Z*****", "")] // the longer word is replaced first
    [InlineData("zo", "zozo zo", "zozo **", "zozo z*", "zozo ")]  // a short word only counts as a separate word
    [InlineData("zo", "a Zo!", "a **!", "a Z*!", "a !")]
    [InlineData("zo", "zoo", null, null, null)]
    public void A_bad_word_is_found_and_censored(string words, string text, string? stars, string? firstLetter, string? removed)
    {
        SetWords($$"""{ "en": ["{{words.Replace(" ", "\", \"")}}"], "ISS": [] }""");
        Assert.Equal(stars is not null, text.HasBadWord());
        Assert.False(text.HasBadWord(LanguageCode.sv));
        Assert.Equal((stars ?? text, firstLetter ?? text, removed ?? text),
            (text.CensorBadWords(), text.CensorBadWords(CensorType.FirstLetterOnly), text.CensorBadWords(CensorType.RemoveWord)));
    }

    [Fact]
    public void Words_of_the_game_s_own_count_in_every_language_and_outlast_the_lists()
    {
        SetWords("""{ "is": ["glorp"] }"""); // the language code of Icelandic is iss
        BadWordFilterService.AddCustomWords([" Blarg ", ""]);
        SetWords("""{ "en": ["zork"] }""");
        BadWordFilterService.Reload();
        Assert.Equal(("blarg", "zork", null),
            ("BLARG zork".GetFirstBadWord(LanguageCode.sv), "ZORK".GetFirstBadWord(), "glorp".GetFirstBadWord()));
        BadWordFilterService.RemoveCustomWord("blarg");
        Assert.False("blarg".HasBadWord());
    }

    [Fact]
    public void Harmless_names_pass()
    {
        Assets.Add(new TextAsset
        {
            name = "BadWordsDictionary", Text = File.ReadAllText(Path.Combine(Folders.Content, "social/names/BadWordsDictionary.txt"))
        });
        Assert.True("You FUCKER".HasBadWord());
        Assert.True("Hurensohn".HasBadWord());
        string[] names = ["Matsushita", "Scunthorpe", "Slutsky", "Dickinson", "Hancock", "Peacock", "Cassandra", "Essex", "Penistone",
            "Lightwater", "Ignazio", "Nazim",
            "Kikelomo", "Thure", "Therapist", "Titus", "Cummings", "Fagan", "Torpedo", "Raccoon", "Nigeria", "Analise", "Arsenal",
            "Computa", "Assad",
            .. File.ReadAllLines(Path.Combine(Folders.Content, "social/players/OpponentNames.txt"))];
        Assert.DoesNotContain(names, name => name.HasBadWord());
        Assert.All(names, name => Assert.Equal(name, BlastrixPlayerInformation.ValidatePlayerName(name)));
    }

    static void SetWords(string json) => Assets.Add(new TextAsset { name = "BadWordsDictionary", Text = json });
}
