namespace Norvane;

/// <summary>Makes the button on its object interactable while a global variable is true, and dims images while it is false.</summary>
public class BoolVariableDependentButton : AmbrelApplicationBehaviour
{
    [Authored] DSVarGetter<bool> boolVariableData = DSVarGetter<bool>.SingleGlobal();
    [Authored] bool changeColorOnDisable;
    [Authored] Image[] images = [];
    [Authored] float disabledColorMultiplier = 0.8f;
    readonly Dictionary<Image, Color> defaultColors = [];
    Button? button;

    /// <summary>While false, the button keeps its state whatever the variable does.</summary>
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
        if (button is not null) return;
        if (!boolVariableData.TryGetDataSet(null))
        {
            Log.Info("Variable do not exist globally, if you are aware of this, ignore this massage", this);
            return;
        }
        if (!TryGetComponent(out button)) return;
        foreach (var image in images) defaultColors[image] = image.Color;
        boolVariableData.onValueChanged += OnValueChanged;
        Apply();
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        if (button is not null) boolVariableData.onValueChanged -= OnValueChanged;
    }

    void OnValueChanged(IDataSetContext? context, bool old, bool value) => Apply();

    void Apply()
    {
        if (!IsControlling || !button.IsAlive()) return;
        var isOn = button.IsInteractable = boolVariableData.Value;
        if (!changeColorOnDisable) return;
        foreach (var (image, color) in defaultColors) image.Color = isOn ? color : (color * disabledColorMultiplier).WithAlpha(color.A);
    }
}
