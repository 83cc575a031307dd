/*
 * Places the health bar at a fixed offset from the unit in every update, with no rotation, so that
 * it does not turn with the unit.
 */
namespace Blastrix;

/// <summary>Keeps a health bar upright above a unit.</summary>
[Toolkit]
public class State_LockHealthBarTransform : MonoStateComponent
{
    static readonly Vector3 Offset = new(0, 1.2f, -0.15f);

    [Authored] RectTransform _healthBar;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, Hold);
    }

    void Hold() => _healthBar.SetPositionAndRotation(Actor.transform.Position + Offset, Quaternion.Identity);
}
