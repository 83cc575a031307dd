namespace Blastrix;

/// <summary>Tags a boss for the rest of the fight once its health has dropped below a share, and shows its rage.</summary>
public class State_BossRage : MonoStateComponent
{
    [Authored, Resolved] DSGetter<INumericAttribute> _health = new();
    [Authored] GenericKey _rageTag;
    [Authored] float _healthShare = 0.5f;
    /// <summary>Cracks, a roar, splinters.</summary>
    [Authored] SceneObject _look;

    protected override void OnEnter()
    {
        base.OnEnter();
        var health = _health.Required;
        _look.SetActive(false);
        health.onCurrentChanged += OnHealthChanged;
        UntilExit(() => health.onCurrentChanged -= OnHealthChanged);
        UntilExit(() => Actor.RemoveTag(_rageTag.ID));
    }

    void OnHealthChanged(IActor? cause, float old, float now)
    {
        if (now > _health.Required.CurrentMax * _healthShare || Actor.HasTag(_rageTag)) return;
        Actor.AddTag(_rageTag.ID);
        _look.SetActive(true);
    }
}

/// <summary>Shows splinters and a text for each hit on an exposed boss.</summary>
public class State_ExposedHitFeedback() : FilteredHitReactionState(0.2f)
{
    const float TextTime = 0.8f, TextRise = 0.7f;

    [Authored] GenericKey _exposedTag;
    [Authored] ParticleSystem _splinters;
    [Authored] SceneObject _text;
    [Authored] string _word = "";
    [Authored] AudioClip _sound;

    protected override void React(IActor effect)
    {
        if (!Actor.HasTag(_exposedTag)) return;
        _splinters.Play();
        PlaySoundExtension.Play(_sound, _splinters.transform.Position, 1);
        GOPool!.Retrieve(_text, _splinters.transform.Position + Vector3.UnitY, Quaternion.Identity)!
            .GetComponent<FloatingText>()!.Play(_word, FloatingText.Direction.Up, FloatingText.AnimationType.Punch, TextTime, TextRise);
    }
}
