namespace Engine;

/// <summary>A text file of the content, as it stands.</summary>
public sealed class TextAsset : DataAsset
{
    public string Text = "";
}
