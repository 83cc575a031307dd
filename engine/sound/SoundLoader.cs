using System.Text.Json;

namespace Engine;

/// <summary>Makes a clip of every sound patch.</summary>
sealed class SoundLoader : IContentLoader
{
    public string Files => "sounds/";

    public IEnumerable<DataAsset> Load(ContentFile file)
    {
        try { return [new AudioClip(file.Name, SoundPatch.Read(file.Name, file.Text))]; }
        catch (FormatException error)
        {
            throw file.Wrong(error.Message, (int)((error.InnerException as JsonException)?.LineNumber ?? 0) + 1);
        }
    }
}
