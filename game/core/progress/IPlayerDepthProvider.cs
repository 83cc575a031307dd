namespace Blastrix;

/// <summary>How deep the player is, as the world measures it and as the player is told.</summary>
public interface IPlayerDepthProvider
{
    float GetPlayerMultipliedDepth();
    float GetPlayerRawDepth();
    /// <summary>The metres that are shown for a depth in world units.</summary>
    float GetMultipliedDepth(float depth);
    /// <summary>Whether the depth lies below the great fall, where nobody knows any more how deep he is.</summary>
    bool IsAfterRazivodFall(float depth);
}
