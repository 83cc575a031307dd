namespace Norvane;

/// <summary>A note to whoever edits the object.</summary>
[Toolkit]
public class Comment : Component
{
    public string text = "";
    /// <summary>The kind of the comment.</summary>
    public int msg_type;
}

/// <summary>A note to whoever edits the data set or state that holds it.</summary>
public struct DescriptionNote(string note, Color color)
{
    [Authored] string _note = note;
    [Authored] Color _color = color;

    public DescriptionNote(string note) : this(note, new(1, 1, 1, 0.5f)) { }

    public void SetNoteColor(Color color) => _color = color;
    public override readonly string ToString() => _note;
}

/// <summary>Suggests a menu path and a file name for new assets of the class.</summary>
public class CreatableAsset(string assetPath, string name) : Attribute
{
    public CreatableAsset() : this("", "") { }

    public string AssetPath => menuName;
    public string Name => fileName;
    public string menuName { get; set; } = assetPath;
    public string fileName { get; set; } = name;
}

/// <summary>Orders the class among others.</summary>
public class ScriptOrder(int order) : Attribute
{
    public readonly int order = order;
}

/// <summary>Names the member.</summary>
public class VariableNameAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>Describes the title of a field for an editor.</summary>
public class TopTitleAttribute : Attribute
{
    public bool IsNameCentered = true;
    public bool LastIsReturn, BoldName, ShowGenericName, ShowNameOnPrefix, ShowTypeOnSuffix, HideNameOnMid;
    public string? PerGenericArgString, NamePrefix, NameSuffix;
    public bool SetTransform, SetName, SetParentObject, HasFoldout;
    public string FoldoutPropertyName = "IsVisible";
}
