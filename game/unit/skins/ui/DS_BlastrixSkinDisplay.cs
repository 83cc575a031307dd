namespace Blastrix;

/// <summary>The container for a skin's model in the selection list.</summary>
[Toolkit]
public class DS_BlastrixSkinDisplay : DataSet
{
    public SceneObject LockedGO, UnlockedGO, Platform;
    public Transform SpawnParent;
    public Image PlatformImage;
    /// <summary>The tints of a locked skin's model and platform.</summary>
    public Color LockedColor = Color.White, PlatformLockedColor = Color.White;
    /// <summary>Set by the list entry.</summary>
    [RunTime] public IActor? ModelInstance;

    public Image[] Images => ModelInstance?.GetDataSet<DS_BlastrixSkinUIModel>().AllImages ?? [];
}

[Toolkit]
public class MNF_BlastrixSkinDisplay : TemplateSingleDataManifest<DS_BlastrixSkinDisplay>;
