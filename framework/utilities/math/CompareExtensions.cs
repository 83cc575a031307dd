/*
 * Comparisons that fit sort delegates; they all end in CompareComponentsByYPosition, which puts
 * lower Y first.
 */
namespace Norvane;

/// <summary>Sorts lists by height, with null first.</summary>
public static class CompareExtensions
{
    public static int CompareTransformsByYPosition(Transform? t1, Transform? t2) => CompareComponentsByYPosition(t1, t2);

    public static int CompareGameobjectsByYPosition(SceneObject? g1, SceneObject? g2) =>
        CompareComponentsByYPosition(g1.OrNull()?.transform, g2.OrNull()?.transform);

    /// <summary>
    /// A null height ranks below even -5, and two null heights are equal.
    /// </summary>
    public static int CompareComponentsByYPosition(Component? g1, Component? g2) =>
        Nullable.Compare(g1.OrNull()?.Pos().Y, g2.OrNull()?.Pos().Y);
}
