namespace Blastrix;

/// <summary>Throws a rope at a target on Space or on a button, for tuning its waves.</summary>
public class GrappleTester : Component
{
    [Authored] GrappleHook _grappleHook;
    [Authored] Transform _target;

    protected override void WhenTicked()
    {
        if (Keyboard.WasPressed(Key.Space)) AutoGrapple();
    }

    public void AutoGrapple() => _grappleHook.AutoGrapple(_target);
    public void Throw() => _grappleHook.ThrowGrapple(_target);
    public void Reel() => _grappleHook.ReelGrapple(_target, isLineer: false);
}
