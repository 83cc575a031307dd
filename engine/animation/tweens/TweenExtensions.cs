/*
 * Starts tweens on values of transforms, graphics, sounds and bodies, by two routes. Methods with
 * an absolute goal pass a getter, a setter and the goal to Tweens.To, or jump to the goal along a
 * path. Punches, shakes and TurnBy instead hand an IWay to Move, Scale or Turn, and it adds an
 * offset to the start value. The tween's constructor registers it, so the call alone starts it,
 * and options such as Delayed or Eased belong in the same chain, before the first update reads the
 * start value.
 */
namespace Engine;

/// <summary>
/// Tweens for common values. Each belongs to the component whose value it changes, so killing the tweens of a transform does not affect
/// those of its image.
/// </summary>
public static class TweenExtensions
{
    /// <summary>
    /// The goal is fixed at the call, but the start is read only when the delay is over, so the
    /// path begins wherever the transform is by then.
    /// </summary>
    public static Tween MoveTo(this Transform target, Vector3 position, float seconds) =>
        Tweens.To(target, static t => t.Position, static (t, value) => t.Position = value, position, seconds);

    /// <summary>
    /// The setter reads the position again in each step and replaces only X. Tweens for X, Y and Z
    /// can therefore run together on one transform, while a MoveTo beside them would write all
    /// three axes.
    /// </summary>
    public static Tween MoveXTo(this Transform target, float x, float seconds) =>
        Tweens.To(target, static t => t.Position.X, static (t, value) => t.Position = t.Position with { X = value }, x, seconds);

    public static Tween MoveYTo(this Transform target, float y, float seconds) =>
        Tweens.To(target, static t => t.Position.Y, static (t, value) => t.Position = t.Position with { Y = value }, y, seconds);

    public static Tween MoveZTo(this Transform target, float z, float seconds) =>
        Tweens.To(target, static t => t.Position.Z, static (t, value) => t.Position = t.Position with { Z = value }, z, seconds);

    /// <summary>
    /// Writes the same property as PunchPosition and ShakePosition. If they run together, the tween
    /// created last has the last word in each frame.
    /// </summary>
    public static Tween MoveLocalTo(this Transform target, Vector3 position, float seconds) =>
        Tweens.To(target, static t => t.LocalPosition, static (t, value) => t.LocalPosition = value, position, seconds);

    public static Tween MoveLocalXTo(this Transform target, float x, float seconds) =>
        Tweens.To(target, static t => t.LocalPosition.X, static (t, value) => t.LocalPosition = t.LocalPosition with { X = value },
            x, seconds);

    public static Tween MoveLocalYTo(this Transform target, float y, float seconds) =>
        Tweens.To(target, static t => t.LocalPosition.Y, static (t, value) => t.LocalPosition = t.LocalPosition with { Y = value },
            y, seconds);

    public static Tween MoveLocalZTo(this Transform target, float z, float seconds) =>
        Tweens.To(target, static t => t.LocalPosition.Z, static (t, value) => t.LocalPosition = t.LocalPosition with { Z = value },
            z, seconds);

    /// <summary>Jumps to the position, in one or more jumps of this height.</summary>
    public static Tween JumpTo(this Transform target, Vector3 position, float height, float seconds, int jumps = 1) =>
        new PathTween<Transform>(target, static t => t.Position, static (t, value) => t.Position = value,
            new Jumps(position, height, jumps), seconds);

    public static Tween ScaleTo(this Transform target, Vector3 scale, float seconds) =>
        Tweens.To(target, static t => t.LocalScale, static (t, value) => t.LocalScale = value, scale, seconds);

    /// <summary>
    /// Sets all three axes to the same goal, so uneven proportions are lost: (1, 2, 1) scaled to 2
    /// ends at (2, 2, 2).
    /// </summary>
    public static Tween ScaleTo(this Transform target, float scale, float seconds) => target.ScaleTo(new Vector3(scale), seconds);

    /// <summary>Rotates by the shorter way.</summary>
    public static Tween TurnTo(this Transform target, Quaternion rotation, float seconds) =>
        Tweens.To(target, static t => t.Rotation, static (t, value) => t.Rotation = value, rotation, seconds);

    /// <summary>
    /// The angle becomes a quaternion first, so full turns do not count and the shorter way is
    /// taken: from 0 to 270 degrees it turns back by 90. Use TurnBy for a given direction or
    /// several turns.
    /// </summary>
    public static Tween TurnTo(this Transform target, float degrees, float seconds) => target.TurnTo(Rotations.AboutZ(degrees), seconds);

    public static Tween TurnLocalTo(this Transform target, Quaternion rotation, float seconds) =>
        Tweens.To(target, static t => t.LocalRotation, static (t, value) => t.LocalRotation = value, rotation, seconds);

    public static Tween TurnLocalTo(this Transform target, float degrees, float seconds) =>
        target.TurnLocalTo(Rotations.AboutZ(degrees), seconds);

    /// <summary>Rotates by this many degrees, which can be several full turns.</summary>
    public static Tween TurnBy(this Transform target, float degrees, float seconds) => Turn(target, new Step(new(0, 0, degrees)), seconds);

    /// <summary>
    /// Moves out by the distance and swings back, weaker each time. Elasticity (0 to 1) is how far it swings past the start, and vibrato
    /// the number of swings per second.
    /// </summary>
    public static Tween PunchPosition(this Transform target, Vector3 way, float seconds, float vibrato = 10, float elasticity = 1) =>
        Move(target, new Punch(way, seconds, vibrato, elasticity), seconds);

    /// <summary>
    /// The growth is added to the scale, not multiplied. With 1 second and vibrato 10 there are 10
    /// swings, and the first peaks at share 0.05, so a growth of 0.5 on a scale of 2 reaches 2 +
    /// 0.5 * 0.95 = 2.475. With elasticity 0 it never swings to the other side of the start.
    /// </summary>
    public static Tween PunchScale(this Transform target, Vector3 growth, float seconds, float vibrato = 10, float elasticity = 1) =>
        Scale(target, new Punch(growth, seconds, vibrato, elasticity), seconds);

    public static Tween PunchRotation(this Transform target, Vector3 degrees, float seconds, float vibrato = 10, float elasticity = 1) =>
        Turn(target, new Punch(degrees, seconds, vibrato, elasticity), seconds);

    /// <summary>
    /// Moves back and forth. Randomness is how far each swing can deviate from the direction of the previous one, in degrees.
    /// </summary>
    public static Tween ShakePosition(this Transform target, Vector3 strength, float seconds, float vibrato = 10, float randomness = 90,
        bool fadesOut = true) =>
        Move(target, new Shake(strength, seconds, vibrato, randomness, fadesOut), seconds);

    /// <summary>
    /// The duration goes to both the path, which derives its number of steps from it, and the
    /// tween; they must match to keep the vibrato per second. 0.5 seconds at vibrato 10 give 5
    /// steps. The first and last corners are zero, so the shake returns to the start value even if
    /// it does not fade out.
    /// </summary>
    public static Tween ShakeScale(this Transform target, Vector3 strength, float seconds, float vibrato = 10, float randomness =
        90, bool fadesOut = true) =>
            Scale(target, new Shake(strength, seconds, vibrato, randomness, fadesOut), seconds);

    /// <summary>
    /// With randomness 0, successive swings point in exactly opposite directions in X and Y. The
    /// seed is drawn once per call, so repeated passes follow the same path, while a new call gets
    /// its own.
    /// </summary>
    public static Tween ShakeRotation(this Transform target, Vector3 degrees, float seconds, float vibrato = 10, float randomness =
        90, bool fadesOut = true) =>
            Turn(target, new Shake(degrees, seconds, vibrato, randomness, fadesOut), seconds);

    /// <summary>
    /// The start is read once and the whole vector is written in each step, so changes that other
    /// code makes to the local position meanwhile are overwritten.
    /// </summary>
    static PathTween<Transform> Move(Transform target, IWay way, float seconds) =>
        new(target, static t => t.LocalPosition, static (t, value) => t.LocalPosition = value, way, seconds);

    static PathTween<Transform> Scale(Transform target, IWay way, float seconds) =>
        new(target, static t => t.LocalScale, static (t, value) => t.LocalScale = value, way, seconds);

    /// <summary>
    /// Uses Euler angles as plain numbers, because a quaternion cannot hold more than a turn.
    /// TurnBy with 720 from 30 degrees sets 390 halfway. Angles are computed from the stored start
    /// and not read back, so it does not matter if the getter wraps them.
    /// </summary>
    static PathTween<Transform> Turn(Transform target, IWay way, float seconds) =>
        new(target, static t => t.LocalEulerAngles, static (t, value) => t.LocalEulerAngles = value, way, seconds);

    public static Tween MoveAnchoredTo(this RectTransform target, Vector2 position, float seconds) =>
        Tweens.To(target, static t => t.AnchoredPosition, static (t, value) => t.AnchoredPosition = value, position, seconds);

    /// <summary>
    /// Leaves Y as it is in each step, so it can run beside MoveAnchoredYTo.
    /// </summary>
    public static Tween MoveAnchoredXTo(this RectTransform target, float x, float seconds) =>
        Tweens.To(target, static t => t.AnchoredPosition.X, static (t, value) => t.AnchoredPosition = t.AnchoredPosition with { X = value },
            x, seconds);

    public static Tween MoveAnchoredYTo(this RectTransform target, float y, float seconds) =>
        Tweens.To(target, static t => t.AnchoredPosition.Y, static (t, value) => t.AnchoredPosition = t.AnchoredPosition with { Y = value },
            y, seconds);

    /// <summary>Changes the size beyond the anchors.</summary>
    public static Tween ResizeTo(this RectTransform target, Vector2 size, float seconds) =>
        Tweens.To(target, static t => t.SizeDelta, static (t, value) => t.SizeDelta = value, size, seconds);

    public static Tween ColorTo(this Graphic target, Color color, float seconds) =>
        Tweens.To(target, static t => t.Color, static (t, value) => t.Color = value, color, seconds);

    /// <summary>
    /// Blends alpha together with the other channels. To fade separately, create the FadeTo after
    /// this tween, so that its alpha is written last in each frame.
    /// </summary>
    public static Tween ColorTo(this SpriteRenderer target, Color color, float seconds) =>
        Tweens.To(target, static t => t.Color, static (t, value) => t.Color = value, color, seconds);

    public static Tween ColorTo(this WorldText target, Color color, float seconds) =>
        Tweens.To(target, static t => t.Color, static (t, value) => t.Color = value, color, seconds);

    public static Tween FadeTo(this Graphic target, float alpha, float seconds) =>
        Tweens.To(target, static t => t.Alpha, static (t, value) => t.Alpha = value, alpha, seconds);

    public static Tween FadeTo(this CanvasGroup target, float alpha, float seconds) =>
        Tweens.To(target, static t => t.Alpha, static (t, value) => t.Alpha = value, alpha, seconds);

    /// <summary>
    /// Takes the current color in each step and replaces only its alpha, which preserves the
    /// changes of a ColorTo running beside it.
    /// </summary>
    public static Tween FadeTo(this SpriteRenderer target, float alpha, float seconds) =>
        Tweens.To(target, static t => t.Color.A, static (t, value) => t.Color = t.Color.WithAlpha(value), alpha, seconds);

    public static Tween FadeTo(this WorldText target, float alpha, float seconds) =>
        Tweens.To(target, static t => t.Alpha, static (t, value) => t.Alpha = value, alpha, seconds);

    /// <summary>
    /// Slows down towards the end by default; chain Eased(Ease.Linear) for a steady bar. An ease
    /// that overshoots also passes amounts beyond the goal to the setter.
    /// </summary>
    public static Tween FillTo(this Image target, float amount, float seconds) =>
        Tweens.To(target, static t => t.FillAmount, static (t, value) => t.FillAmount = value, amount, seconds);

    public static Tween ScrollTo(this ScrollList target, Vector2 position, float seconds) =>
        Tweens.To(target, static t => t.Position, static (t, value) => t.Position = value, position, seconds);

    /// <summary>
    /// Only sets the volume, so anything that should happen at silence, such as stopping the
    /// source, belongs in Then.
    /// </summary>
    public static Tween VolumeTo(this AudioSource target, float volume, float seconds) =>
        Tweens.To(target, static t => t.Volume, static (t, value) => t.Volume = value, volume, seconds);

    /// <summary>
    /// The tween belongs to the body, and Tweens.Kill compares references, so killing the tweens of
    /// its transform does not end this one.
    /// </summary>
    public static Tween MoveTo(this Body target, Vector2 position, float seconds) =>
        Tweens.To(target, static t => t.Position, static (t, value) => t.Position = value, position, seconds);

    /// <summary>Rotates to this angle in degrees, without going back any full turns that the body has made.</summary>
    public static Tween TurnTo(this Body target, float degrees, float seconds) =>
        Tweens.To(target, static t => t.Rotation, static (t, value) => t.Rotation = value, degrees, seconds);
}
