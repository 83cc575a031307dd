namespace Blastrix;

/// <summary>A post that leans and turns when it is hit, and springs back.</summary>
public class SpringPost : Component
{
    const float Stiffness = 160, Damping = 7, TurnStiffness = 25, TurnDamping = 1.6f;
    /// <summary>In degrees from upright, where it bounces off the ground, and the speed that it keeps.</summary>
    const float Flattest = 84, Bounce = 0.3f;

    Vector3 _lean, _leanSpeed;
    float _turn, _turnSpeed;

    /// <summary>The horizontal direction in which it comes to rest. The length is its angle from upright in degrees.</summary>
    public Vector3 Rest { get; set; }

    /// <summary>In degrees from upright.</summary>
    public float Angle => _lean.Length();

    /// <param name="push">A horizontal direction, in degrees per second.</param>
    /// <param name="spin">Degrees per second around itself.</param>
    public void Push(Vector3 push, float spin)
    {
        _leanSpeed += push;
        _turnSpeed += spin;
    }

    protected override void WhenTicked()
    {
        // With long steps, the spring would overshoot more and more.
        for (var left = Math.Min(Clock.Delta, 0.1f); left > 0; left -= 0.01f) Advance(Math.Min(left, 0.01f));
        var axis = Vector3.Cross(Vector3.UnitY, _lean);
        // When the post is almost upright, the axis has no direction.
        var leaning = Angle < 0.001f ? Quaternion.Identity
            : Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), float.DegreesToRadians(Angle));
        transform.LocalRotation = leaning * Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(_turn));
    }

    void Advance(float seconds)
    {
        _leanSpeed += ((Rest - _lean) * Stiffness - _leanSpeed * Damping) * seconds;
        _turnSpeed -= (_turn * TurnStiffness + _turnSpeed * TurnDamping) * seconds;
        _lean += _leanSpeed * seconds;
        _turn += _turnSpeed * seconds;
        if (Angle <= Flattest) return;
        var down = Vector3.Normalize(_lean);
        _lean = down * Flattest;
        _leanSpeed -= down * ((1 + Bounce) * Math.Max(0, Vector3.Dot(_leanSpeed, down)));
    }
}
