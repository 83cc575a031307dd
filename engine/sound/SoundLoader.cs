namespace Engine;

/// <summary>Loads each sound patch as a clip.</summary>
sealed class SoundLoader : IContentLoader
{
    public string Files => "sounds/";
    public IEnumerable<DataAsset> Load(ContentFile file) => [new AudioClip(file.Name, file.ParseOnce(SoundPatch.Read))];
}
