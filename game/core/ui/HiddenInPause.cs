namespace Blastrix;

/// <summary>Hides a widget of the run while the game stands still behind a panel.</summary>
public class HiddenInPause : FadingGroup
{
    protected override bool IsInTheWay => Clock.IsSuspended;
}
