namespace Blastrix;

/// <summary>Succeeds if the enemy has a target, or with <see cref="NoTarget"/> if it has none.</summary>
public class HasTarget : ConditionTask
{
    public bool NoTarget;

    protected override TaskResult Tick() =>
        SuccessIf(this.Owner()?.TryGetDataSet<DS_ActorTargeting>() is { } targeting && targeting.ClosestTarget is null == NoTarget);
}

/// <summary>Succeeds if the target is horizontally closer than the distance.</summary>
[Toolkit]
public class BT_DistanceToTarget : ConditionTask
{
    public float Distance;

    protected override TaskResult Tick() => SuccessIf(this.ClosestTarget() is { } target
        && MathF.Abs(target.MovementTransform.Position.X - this.Owner()!.MovementTransform.Position.X) < Distance);
}

/// <summary>Always fails: detection removes a target as it dies, so the current one is never dead.</summary>
[Toolkit]
public class BT_IsCurrentTargetDead : ConditionTask
{
    protected override TaskResult Tick() => TaskResult.Failure;
}

public class BT_HasTagCondition : ConditionTask
{
    public GenericKey TagKey;

    protected override TaskResult Tick() => SuccessIf(this.Owner() is { } owner && owner.HasTag(TagKey));
}

/// <summary>Compares one of the enemy's attributes, or its share of the maximum, with a number.</summary>
[Toolkit]
public class BT_AttributeCondition : ConditionTask
{
    public enum AttributeCompareType { Greater = 0, Less = 1, Equals = 2, NotEqual = 3 }

    [Authored] DSGetter<NumericAttributeDataSet> _attributeData = new();
    [Authored] AttributeCompareType _compareType;
    [Authored] float _number;
    [Authored] bool _isPercentage;

    protected override void WhenStarted() => _attributeData.TryGetDataSet(this.Owner());

    protected override TaskResult Tick()
    {
        if (_attributeData.Data is not { } attribute) return TaskResult.Failure;
        var value = _isPercentage && attribute.CurrentMax > 0 ? attribute.Current / attribute.CurrentMax : attribute.Current;
        var isEqual = MathF.Abs(_number - value) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(value), MathF.Abs(_number)), 8 * float.Epsilon);
        return SuccessIf(_compareType switch
        {
            AttributeCompareType.Greater => value > _number,
            AttributeCompareType.Less => value < _number,
            AttributeCompareType.Equals => isEqual,
            _ => !isEqual,
        });
    }
}

/// <summary>Succeeds once this many seconds of game time have passed since the tree started.</summary>
[Toolkit]
public class BT_TimePassedConditional : ConditionTask
{
    public float TimeThreshold = 5;
    float _startTime;

    protected override void WhenTreeStarted() => _startTime = Clock.Now;
    protected override TaskResult Tick() => SuccessIf(Clock.Now - _startTime >= TimeThreshold);
}

public class BT_IsGroupFighterManaged : ConditionTask
{
    protected override TaskResult Tick() => SuccessIf(Tree.sceneObject.RecallComponent<EnemyGroupFighter>() is { GroupIsManaged: true });
}

public class BT_MustGroupFighterAttack : ConditionTask
{
    protected override TaskResult Tick() => SuccessIf(Tree.sceneObject.RecallComponent<EnemyGroupFighter>() is { AttackToTarget: true });
}
