namespace Engine;

/// <summary>Makes a clip of every sound patch.</summary>
sealed class SoundLoader : IContentLoader
{
    public string Files => "sounds/";
    public IEnumerable<DataAsset> Load(ContentFile file) => [new AudioClip(file.Name, file.ParseOnce(SoundPatch.Read))];
}
