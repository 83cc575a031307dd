/*
 * Loads .txt and .csv files alike: each loader puts the file's whole text, unparsed, into one
 * TextAsset, so table rows are not split here.
 */
namespace Engine;

/// <summary>The contents of a text or CSV file.</summary>
public sealed class TextAsset : DataAsset
{
    public string Text = "";
}

sealed class TextLoader : IContentLoader
{
    public string Files => ".txt";
    public IEnumerable<DataAsset> Load(ContentFile file) => [new TextAsset { Text = file.Text }];
}

sealed class TableLoader : IContentLoader
{
    public string Files => ".csv";
    public IEnumerable<DataAsset> Load(ContentFile file) => [new TextAsset { Text = file.Text }];
}
