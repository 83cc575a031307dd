/*
 * Switches a gate socket between its empty and plugged looks. The plug animation uses the plugged
 * display itself as the flying medallion, so it must end with that display back at normal scale
 * and in place. Opening shrinks the whole socket instead.
 */
namespace Blastrix;

/// <summary>One socket of a medallion gate.</summary>
public class WorldGateMedallionSlotDisplay : Component
{
    [Authored] SceneObject _pluggedDisplay, _emptyDisplay, _plugEffect;
    [Authored] Ease _plugAnimationEase = Ease.InBack;
    [Authored] float _plugAnimationDuration = 0.8f, _plugAnimationStartScale = 1.5f;
    [Authored] SimplePlaySoundSettings _plugStartSound = new(), _plugEndSound = new();

    public ItemKeyProvider? MedallionKey { get; set; }

    public void ShowPluggedDisplay() => Show(isPlugged: true);
    public void ShowEmptyDisplay() => Show(isPlugged: false);

    /// <summary>Shrinks the socket until it disappears.</summary>
    public void SetOpenedDisplay()
    {
        ShowPluggedDisplay();
        // A socket already at zero scale is done. A repeated call in mid-shrink passes this check
        // and replaces the running tween.
        if (transform.LocalScale == Vector3.Zero) return;
        Tweens.Kill(transform);
        transform.ScaleTo(0, 0.25f).Eased(Ease.InBack);
    }

    /// <summary>Flies the medallion into the socket, and completes when it has arrived.</summary>
    public async Task DoPlugAnimation(Transform start)
    {
        _plugStartSound.PlaySound(transform.Position.XY());
        var medallion = _pluggedDisplay.transform;
        (medallion.Position, medallion.LocalScale) = (start.Position, new(_plugAnimationStartScale));
        _pluggedDisplay.SetActive(true);
        // Both looks are visible during the flight; the final ShowPluggedDisplay hides the empty
        // one.
        _emptyDisplay.SetActive(true);
        _ = medallion.MoveTo(transform.Position, _plugAnimationDuration).Eased(_plugAnimationEase);
        // Waits for the time and not for the tween, so both must use the same duration.
        await Wait.Seconds(_plugAnimationDuration).For(DestroyToken);

        medallion.LocalScale = Vector3.One;
        _plugEndSound.PlaySound(transform.Position.XY());
        _ = transform.PunchScale(new(0.15f), 0.5f);
        _plugEffect.SetActive(true);
        ShowPluggedDisplay();
    }

    void Show(bool isPlugged)
    {
        _pluggedDisplay.SetActive(isPlugged);
        _emptyDisplay.SetActive(!isPlugged);
    }
}
