/*
 * Plays one-shot clips in answer to footstep events and changes of ground contact, without
 * checking anything per tick.
 */
namespace Blastrix;

/// <summary>Plays the steps, jumps and landings of a figure.</summary>
public class State_FigureSounds : MonoStateComponent
{
    [Authored] EventField<FootstepArgs> _onFootstep = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();
    [Authored] AudioSource _speaker;
    [Authored] AudioClip _step;
    [Authored] AudioClip _jump;
    [Authored] AudioClip _landing;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_onFootstep, (_, _) => _speaker.PlayOneShot(_step));
        // The local makes the exit handler unsubscribe from the same object that was subscribed
        // to.
        var movement = _movementData.Required;
        movement.onIsGroundedChanged += OnGroundedChanged;
        UntilExit(() => movement.onIsGroundedChanged -= OnGroundedChanged);
    }

    void OnGroundedChanged(IActor? actor, bool was, bool isGrounded)
    {
        // Leaving the ground without upward speed, as when stepping off an edge, stays silent.
        if (isGrounded) _speaker.PlayOneShot(_landing);
        else if (_movementData.Required.VelocityOutput.Y > 0) _speaker.PlayOneShot(_jump);
    }
}
