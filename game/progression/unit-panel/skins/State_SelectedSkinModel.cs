namespace Blastrix;

/// <summary>Shows the UI model of the selected skin, and plays a clip when the selection changes.</summary>
public class State_SelectedSkinModel : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<string> _selectedSkin = DSVarGetter<string>.SingleGlobal();
    [Authored] RectTransform _modelParent;
    [Authored] TweenClipPlayer _changedClip;
    SceneObject? _model;

    protected override void OnEnter()
    {
        Show(_selectedSkin.Value);
        _selectedSkin.onValueChanged += OnSkinChanged;
    }

    protected override void OnExit()
    {
        _selectedSkin.onValueChanged -= OnSkinChanged;
        if (_model.IsAlive()) _model.Destroy();
    }

    void OnSkinChanged(IDataSetContext? context, string oldSkin, string skin)
    {
        Show(skin);
        _changedClip.Play();
    }

    void Show(string skinKey)
    {
        if (_model.IsAlive()) _model.Destroy();
        if (!HInventoryExtensions.TryGetItemKeyProviderFromItemKey(skinKey, out var skin)) return;
        _model = Objects.Clone(skin.GetDataSet<DS_BlastrixSkinItem>().UIModel!, _modelParent);
        ((RectTransform)_model.transform).Fill();
    }
}
