using System.Text.Json;
using System.Text.Json.Nodes;

namespace Norvane.Tests;

/// <summary>The parts of the game's content that only need the framework.</summary>
static class GameFiles
{
    static readonly HashSet<string> ownTypes = [.. typeof(Actor).Assembly.GetTypes().Select(type => type.Name)];

    public static ContentFile Read(string path) => new(path, Path.Combine(Folders.Content, path));

    /// <summary>Reads the signals without the fields of the game's classes, which are not loaded here.</summary>
    /// <param name="raisedByGame">Channels that only the game's classes raise.</param>
    public static ContentFile ReadSignals(string path, params string[] raisedByGame)
    {
        var file = JsonNode.Parse(File.ReadAllText(Path.Combine(Folders.Content, path)), null,
            new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true })!;
        var channels = file["signals"]!.AsArray();
        foreach (var channel in channels.ToArray())
        {
            JsonObject[] sides = [.. new[] { channel!["raised"], channel["heard"] }.OfType<JsonObject>()];
            foreach (var side in sides)
                foreach (var (field, _) in side.ToArray())
                    if (!ownTypes.Contains(field.Split('.')[0])) side.Remove(field);
            if (raisedByGame.Contains((string?)channel["key"])) channel["neverRaised"] = true;
            if (sides.All(side => side.Count == 0)) channels.Remove(channel);
        }
        return ContentFile.FromText(path, file.ToJsonString());
    }
}
