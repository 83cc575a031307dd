namespace Blastrix;

/// <summary>Starts an authored flow on the spawner of its own object.</summary>
[Toolkit]
public class CurveMotionItemSpawnerTester : Component
{
    [Authored] CurveMotionItemSpawnArgs _testArgs;

    public void Test() => GetComponent<ICurveMotionItemSpawner>()!.SpawnItem(_testArgs);
}

/// <summary>Starts an authored flight on the mover of its own object.</summary>
[Toolkit]
public class CurveMotionItemMoverTester : Component
{
    [Authored] CurveMotionMovementArgs _movementArgs;
    [Authored] CurveMotionItemMoverArgs _moverArgs;
    [Authored] CurveMotionOrientatingArgs _orientatingArgs;

    public void Test() => GetComponent<ICurveMotionItemMover>()!.MoveItem(_moverArgs, _movementArgs, _orientatingArgs);
}
