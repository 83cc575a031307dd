namespace Blastrix;

/// <summary>Scrolls from the unit to the first requested position. If the scrolling is interrupted, it is repeated the next time.</summary>
public class State_MiniMapPanelFocusControl : MonoStateComponentWithCancellationToken
{
    const float Pause = 1, Duration = 1;

    [Authored, Resolved] DSGetter<DS_MiniMapPanel> _miniMapPanel = new();
    /// <summary>Says that icons can be clicked. Hidden while that has no effect.</summary>
    [Authored] SceneObject _help;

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
        Block(false);
    }

    void Block(bool isBlocked)
    {
        if (isBlocked) MiniMapPanel.IsScrollBlockingList.Add(this);
        else MiniMapPanel.IsScrollBlockingList.Remove(this);
        _help.SetActive(!isBlocked);
    }

    async Task ScrollTo(ItemKeyProvider map, Vector2Int position, CancellationToken cancelled)
    {
        Block(true);
        var start = MiniMapPanel.FocusedWorldPosition = BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY();
        await Wait.RealSeconds(Pause).For(cancelled);
        for (var time = 0f; time < Duration; time += Clock.RealDelta)
        {
            MiniMapPanel.FocusedWorldPosition = Vector2.Lerp(start, position, NorqEasing.EaseInSine(0, 1, time / Duration));
            await Wait.Frame.For(cancelled);
        }
        MiniMapPanel.FocusedWorldPosition = position;
        Block(false);
        DS_MiniMapGlobal.GlobalSingle.RemoveFocusRequestedPoint(map, position);
    }
}
