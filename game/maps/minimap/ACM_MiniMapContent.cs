/*
 * Keeps the actor registered in DS_MiniMapGlobal while its renderer content is active and the
 * behaviour runs. SetRegistered adds or removes the entry, called at start, at stop and by
 * OnActiveChanged. ShowDiscovery then sets the icon, on registration and again at OnDiscovered.
 */
namespace Blastrix;

/// <summary>Shows its actor on the minimap, with a different icon after it has been discovered.</summary>
public class ACM_MiniMapContent : ACM_MiniMapDiscoveredContent
{
    [Authored] SceneObject? _discoveredBlueprint;
    [Authored] SceneObject? _undiscoveredBlueprint;
    [Authored] MiniMapContentTag _miniMapContentTag;
    [Authored] SceneObject? _inGameDepthContentBlueprint;
    [Authored] SceneObject? _discoverdSceneObjectToActivate;
    [Authored] SceneObject? _undiscoverdSceneObjectToActivate;

    DS_MiniMapGlobal? _miniMapMapGlobal;
    MiniMapContent? _miniMapContent;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        RendererContent.OnActiveChanged += SetRegistered;
        SetRegistered(IsActive);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        RendererContent.OnActiveChanged -= SetRegistered;
        SetRegistered(false);
    }

    void SetRegistered(bool isRegistered)
    {
        // Unsubscribing first keeps a repeated call with true from adding a second handler, and
        // ShowDiscovery from running once _miniMapContent is null.
        OnDiscovered -= ShowDiscovery;
        if (!isRegistered)
        {
            if (_miniMapContent?.RequestingActor is { } actor) _miniMapMapGlobal!.RemoveMiniMapContent<MiniMapContent>(actor);
            // The registry reuses removed content, so a kept reference could change another
            // actor's icon.
            _miniMapContent = null;
            return;
        }

        _miniMapMapGlobal = DS_MiniMapGlobal.GlobalSingle;
        // The blueprint is null here because ShowDiscovery sets it next, after the listeners of
        // OnMiniMapContentAdded have run.
        _miniMapContent = _miniMapMapGlobal.AddMiniMapContent<MiniMapContent>(
            Actor, null, new(RendererContent.WorldRect), MiniMapContentName, _miniMapContentTag, _inGameDepthContentBlueprint);
        ShowDiscovery();
        OnDiscovered += ShowDiscovery;
    }

    void ShowDiscovery()
    {
        var isDiscovered = IsDiscovered;
        _miniMapContent!.MiniMapPanelBlueprint = isDiscovered ? _discoveredBlueprint : _undiscoveredBlueprint;
        _discoverdSceneObjectToActivate?.SetActive(isDiscovered);
        _undiscoverdSceneObjectToActivate?.SetActive(!isDiscovered);
    }
}
