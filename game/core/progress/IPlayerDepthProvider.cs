namespace Blastrix;

/// <summary>The player's depth, in world units and as displayed.</summary>
public interface IPlayerDepthProvider
{
    float GetPlayerMultipliedDepth();
    float GetPlayerRawDepth();
    /// <summary>Converts a depth from world units to the displayed metres.</summary>
    float GetMultipliedDepth(float depth);
    /// <summary>Returns whether the depth lies below the great fall, where the display no longer shows a number.</summary>
    bool IsAfterRazivodFall(float depth);
}
