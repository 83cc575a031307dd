namespace Blastrix;

/// <summary>
/// The conditions for an enemy's ability to run. Place it on the ability's blueprint, beside its actor and its pool member.
/// </summary>
public class AbilityConfig : Component
{
    /// <summary>A higher priority interrupts a lower one on the same layer.</summary>
    [Authored] int _priority;
    /// <summary>Only one ability runs per layer.</summary>
    [Authored] int _layer;
    /// <summary>In seconds of game time, counted from the ability's start.</summary>
    [Authored] float _cooldown;
    [Authored] Vector2 _rangeMinMax;
    [Authored] bool _needTarget;
    [Authored] List<GenericKey> _activationRequiredTags = [];
    [Authored] List<GenericKey> _abilityTags = [];
    [Authored] List<SceneObject> _grantedEffectsToUser = [];
    [Authored] List<SceneObject> _grantedEffectsToTargetOnHit = [];
    [Authored] List<GenericKey> _grantedTagsToUser = [];
    [Authored] List<GenericKey> _activationBlockerTagsUser = [];
    [Authored] List<GenericKey> _activationBlockerTagsTarget = [];

    IIDDefiner? _idDefiner;
    string? _cooldownTag;

    public int Priority => _priority;
    public int Layer => _layer;
    public float Cooldown => _cooldown;
    public Vector2 RangeMinMax => _rangeMinMax;
    public bool NeedTarget => _needTarget;
    public List<GenericKey> ActivationRequiredTags => _activationRequiredTags;
    public List<GenericKey> AbilityTags => _abilityTags;
    public List<SceneObject> GrantedEffectsToUser => _grantedEffectsToUser;
    public List<SceneObject> GrantedEffectsToTargetOnHit => _grantedEffectsToTargetOnHit;
    public List<GenericKey> GrantedTagsToUser => _grantedTagsToUser;
    public List<GenericKey> ActivationBlockerTagsUser => _activationBlockerTagsUser;
    public List<GenericKey> ActivationBlockerTagsTarget => _activationBlockerTagsTarget;
    public IIDDefiner IDDefiner => _idDefiner ??= GetComponent<IIDDefiner>()!;

    /// <summary>The tag that the enemy has while the ability cools down.</summary>
    public string GetCooldownTag() => _cooldownTag ??= IDDefiner.ID + "_Cooldown";

    public bool IsInRange(IActor user, IActor target)
    {
        var distance = Vector3.Distance(user.MovementTransform.Position, target.MovementTransform.Position);
        return distance >= _rangeMinMax.X && distance <= _rangeMinMax.Y;
    }
}

/// <summary>Lists an enemy's abilities by their purpose.</summary>
[Toolkit]
public class BrixEnemy_AbilityKit : Component
{
    public List<SceneObject> CombatAbilities = [];
    public List<SceneObject> StaggerAbilities = [];
}
