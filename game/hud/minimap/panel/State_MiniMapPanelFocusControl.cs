namespace Blastrix;

/// <summary>Scrolls from the unit to the first requested position. If the scrolling is interrupted, it is repeated the next time.</summary>
public class State_MiniMapPanelFocusControl : MonoStateComponentWithCancellationToken
{
    const float Pause = 1, Duration = 1;

    [Authored, Resolved] DSGetter<DS_MiniMapPanel> _miniMapPanel = new();

    DS_MiniMapPanel MiniMapPanel => _miniMapPanel.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (DS_MapLoad.GlobalSingle.ActiveMap is { } map
            && DS_MiniMapGlobal.GlobalSingle.MinimapFocusRequestedPoints.GetValueOrDefault(map) is [var point, ..])
            ScrollTo(map, point, _runningTokenSource!.Token).Forget(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        MiniMapPanel.IsScrollBlockingList.Remove(this);
    }

    async Task ScrollTo(ItemKeyProvider map, Vector2Int position, CancellationToken cancelled)
    {
        MiniMapPanel.IsScrollBlockingList.Add(this);
        var start = MiniMapPanel.FocusedWorldPosition = BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY();
        await Wait.RealSeconds(Pause).For(cancelled);
        for (var time = 0f; time < Duration; time += Clock.RealDelta)
        {
            MiniMapPanel.FocusedWorldPosition = Vector2.Lerp(start, position, NorqEasing.EaseInSine(0, 1, time / Duration));
            await Wait.Frame.For(cancelled);
        }
        MiniMapPanel.FocusedWorldPosition = position;
        MiniMapPanel.IsScrollBlockingList.Remove(this);
        DS_MiniMapGlobal.GlobalSingle.RemoveFocusRequestedPoint(map, position);
    }
}
