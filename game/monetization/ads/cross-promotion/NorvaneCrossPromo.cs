/*
 * Works out where the cross-promotion slot lies on the screen and announces it through static
 * events. ShowCrossPromoStatic moves an inactive helper rectangle to the place that the current
 * screen defines, or to its own default, measures it, stores the result in Placement and
 * PlacementRotation and raises onShow. While the slot is showing, a change of the screen's
 * rectangle runs hide and show again. Without an instance the static calls do nothing.
 */
namespace Blastrix;

/// <summary>Positions the cross-promotion slot as the current screen defines it, and raises its events. It draws nothing itself.</summary>
public class NorvaneCrossPromo : InjectionPersistentSingleton<NorvaneCrossPromo>
{
    /// <summary>The rectangle that the current screen reserves for the slot, if any.</summary>
    [Authored] DSVarGetter<RectTransform> _crossPromoSimulator = new();
    [Authored] RectTransform _crossPromoRect;
    Vector3 _defaultPos;
    Quaternion _defaultRot = Quaternion.Identity;
    bool _isShowing;

    static NorvaneCrossPromo() => Statics.OnReset(() => onShow = onHide = null);

    public static event Action? onShow;
    public static event Action? onHide;

    /// <summary>The last position of the slot, in percent of the screen and without its rotation.</summary>
    public Rect Placement { get; private set; }
    /// <summary>In degrees, from 0 to 360.</summary>
    public float PlacementRotation { get; private set; }

    protected override void OnInitializeInjected()
    {
        base.OnInitializeInjected();
        (_defaultPos, _defaultRot) = (_crossPromoRect.LocalPosition, _crossPromoRect.LocalRotation);
        if (_crossPromoSimulator.TryGetDataSet(null)) _crossPromoSimulator.onValueChanged += OnCrossPromoSimChanged;
        _crossPromoRect.sceneObject.SetActive(false);
    }

    protected override void OnInstanceDestroyedInjected()
    {
        base.OnInstanceDestroyedInjected();
        _crossPromoSimulator.Data?.onValueChanged -= OnCrossPromoSimChanged;
        HideCrossPromo();
        Log.Info("OnDestroy - " + this);
    }

    public static void ShowCrossPromoStatic()
    {
        if (instance is not { } slot) return;
        slot.ShowCrossPromo();
        // The static pair maintains this flag. A direct call of the instance method leaves it as
        // it is, and OnCrossPromoSimChanged goes by it.
        slot._isShowing = true;
    }

    public static void HideCrossPromoStatic()
    {
        if (instance is not { } slot) return;
        slot.HideCrossPromo();
        slot._isShowing = false;
    }

    /// <summary>
    /// Takes position and rotation from the screen's rectangle but keeps the size of
    /// _crossPromoRect. The local position is copied unconverted, so it fits only if both parents
    /// have matching coordinates.
    /// </summary>
    public void ShowCrossPromo()
    {
        var simulated = _crossPromoSimulator.Data?.Value.OrNull();
        var rotation = simulated?.LocalRotation ?? _defaultRot;
        _crossPromoRect.LocalPosition = simulated?.LocalPosition ?? _defaultPos;
        // The rotation is removed for the measurement, so that the tilt does not enter the box,
        // and is reported separately.
        _crossPromoRect.LocalRotation = Quaternion.Identity;
        var (slot, screen) = (_crossPromoRect.RectIn(transform), ((RectTransform)transform).Rect);
        _crossPromoRect.LocalRotation = rotation;

        var right = Vector3.Transform(Vector3.UnitX, rotation);
        // Subtracting screen.Min moves the origin to the screen's corner. With a screen from
        // (-540, -960) of size 1080 x 1920, a slot from (-270, -480) of size 540 x 480 gives the
        // corner 25, 25 and the size 50, 25.
        var (corner, size) = ((slot.Min - screen.Min) / screen.Size * 100, slot.Size / screen.Size * 100);
        // Atan2 gives -180 to 180 degrees; adding 360 and taking the remainder turns -90 into 270
        // and leaves 30 as it is.
        ShowCrossPromo(corner.X, corner.Y, size.X, size.Y, (float.RadiansToDegrees(MathF.Atan2(right.Y, right.X)) + 360) % 360);
    }

    public void ShowCrossPromo(float xPercentage, float yPercentage, float widthPercentage, float heightPercentage, float rotation)
    {
        (Placement, PlacementRotation) = (new(xPercentage, yPercentage, widthPercentage, heightPercentage), rotation);
        // Raised last, because the event has no arguments and listeners must read the new position
        // from the properties.
        onShow?.Invoke();
    }

    public void HideCrossPromo() => onHide?.Invoke();

    /// <summary>
    /// The new rectangle is read again from the variable, not from the argument. If the slot is not
    /// showing, nothing needs to be done, as the next show reads it anyway.
    /// </summary>
    void OnCrossPromoSimChanged(IDataSetContext? context, RectTransform old, RectTransform rect)
    {
        if (!_isShowing) return;
        HideCrossPromo();
        ShowCrossPromo();
    }
}
