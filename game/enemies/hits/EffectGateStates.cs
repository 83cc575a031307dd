namespace Blastrix;

/// <summary>Refuses effects that do not pass a tag filter.</summary>
public class State_BrixEffectApplierTagFilter : EffectGateState
{
    [Authored] InteractionFilter _filter = new();

    public override bool HandleEffect(IActor effectActor) => _filter.CheckForTags(effectActor);
}

/// <summary>Refuses all damage and shows that the hit was blocked.</summary>
public class State_ImmuneToEffect : EffectGateState
{
    const float SoundDelay = 0.1f, TextTime = 1, TextRise = 0.5f;

    [Authored] GenericKey _damageKey;
    /// <summary>If null, damage is refused silently.</summary>
    [Authored] ParticleSystem? _blockedParticle;
    [Authored] TransformKey? _particlePositionTransformKey;
    [Authored, Resolved(Optional = true)] DSGetter<TransformRegistryDataSet> _transformRegistry = new();
    [Authored] AudioClip? _blockedSound;
    [Authored] SceneObject? _blockedFloatingText;
    [Authored] string _floatingTextTitle = "";
    /// <summary>Relative to the refused effect.</summary>
    [Authored] Vector3 _floatingTextOffset;

    public override bool HandleEffect(IActor effectActor)
    {
        if (!effectActor.HasTag(_damageKey)) return true;
        if (_blockedParticle is not null) ShowBlock(_blockedParticle, effectActor);
        return false;
    }

    void ShowBlock(ParticleSystem particle, IActor effect)
    {
        if (_particlePositionTransformKey is not null)
        {
            var place = _transformRegistry.Required.Get(_particlePositionTransformKey);
            particle.transform.SetPositionAndRotation(place.Position, place.Rotation);
            particle.transform.LocalScale = place.LocalScale;
        }
        particle.Play();
        if (_blockedSound is not null) PlaySoundExtension.Play(_blockedSound, Actor.MovementTransform.Position, 1, SoundDelay);
        if (_blockedFloatingText is null) return;
        GOPool!.Retrieve(_blockedFloatingText, effect.transform.TransformPoint(_floatingTextOffset), Quaternion.Identity)!
            .GetComponent<FloatingText>()!.Play(_floatingTextTitle, FloatingText.Direction.Up, TextTime, TextRise);
    }
}
