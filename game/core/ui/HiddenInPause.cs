namespace Blastrix;

/// <summary>Hides a widget of the run while a panel pauses the game.</summary>
public class HiddenInPause : FadingGroup
{
    protected override bool IsInTheWay => Clock.IsSuspended;
}
