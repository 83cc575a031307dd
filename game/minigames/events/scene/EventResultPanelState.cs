namespace Blastrix;

/// <summary>The base class of the panels before and after an event, which lead back to the last world.</summary>
public abstract class EventPanelState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_MapLoadPersistent> _mapLoad = DSGetter<DS_MapLoadPersistent>.SingleGlobal();
    [Authored] AsyncEventField<MapRequestArgs> _mapRequest = new();

    protected void GoHome() =>
        _mapRequest.TryStartSequencedEvent(Actor, null,
            new(HInventoryExtensions.GetItemKeyProviderFromItemKey(_mapLoad.Required.LastMapKey.Value!)));
}

/// <summary>The base class of the panels for an event's result, which show the player's unit.</summary>
public abstract class EventResultPanelState : EventPanelState
{
    [Authored, Resolved] DSVarGetter<string> _selectedSkin = DSVarGetter<string>.SingleGlobal();
    SceneObject? _model;

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        if (_model is null) return;
        _model.GetComponent<IActor>()?.StopIfNot();
        Objects.Destroy(_model);
        _model = null;
    }

    protected IActor ShowModel(RectTransform place)
    {
        var skin = HInventoryExtensions.TryGetItemKeyProviderFromItemKey(_selectedSkin.Value ?? "", out var known)
            ? known
            : DS_PlayerShellSkinLogic.GlobalSingle.DefaultPlayerSkin!;
        _model = Objects.Clone(skin.GetDataSet<DS_BlastrixSkinItem>().UIModel!, place);
        var rect = (RectTransform)_model.transform;
        rect.ResetLocalPosRot();
        rect.LocalScale = Vector3.One;
        rect.Fill();
        return _model.GetComponent<IActor>()!;
    }
}

/// <summary>The panel for a lost event.</summary>
public class State_EventLosePanel : EventResultPanelState
{
    const float Tilt = 22.5f;

    [Authored] Button _nextButton;
    [Authored] Label _text;
    [Authored] RectTransform _blastrixSpawnPoint;

    protected override void OnEnter()
    {
        base.OnEnter();
        _nextButton.Clicked += GoHome;
        UntilExit(() => _nextButton.Clicked -= GoHome);
        if (DS_EventMapGlobal.GlobalSingle.LoseText is { } text) _text.Text = text;
        var model = ShowModel(_blastrixSpawnPoint);
        model.InitializeIfNot();
        model.GetDataSet<DS_BlastrixSkinUIModel>().DestroyImages?.SetActive(true);
        model.transform.Rotation = Rotations.AboutZ(Tilt);
    }
}
