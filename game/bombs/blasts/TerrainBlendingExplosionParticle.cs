namespace Blastrix;

/// <summary>Gives an effect the colour of the ground at its position.</summary>
public class TerrainBlendingExplosionParticle : Component
{
    /// <summary>A particle system that gets the colour.</summary>
    public struct ParticleColorSetup
    {
        public ParticleSystem ParticleSystem;
    }

    [Authored] ParticleColorSetup[] _particleColorSetups = [];
    /// <summary>The range of brightness factors from which each particle gets a random one.</summary>
    [Authored] Vector2 _colorMinMaxMultiplier = new(0.75f, 1.25f);
    ParticleSystem? _particleSystem;

    protected override void WhenCreated() => _particleSystem = GetComponent<ParticleSystem>();

    public void SetColor(Color color)
    {
        foreach (var setup in _particleColorSetups)
        {
            var now = setup.ParticleSystem.Color;
            setup.ParticleSystem.Color = new((color * _colorMinMaxMultiplier.X).WithAlpha(now.From.A),
                (color * _colorMinMaxMultiplier.Y).WithAlpha(now.To.A));
        }
        PlayParticle();
    }

    /// <summary>Uses the colour of the first cell in the list; white if it is empty.</summary>
    public void SetColorOf(List<IActor>? cutForegrounds) =>
        SetColor(cutForegrounds is [var first, ..] && DS_TerrainCellItem.Of(first) is { } ground ? ground.RepresentedColor : Color.White);

    public void PlayParticle() => _particleSystem?.Play();
}

/// <summary>Colours an effect that does not come from a bomb by the ground around it.</summary>
public class AutoPlayTerrainBlendingExplosionParticle : Component
{
    const float Reach = 0.5f;

    [Authored] Color _defaultColor = Color.White;
    [Authored] TerrainBlendingExplosionParticle _blendingExplosionParticle;
    [Authored] bool _playOnEnable;
    readonly Collider[] _overlapResults = new Collider[10];

    protected override void WhenEnabled()
    {
        if (_playOnEnable) PlayParticle();
    }

    public void PlayParticle() => _blendingExplosionParticle.SetColor(FindColor());

    Color FindColor()
    {
        var found = Physics.OverlapCircle(transform.Position.XY(), Reach, QueryFilter.Everything, _overlapResults);
        for (var i = 0; i < found; i++)
            if (DS_TerrainCellItem.Of(BombExplosionVFXState.GetActorFrom(_overlapResults[i])) is { PlayPostParticleVFX: true } ground)
                return ground.RepresentedColor;
        return _defaultColor;
    }
}

/// <summary>The dust on rock that a blast has cut. Not every kind of rock has dust.</summary>
public class BlastrixTerrainDestructionVFX : TerrainBlendingExplosionParticle
{
    [Authored] ParticleSystem _explosionParticle;
    /// <summary>Placed at the offset in the direction away from the blast, and rotated that way.</summary>
    [Authored] Transform? _offsetTransform;
    [Authored] float _offset;
    /// <summary>Only shown for ground with dust.</summary>
    [Authored] SceneObject[] _postParticles = [];

    public void PlayExplosionVFX(Vector2 direction, IActor interactedActor)
    {
        var ground = DS_TerrainCellItem.Of(interactedActor);
        var givesDust = ground is { PlayPostParticleVFX: true };
        if (givesDust) SetColor(ground!.RepresentedColor);
        _postParticles.SetActiveAll(givesDust);
        if (_offsetTransform.IsAlive())
        {
            var away = HVectorMath.Normalize(direction, out _).XYZ();
            _offsetTransform.LocalPosition = away * _offset;
            _offsetTransform.Up = away;
        }
        _explosionParticle.Play();
    }
}
