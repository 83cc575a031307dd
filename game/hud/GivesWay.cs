namespace Blastrix;

/// <summary>Hides a notice while a panel of the given layers, or a button over an object in the world, needs its place.</summary>
public class GivesWay : HiddenUnderPanels
{
    protected override bool IsInTheWay => base.IsInTheWay || ACS_WorldTransformFollowingButton.IsAnyOver((RectTransform)transform);
}
