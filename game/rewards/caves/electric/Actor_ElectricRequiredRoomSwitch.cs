/*
 * Lets the player uncover a switch and turn it on with the shared confirm button. Entering the
 * area starts the reveal check, or offers the button if the switch is already revealed, and a
 * reveal offers it too. Pressing it calls TurnOn, where Switch updates the visuals and raises
 * onSwitched for the room. The room sets the starting state with a silent call after the switch
 * has begun.
 */
namespace Blastrix;

public interface IElectricRequiredRoomSwitch
{
    bool IsOn { get; }
    event Action<bool>? onSwitched;
    void TurnOn(bool isSilent);
    void TurnOff(bool isSilent);
}

/// <summary>A buried switch. When it has been uncovered, the player can turn it on from nearby.</summary>
public class Actor_ElectricRequiredRoomSwitch : Actor, IElectricRequiredRoomSwitch
{
    [Authored] ActorDetectingArea _detectingArea;
    [Authored] ACM_RevealedInTerrain? _revealedInTerrain;
    [Authored] SceneObject[] _onVisuals = [], _offVisuals = [];
    [Authored] Animator? _animator;
    [Authored] string _turnOnTrigger = "TurnOn", _turnOffTrigger = "TurnOff";
    [Authored] SimplePlaySoundSettings _switchSound = new();
    [Authored] Sprite _switchOnSprite;

    bool _isRevealed, _isPlayerInArea, _isSetUp;

    public event Action<bool>? onSwitched;

    public bool IsOn { get; private set; }

    static IInGameConfirmButton? Button => GlobalServices.TryGetService<IInGameConfirmButton>(out var button) ? button : null;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet<IElectricRequiredRoomSwitch>(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // Makes the next TurnOn or TurnOff apply in full. Without it, a first TurnOff would return
        // early, as IsOn starts out false, and leave the visuals unset.
        _isSetUp = false;
        // Without a terrain component, nothing covers the switch and it counts as revealed at
        // once. That is also why OnPlayerEnter can use the field without a null check.
        _isRevealed = _revealedInTerrain is null;
        _revealedInTerrain?.SetRevealed(false);
        _revealedInTerrain?.OnRevealed += OnRevealed;
        _detectingArea.onActorEnter += OnPlayerEnter;
        _detectingArea.onActorExit += OnPlayerExit;
        // The area is enabled first, and may already have detected the unit.
        foreach (var actor in _detectingArea.DetectedActors) OnPlayerEnter(actor, null);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _detectingArea.onActorEnter -= OnPlayerEnter;
        _detectingArea.onActorExit -= OnPlayerExit;
        _revealedInTerrain?.OnRevealed -= OnRevealed;
        if (_isPlayerInArea) OnPlayerExit(this, null);
    }

    public void TurnOn(bool isSilent)
    {
        if (!Switch(true, isSilent, _turnOnTrigger) || isSilent) return;
        _switchSound.PlaySound();
        Button?.Hide();
    }

    public void TurnOff(bool isSilent) => Switch(false, isSilent, _turnOffTrigger);

    bool Switch(bool isOn, bool isSilent, string trigger)
    {
        if (_isSetUp && IsOn == isOn) return false;
        (IsOn, _isSetUp) = (isOn, true);
        foreach (var visual in _onVisuals) visual.SetActive(isOn);
        foreach (var visual in _offVisuals) visual.SetActive(!isOn);
        // Raised for silent changes too; isSilent only holds back the animation here, and the
        // sound and the hiding of the button in TurnOn.
        onSwitched?.Invoke(isOn);
        if (!isSilent && trigger != "") _animator?.SetTrigger(trigger);
        return true;
    }

    void OnPlayerEnter(IActor actor, Collider? collider)
    {
        _isPlayerInArea = true;
        if (_isRevealed) OfferButton();
        else if (!IsOn) _revealedInTerrain!.StartRevealCheck();
    }

    void OnPlayerExit(IActor actor, Collider? collider)
    {
        _isPlayerInArea = false;
        _revealedInTerrain?.StopRevealCheck();
        if (!IsOn) Button?.Hide(); // otherwise, the door may already be using the shared button
    }

    void OnRevealed()
    {
        _isRevealed = true;
        OfferButton();
    }

    void OfferButton()
    {
        // Both entering and revealing end here, because either can come last. hideOnClick is
        // false, as TurnOn hides the button itself.
        if (_isPlayerInArea && !IsOn)
            Button?.Show("TURN ON", () => TurnOn(isSilent: false), transform, 0, _switchOnSprite, "Confirm", hideOnClick: false);
    }
}
