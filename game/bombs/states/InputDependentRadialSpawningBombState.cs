namespace Blastrix;

/// <summary>
/// Throws a fan of bombs in the steering direction, which is read for each bomb. Without input, uses the direction set in content.
/// </summary>
public class InputDependentRadialSpawningBombState : RadialSpawningBombState
{
    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    Vector3? _restingDirection;

    protected override Vector3 GetInitialDirection() => CalculateInitialDirection();

    protected override Vector3 CalculateInitialDirection()
    {
        _restingDirection ??= _spawnedBomb.MiddleDirection;
        var input = _inputDataset.Required;
        var isSteered = input.HasDirectionalInput && input.InputDirection != default;
        _spawnedBomb.MiddleDirection = isSteered ? Vector2.Normalize(input.InputDirection).XYZ() : _restingDirection.Value;
        return base.CalculateInitialDirection();
    }
}
