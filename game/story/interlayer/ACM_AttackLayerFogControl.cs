namespace Blastrix;

/// <summary>Shows fog that follows the unit horizontally, from the time it enters the chamber until it is well above or below it.</summary>
public class ACM_AttackLayerFogControl : ActorBehaviour
{
    const float VisibleWithin = 10;

    [Authored] DSGetter<DS_InterLayer> _interLayer = new();
    [Authored] SceneObject _fog;
    IActor? _player;

    protected override void WhenEnabled()
    {
        _fog.SetActive(false);
        base.WhenEnabled();
    }

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _interLayer.GetDataSet(Actor);
        RegisterUpdate(UpdateMode.Update, Follow);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        Hide();
    }

    void Follow()
    {
        var layer = _interLayer.Required;
        _player = layer.BlastrixInLayer ?? _player;
        if (!_player.IsAlive()) return;
        var (unit, fog) = (_player.MovementTransform.Position, _fog.transform.Position);
        if (!layer.IsPlayerInLayer && MathF.Abs(unit.Y - fog.Y) >= VisibleWithin) Hide();
        else
        {
            _fog.transform.Position = fog with { X = unit.X };
            _fog.SetActive(true);
        }
    }

    void Hide()
    {
        _player = null;
        if (_fog.IsAlive()) _fog.SetActive(false);
    }
}
