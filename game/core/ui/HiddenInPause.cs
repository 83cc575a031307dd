namespace Blastrix;

/// <summary>Hides a widget of the run while a panel or a lesson has stopped the game.</summary>
public class HiddenInPause : FadingGroup
{
    protected override bool IsInTheWay => Clock.IsSuspended || Clock.Scale == 0;
}
