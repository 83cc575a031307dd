namespace Blastrix;

/// <summary>The player's depth, in world units and as displayed.</summary>
public interface IPlayerDepthProvider
{
    float GetPlayerMultipliedDepth();
    float GetPlayerRawDepth();
    /// <summary>Converts a depth from world units to the displayed metres.</summary>
    float GetMultipliedDepth(float depth);
}
