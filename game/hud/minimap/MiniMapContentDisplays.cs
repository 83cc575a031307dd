namespace Blastrix;

/// <summary>Installs the variable through which the minimap panel tells an icon which content it shows.</summary>
public class MNF_MiniMapContentVar : TemplateSingleDataManifest<RefVar<MiniMapContent>>;

public interface IMiniMapContentDisplay
{
    void ConfigureMiniMapContentDisplay(IActor worldObject);
}

/// <summary>Shows the icon of a world object's item.</summary>
public class ItemKeyProviderMiniMapContentDisplay : Component, IMiniMapContentDisplay
{
    [Authored] Image _iconImage;

    IconRequester_Images? _iconRequester;

    protected override void WhenDisabled() => ReleaseIcon();

    public void ConfigureMiniMapContentDisplay(IActor worldObject)
    {
        ReleaseIcon();
        _iconRequester = new(_iconImage);
        _iconRequester.Request(worldObject.GetVariable<ItemKeyProvider>().Value);
    }

    void ReleaseIcon()
    {
        _iconRequester?.Release();
        _iconRequester = null;
    }
}

/// <summary>Passes the actor of the icon's content to the display on its object: the actor that has registered it, or its pack.</summary>
public class ACM_ConfigureMiniMapContentDisplay : ActorBehaviour
{
    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var content = Actor.GetDataSet<RefVar<MiniMapContent>>().Value;
        var worldObject = content is MiniMapContent_BuriedTerrainSpawnedItem item ? item.TerrainSpawnedItemPack!.Actor
            : content.RequestingActor;
        if (worldObject is not null) GetComponent<IMiniMapContentDisplay>()!.ConfigureMiniMapContentDisplay(worldObject);
    }
}

/// <summary>Stretches images to the area that the icon's content covers on the minimap.</summary>
public class ACM_SetMiniMapContentDisplaySize : ActorBehaviour
{
    [Authored] List<RectTransform> _sizeImages = [];
    [Authored] bool _setXSize;
    [Authored] bool _setYSize;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var content = Actor.GetDataSet<RefVar<MiniMapContent>>().Value;
        var size = content.Positioning.WorldBounds.Size * DS_MiniMapGlobal.MinimapPanelUIUnitMultiplier;
        foreach (var image in _sizeImages)
            image.SizeDelta = new(_setXSize ? size.X : image.SizeDelta.X, _setYSize ? size.Y : image.SizeDelta.Y);
    }
}
