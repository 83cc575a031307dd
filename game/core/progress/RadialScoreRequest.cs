namespace Blastrix;

/// <summary>The score for one object that a blast has destroyed.</summary>
/// <param name="Radius">The blast's radius.</param>
public readonly record struct RadialScoreRequest(IActor RequestingActor, int Score, float Radius, Vector3 ScoreGainedPosition);

/// <summary>The sum of a burst of <see cref="RadialScoreRequest"/>s.</summary>
public readonly record struct RadialScoreEndArgs(float HighestRadius, Vector3 AvaragePosition, int TotalScore);
