namespace Blastrix;

/// <summary>Vibrates when the actor's button is clicked.</summary>
[Toolkit]
public class BlastrixButtonVibrateState : EnButtonOwnerBaseState
{
    [Authored] BlastrixHapticType _hapticType = BlastrixHapticType.Medium;

    protected override void OnButtonClicked() => BlastrixHaptic.PlayPreset(_hapticType);
}
