namespace Blastrix;

/// <summary>Everything that is to be seen on the minimap and in the strip beside the depth, and the abilities that open them.</summary>
public class DS_MiniMapGlobal : DataSet<DS_MiniMapGlobal>
{
    /// <summary>The abilities whose locks keep the minimap and the sonar closed; a map without such an item has them open.</summary>
    public ItemKeyProvider? MiniMapAbilityKey, SonarAbilityKey;

    public Dictionary<IActor, MiniMapContent> MiniMapActorContent { get; } = [];
    public Dictionary<string, MiniMapContent> MiniMapIDContent { get; } = [];
}

public class MNF_MiniMapGlobal : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MiniMapGlobal> _miniMapGlobal = new();

    public override void OnInstallManifestData(IActor? actor) => _miniMapGlobal.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_miniMapGlobal];
}

[Flags]
public enum MiniMapContentTag { None = 0, SonarDetectable = 1 }

/// <summary>One thing on the minimap.</summary>
public class MiniMapContent
{
    public Vector2 WorldPosition { get; set; }
    public MiniMapContentTag Tag { get; set; }
    /// <summary>Of two that would lie over each other in the strip beside the depth, the higher one is seen.</summary>
    public int InGamePanelDisplayPriority { get; set; }
    /// <summary>Its picture in the strip; left empty, the usual one.</summary>
    public SceneObject? CustomInGamePanelDisplay { get; set; }

    public bool IsInvisibleInSonar => !Tag.HasFlag(MiniMapContentTag.SonarDetectable);
}
