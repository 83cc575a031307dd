/*
 * Ties a button's interactable flag to a global bool variable and tints images to match.
 * OnApplicationPrepare does the setup once, saving the image colours and subscribing. From then
 * on, variable changes and the IsControlling switch both lead to Apply.
 */
namespace Norvane;

/// <summary>Makes the button on its object interactable while a global variable is true, and dims images while it is false.</summary>
[Toolkit]
public class BoolVariableDependentButton : AmbrelApplicationBehaviour
{
    [Authored] DSVarGetter<bool> _boolVariableData = DSVarGetter<bool>.SingleGlobal();
    [Authored] bool _changeColorOnDisable;
    [Authored] Image[] _images = [];
    [Authored] float _disabledColorMultiplier = 0.8f;
    readonly Dictionary<Image, Color> _defaultColors = [];
    Button? _button;

    /// <summary>If false, the variable has no effect on the button.</summary>
    public bool IsControlling
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Apply();
        }
    } = true;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        // Set only after the variable was found, so a failed attempt can be repeated but a
        // completed setup is not.
        if (_button is not null) return;
        if (!_boolVariableData.TryGetDataSet(null))
        {
            Log.Info("Variable do not exist globally, if you are aware of this, ignore this massage", this);
            return;
        }
        if (!TryGetComponent(out _button)) return;
        // Saved before the first Apply, because dimmed colours would otherwise count as the
        // defaults.
        foreach (var image in _images) _defaultColors[image] = image.Color;
        _boolVariableData.onValueChanged += OnValueChanged;
        Apply();
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        if (_button is not null) _boolVariableData.onValueChanged -= OnValueChanged;
    }

    void OnValueChanged(IDataSetContext? context, bool old, bool value) => Apply();

    void Apply()
    {
        if (!IsControlling || !_button.IsAlive()) return;
        var isOn = _button.IsInteractable = _boolVariableData.Value;
        if (!_changeColorOnDisable) return;
        // Computed from the saved colour, so repeated calls don't darken it further; at 0.8, a red
        // of 0.5 becomes 0.4 and alpha stays.
        foreach (var (image, color) in _defaultColors) image.Color = isOn ? color : (color * _disabledColorMultiplier).WithAlpha(color.A);
    }
}
