namespace Blastrix;

/// <summary>A terrain tile that is covered and inactive until the player has discovered it.</summary>
public class DS_HiddenTile : DataSet
{
    public bool StartHidden = true;
    /// <summary>Its height is the depth that the player is told.</summary>
    public Transform EntrancePoint;
    public SceneObject HiddenTileObject, RevealedTileObject;
    /// <summary>These only run when the tile has been discovered.</summary>
    public Actor[] HiddenTileRevealActors = [];

    public string HiddenTileID => string.IsNullOrEmpty(Actor!.CategoryID) ? Actor.ActorID : $"{Actor.CategoryID}_{Actor.ActorID}";

    public bool IsHidden
    {
        get => !Record.DiscoveredHiddenTiles.Contains(HiddenTileID);
        set
        {
            if (value) Record.DiscoveredHiddenTiles.Remove(HiddenTileID);
            else Record.AddDiscoveredHiddenTile(HiddenTileID);
        }
    }

    public static DS_HiddenTilesGlobalPersistent Record => GlobalDataSets.GetDataSet<DS_HiddenTilesGlobalPersistent>();
}

public class MNF_HiddenTile : TemplateSingleDataManifest<DS_HiddenTile>;
