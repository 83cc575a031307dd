namespace Blastrix;

/// <summary>The race: prepares the units for the variant that is being played. The first one at the goal decides the result.</summary>
public class State_EM_FirstComeWin : EventGameState
{
    /// <summary>The rivals' Power in relation to the player's; the upper bound is exclusive.</summary>
    const int WeakestRival = -3, StrongestRival = 3;
    const float EndDelay = 1;

    [Authored] DSVarGetter<ItemKeyProvider> _selectedShell = new();
    /// <summary>The event in which walls separate the lanes.</summary>
    [Authored] ItemKeyProvider _seperatorActiveEventKey;
    /// <summary>The event in which all units have another default bomb.</summary>
    [Authored] ItemKeyProvider _sawActiveEventKey;
    [Authored] ItemKeyProvider _defaultBombKey_Default, _defaultBombKey_Saw;
    [Authored] ItemKeyProvider[] _aiDefaultShells = [];
    [Authored] Trigger2DFilter _winTrigger, _loseTrigger;
    [Authored] GenericKey _blastrixAIKey;
    [Authored] float _defaultBombCountMultiplier = 4;
    [Authored] SceneObject _seperator;
    IFirstComeWinPlayerDataController _playerDataController = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        var player = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        _playerDataController = player.GetDataSet<IFirstComeWinPlayerDataController>();
        var variant = _eventMapGlobal.Required.ActiveEventMapItem;
        _seperator.SetActive(variant == _seperatorActiveEventKey);
        var hasSaws = variant == _sawActiveEventKey;
        var bombs = hasSaws ? _defaultBombKey_Saw : _defaultBombKey_Default;

        foreach (var rival in ActorUtility.GetOrCreateActorGroupList(_blastrixAIKey.ID).MainList)
        {
            _selectedShell.Get(rival)!.Value = _aiDefaultShells[Chance.Range(0, _aiDefaultShells.Length)];
            var power = _playerDataController.PlayerPowerUpgradeLevel + Chance.Range(WeakestRival, StrongestRival);
            rival.GetDataSet<IBlastrixAttributeLevelSetter>().SetUpgradeLevelOfAttribute(BlastrixAttributeType.Power, Math.Max(power, 1));
            Arm(rival, bombs);
            // A saw only moves on while it is steered.
            if (hasSaws) rival.GetDataSet<DS_BrixAI_DirectedMoving>().DirectionChangeInputValue = AnimationCurve.Constant(0, 1, 1);
        }
        Arm(player, bombs);

        _winTrigger.Register(OnPlayerArrived);
        UntilExit(() => _winTrigger.Unregister(OnPlayerArrived));
        _loseTrigger.Register(OnRivalArrived);
        UntilExit(() => _loseTrigger.Unregister(OnRivalArrived));
    }

    void Arm(IActor unit, ItemKeyProvider provider)
    {
        var (data, supply) = (unit.GetDataSet<DS_Blastrix>(), provider.GetDataSet<DS_DefaultBombProvider>());
        data.DefaultBombProvider = provider;
        data.SelectedBombKey = supply.UsedBombKey;
        unit.GetDataSet<IInventory>().SetItemCount(supply.UsedBombKey, (_defaultBombCountMultiplier * supply.DefaultBombCount).RoundToInt(),
            saveImmediately: false);
    }

    void OnPlayerArrived(Collider collider, IActor? unit) => End(isWon: true, EndDelay);
    void OnRivalArrived(Collider collider, IActor? unit) => End(isWon: false, EndDelay, LoseText());

    string LoseText()
    {
        var rivals = ActorUtility.GetOrCreateActorGroupList(_blastrixAIKey.ID).MainList;
        var distance = DistanceToPrize(BRIXPlayerHelper_Blastrix.MovementTransform);
        return rivals.Count(rival => DistanceToPrize(rival.MovementTransform) < distance) switch
        {
            <= 1 => "Second place. That was close!",
            2 => "Third place. Keep digging, and steer for the tube.",
            _ => "Last place. Keep digging, and steer for the tube.",
        };
    }

    float DistanceToPrize(Transform unit) => Vector3.Distance(unit.Position, _winTrigger.transform.Position);
}
