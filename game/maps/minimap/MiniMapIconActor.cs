namespace Blastrix;

/// <summary>
/// Base class for icons on the minimap that draw themselves from their content. The panel sets the content before the icon begins.
/// </summary>
public abstract class MiniMapIconActor : Actor
{
    protected readonly RefVar<MiniMapContent> _miniMapContent = new();

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_miniMapContent);
    }
}
