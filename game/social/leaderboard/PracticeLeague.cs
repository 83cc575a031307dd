using Backend;

namespace Blastrix;

/// <summary>The made-up miners with whom the player competes until joining a server. The game never presents them as real people.</summary>
public class PracticeLeague : DataAsset
{
    public List<PracticeLeagueMiner> Miners = [];

    /// <param name="shells">The list that avatar indices refer to.</param>
    public PracticeMiner[] ToPracticeMiners(List<ItemKeyProvider> shells) =>
        [.. Miners.Select(miner =>
            new PracticeMiner("Practice " + miner.Name, miner.Name, miner.Country, Math.Max(0, shells.IndexOf(miner.Shell)), miner.Title,
                miner.Total, miner.Diligence))];
}

[Serializable]
public class PracticeLeagueMiner
{
    public string Name = "";
    /// <summary>A two-letter code.</summary>
    public string Country = "";
    public ItemKeyProvider Shell;
    public int Title;
    /// <summary>The miner's experience when joining.</summary>
    public int Total;
    /// <summary>How much the miner digs on an average day; 1 is half an hour of play.</summary>
    public float Diligence;
}
