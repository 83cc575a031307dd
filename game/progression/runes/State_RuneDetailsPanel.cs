/*
 * Fills the rune details sheet and decides when it is visible. State_SelectedRuneDetails follows
 * the panel's selected slot and restarts one reused details actor for each rune, handing it over
 * through the actor's item variable. State_RuneDetailsPanel turns that rune into texts, an icon
 * and an optional video, and releases both assets on exit.
 */
namespace Blastrix;

/// <summary>Shows a rune's name, first bonus and icon, and its preview if there is one.</summary>
public class State_RuneDetailsPanel : ItemKeyOwnerBaseState
{
    [Authored] DSVarGetter<string> _nameGetter = new();
    [Authored] AttributeModificationDisplay _attributeDisplay;
    [Authored] Label _nameText;
    [Authored] Label? _descriptionText;
    [Authored] SceneObject[] _videoAvailableSceneObjects = [];
    [Authored] SceneObject[] _videoUnAvailableSceneObjects = [];
    [Authored] VideoPlayer _videoPlayer;
    [Authored] RectTransform _videoAvailableIconSpawnPoint;
    [Authored] RectTransform _videoUnAvailableIconSpawnPoint;
    readonly RuneIcon _icon = new();
    DS_RuneItem? _videoRequested;

    protected override void OnExit()
    {
        base.OnExit();
        _icon.Clear();
        ReleaseVideo();
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        // Without a rune, what was shown before stays.
        if (itemKey is null) return;
        var rune = itemKey.GetDataSet<DS_RuneItem>();
        if (rune.AttributeTargets is [var first, ..]) _attributeDisplay.SetDisplay(first.TargetAttribute, first.Addition);
        // Removes the word "Rune" and all spaces, so "Light Saber Rune" becomes "LightSaber".
        _nameText.Text = _nameGetter.Get(itemKey.GetDefaultKeeperItemContext())!.Value.Replace("Rune", "").Replace(" ", "");
        _descriptionText?.Text = rune.Description;

        // Must run before _videoRequested is replaced, or the former clip could no longer be
        // released.
        ReleaseVideo();
        var hasVideo = rune.VideoClip.RuntimeKeyIsValid();
        // Remembered only if a request is made, so that each release has a matching request.
        _videoRequested = hasVideo ? rune : null;
        _videoRequested?.VideoClip.RequestAsset(this, OnVideoLoaded).Forget();
        foreach (var shown in _videoAvailableSceneObjects) shown.SetActive(hasVideo);
        foreach (var shown in _videoUnAvailableSceneObjects) shown.SetActive(!hasVideo);
        _icon.Show(itemKey, hasVideo ? _videoAvailableIconSpawnPoint : _videoUnAvailableIconSpawnPoint);
    }

    void OnVideoLoaded(VideoClip? clip) => _videoPlayer.Clip = clip;

    void ReleaseVideo()
    {
        if (_videoRequested is null) return;
        // The player lets go of the clip before the asset is released.
        _videoPlayer.Clip = null;
        _videoRequested.VideoClip.RequestRelease(this, OnVideoLoaded);
        _videoRequested = null;
    }
}

/// <summary>Shows the details of the rune in the selected slot, and hides them for a free slot.</summary>
public class State_SelectedRuneDetails : MonoStateComponent
{
    [Authored] Actor _details;
    IRunePanelControlService _panel = null!;

    protected override void OnGetData() => _panel = Actor.GetDataSet<IRunePanelControlService>();

    protected override void OnEnter()
    {
        // The panel opens the page before it selects the slot, so the index can still be -1 here.
        // That hides the sheet until the event brings the slot.
        Show(_panel.RuneAt(_panel.SelectingSlotIndex));
        _panel.OnSelectingSlotIndexChanged += OnSelectionChanged;
        UntilExit(() => _panel.OnSelectingSlotIndexChanged -= OnSelectionChanged);
        UntilExit(_details.StopIfNot);
    }

    // No selection means that the page is fading out; do not change it.
    void OnSelectionChanged(int slotIndex)
    {
        if (slotIndex >= 0) Show(_panel.RuneAt(slotIndex));
    }

    void Show(ItemKeyProvider? rune)
    {
        // The actor is reused, so it has to stop before it can start with another rune. The rune
        // is set just before the start, so that the states of the sheet find it when they enter.
        _details.StopIfNot();
        _details.sceneObject.SetActive(rune is not null);
        if (rune is not null)
            Actor.StartTransientUsedActor(_details, onBeforeStartActor: sheet => sheet.GetDataSet<IVar<ItemKeyProvider>>().Value = rune);
    }
}
