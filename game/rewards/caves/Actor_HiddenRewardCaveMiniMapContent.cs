/*
 * Shows one of four minimap looks for a cave, chosen once from the cave's content when the icon
 * begins.
 */
namespace Blastrix;

/// <summary>A cave's icon on the minimap, which shows the player's progress there.</summary>
public class Actor_HiddenRewardCaveMiniMapContent : MiniMapIconActor
{
    [Authored] SceneObject _caveNotFound, _caveFound, _caveRevealed, _caveCollected;

    protected override void OnBegin()
    {
        base.OnBegin();
        // Checked from the furthest step back, so a cave with all three flags set shows as
        // collected, not merely as found. Other content, or null, falls to the not-found look.
        var shown = _miniMapContent.Value switch
        {
            MiniMapContent_HiddenRewardCave { CaveCollected: true } => _caveCollected,
            MiniMapContent_HiddenRewardCave { CaveRevealed: true } => _caveRevealed,
            MiniMapContent_HiddenRewardCave { CaveFound: true } => _caveFound,
            _ => _caveNotFound,
        };
        foreach (var look in (ReadOnlySpan<SceneObject>)[_caveNotFound, _caveFound, _caveRevealed, _caveCollected])
            look.SetActive(look == shown);
    }
}

public class MiniMapContent_HiddenRewardCave : MiniMapContent
{
    public bool CaveFound, CaveRevealed, CaveCollected;
}
