namespace Engine;

/// <summary>
/// Loads each piece in a music file as a clip. The file defines its instruments once. Each piece is a <see cref="SoundPatch"/> whose lines
/// refer to an instrument as their voice.
/// <code>
/// { "instruments": { "Flute": [{ "release": 0.1, "volume": [0, 0.05, 1, 8, 0] }] },
///   "pieces": { "Tune": { "tempo": 90, "lines": [{ "voice": "Flute", "notes": ["G4:1 D5 B4:2"] }] } } }
/// </code>
/// </summary>
sealed class MusicLoader : IContentLoader
{
    public string Files => "music/";

    public IEnumerable<DataAsset> Load(ContentFile file) =>
        [.. file.ParseOnce(Read).Select(piece => new AudioClip(piece.Key, piece.Value))];

    internal static Dictionary<string, SoundPatch> Read(ContentFile file)
    {
        var node = ContentNode.Parse(file);
        Dictionary<string, ContentNode> instruments = [], pieces = [];
        foreach (var (section, entries) in node.Members)
        {
            var target = section switch
            {
                "instruments" => instruments,
                "pieces" => pieces,
                _ => throw entries.Wrong($"A music file has instruments and pieces, but no {section}."),
            };
            foreach (var (name, entry) in entries.Members) target[name] = entry;
        }
        return pieces.ToDictionary(piece => piece.Key, piece => SoundPatch.Read(piece.Value, instruments));
    }
}
