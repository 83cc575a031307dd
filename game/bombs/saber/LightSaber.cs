namespace Blastrix;

/// <summary>A blade for cut-scenes, which needs no bomb. While active, it cuts every third frame.</summary>
public class LightSaber : Component
{
    const int FramesPerCut = 3;

    [Authored] Transform _cutTransform;
    [Authored] float _radius = 0.5f;
    [Authored] int _shapeIndex;
    [Authored] EventField<ExplosionSignalArgs> _explosion = new();
    [Authored] bool _active;
    int _cutFrame;

    public bool Active { get => _active; set => _active = value; }

    protected override void WhenTicked()
    {
        if (!_active) return;
        if (_cutFrame == FramesPerCut)
        {
            _cutFrame = 0;
            _explosion.Raise(null,
                new(_cutTransform.Position, _radius * transform.WorldScale.X, _shapeIndex, Color.White, _cutTransform.Angle,
                    onExplosionCalculated: null, shakeScreen: 0, isUrgent: true));
        }
        _cutFrame++;
    }
}
