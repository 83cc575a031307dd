namespace Norvane;

/// <summary>Reserved for actors that find their way by themselves. It does nothing yet.</summary>
[Toolkit]
public class PathfindingCalculator : MonoStateComponent;

/// <summary>Reserved for minds that find the way for their actor. It does nothing yet.</summary>
public class PathfindingCalculatorLite;
