namespace Blastrix;

public class MiniMapContent_Pinball : MiniMapContent
{
    /// <summary>Whether the player has won all prizes there.</summary>
    public bool Completed;
}

/// <summary>A pinball cave's icon on the minimap.</summary>
public class Actor_PinballMiniMapContent : MiniMapIconActor
{
    [Authored] SceneObject _notCompleted, _completed;

    protected override void OnBegin()
    {
        base.OnBegin();
        var isCompleted = _miniMapContent.Value is MiniMapContent_Pinball { Completed: true };
        _notCompleted.SetActive(!isCompleted);
        _completed.SetActive(isCompleted);
    }
}
