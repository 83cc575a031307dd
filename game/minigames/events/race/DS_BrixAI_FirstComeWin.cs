namespace Blastrix;

/// <summary>How a rival in the race uses its bombs. It becomes faster when it falls behind.</summary>
public class DS_BrixAI_FirstComeWin : DataSet
{
    /// <summary>Seconds between two default bombs, before the rival's eagerness shortens them.</summary>
    public Vector2 MinMaxDefaultBombCooldown;
    public float SpecialBombUseProbability;
    public Vector2 MinMaxSpecialBombCooldown;
    /// <summary>The number of default bombs until the next chance of a special one; the upper bound is exclusive.</summary>
    public Vector2Int DefaultBombUseInRow;
    /// <summary>The group of all units in the race.</summary>
    public GenericKey BlastrixGK;
    /// <summary>The distance behind the leader at which a rival is most eager.</summary>
    public float MaxCompatitionDistance;
    /// <summary>How much of the eagerness depends on that distance.</summary>
    public float CompatitionDistanceCompatitionPowerContribution = 1;
    /// <summary>Additional eagerness by the distance to the nearest target.</summary>
    public AnimationCurve TargetDistanceCompatitionPowerCurve = new();
}

public class MNF_BrixAI_FirstComeWin : TemplateSingleDataManifest<DS_BrixAI_FirstComeWin>;

/// <summary>A rival's way: down to the tube, through it, and to the prize.</summary>
public class SM_BrixAI_FirstComeWin : MoldedStateMachineComponent
{
    [Authored] StateField _moveToTube = new(), _waitTube = new(), _moveToPrize = new();
    [Authored, Resolved] DSVarGetter<bool> _movedToTube = new();
    [Authored, Resolved] DSVarGetter<bool> _movedOutOfTube = new();

    protected override StateField InitialState => _moveToTube;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_moveToTube, _waitTube, () => _movedToTube.Value);
        AddCallbackTransition(_waitTube, _moveToPrize, () => _movedOutOfTube.Value);
    }
}
