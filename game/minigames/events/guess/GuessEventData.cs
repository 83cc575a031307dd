namespace Blastrix;

/// <summary>The bomb of the guessing game, and how many of them it takes to reach the finish line.</summary>
public class DS_GuessEventControl : DataSet
{
    public ItemKeyProvider DefaultBomb;
    public ItemKeyProvider? ChoosenDefaultBombProvider { get; set; }
    public ItemKeyProvider? ChoosenBomb { get; set; }
    public int CorrectExplosionCount { get; set; }
}

public class MNF_GuessEventControl : MBDataSetManifest
{
    [Authored] DSInstaller<DS_GuessEventControl> _guessEventControl = new();

    public override void OnInstallManifestData(IActor? actor) => _guessEventControl.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_guessEventControl];
}

/// <summary>Where the finish line may be. All heights are in world units.</summary>
public class DS_GuessEventFinishLine : DataSet
{
    /// <summary>The terrain of the map.</summary>
    public Actor EnvironmentActor;
    /// <summary>The rows between these heights can be the last one.</summary>
    public float TopMaxY, BottomMaxY;
    public float TerrainTileHeight;
    public float FinishLineHeight;
    public float ChoosenTileYPos { get; set; }

    public IEnumerable<DS_TerrainTile> Tiles =>
        EnvironmentActor.GetDataSet<DS_Environment>().TerrainTiles.Select(tile => tile.GetDataSet<DS_TerrainTile>());
}

public class MNF_GuessEventFinishLine : TemplateSingleDataManifest<DS_GuessEventFinishLine>;

/// <summary>Whether the unit is in the goal.</summary>
public class DS_GuessEventWinTrigger : DataSet
{
    public bool IsInsideBoundaries { get; set; }
}

public class MNF_GuessEventWinTrigger : TemplateSingleDataManifest<DS_GuessEventWinTrigger>;
