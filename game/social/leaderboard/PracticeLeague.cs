using Backend;

namespace Blastrix;

/// <summary>The made-up miners against whom the player competes as long as no server is joined. Nobody is told that they are people.</summary>
public class PracticeLeague : DataAsset
{
    public List<PracticeLeagueMiner> Miners = [];

    /// <param name="shells">What avatar indexes refer to.</param>
    public PracticeMiner[] ToPracticeMiners(List<ItemKeyProvider> shells) =>
        [.. Miners.Select(miner => new PracticeMiner("Practice " + miner.Name, miner.Name, miner.Country, Math.Max(0, shells.IndexOf(miner.Shell)), miner.Title, miner.Total, miner.Diligence))];
}

[Serializable]
public class PracticeLeagueMiner
{
    public string Name = "";
    /// <summary>A two-letter code.</summary>
    public string Country = "";
    public ItemKeyProvider Shell;
    public int Title;
    /// <summary>The experience with which the miner joins.</summary>
    public int Total;
    /// <summary>How much is dug on an ordinary day; 1 is somebody who plays for half an hour.</summary>
    public float Diligence;
}
