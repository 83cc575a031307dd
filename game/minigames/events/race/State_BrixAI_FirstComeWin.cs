namespace Blastrix;

/// <summary>
/// Drops a rival's bombs: mostly default bombs in a row, and sometimes a special one. It finishes at once and continues until it exits.
/// </summary>
public class State_BrixAI_FirstComeWin : MonoStateComponent
{
    /// <summary>With this eagerness, the rival no longer waits between two default bombs.</summary>
    const float RestlessPower = 1.25f;

    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    [Authored, Resolved] DSGetter<DS_BrixAI_FirstComeWin> _firstComeWin = new();
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrixDataset = new();
    [Authored, Resolved] DSGetter<ListDataSet<Transform>> _targets = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSVarGetter<bool> _isAirborne = new();
    [Authored] EventField<FireRequest> _fireEvent = new();
    [Authored] ItemRepresentationList _specialBombsList;
    readonly List<ItemKeyProvider> _availableSpecialBombs = [];

    DS_BrixAI_FirstComeWin Settings => _firstComeWin.Required;
    DS_Blastrix Unit => _blastrixDataset.Required;
    Vector3 Position => _physicsDataset.Required.Actor!.MovementTransform.Position;
    bool HasDefaultBomb => _inventory.Required.GetItemCount(Unit.DefaultBomb!) > 0;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(DropBombs());
        UntilExit(StopAllRoutines);
        FinishIfNot();
    }

    /// <summary>How eager the rival is: the further it is behind and the closer the goal, the more.</summary>
    public float Power
    {
        get
        {
            var behind = 0f;
            foreach (var other in ActorUtility.GetOrCreateActorGroupList(Settings.BlastrixGK.ID).MainList)
                behind = MathF.Max(behind, Position.Y - other.MovementTransform.Position.Y);
            var target = float.MaxValue;
            foreach (var transform in _targets.Required.List)
                if (transform.IsAlive()) target = MathF.Min(target, Vector3.Distance(Position, transform.Position));
            return float.Lerp(1 - Settings.CompatitionDistanceCompatitionPowerContribution, 1,
                HMath.GetPercentage(0, Settings.MaxCompatitionDistance, behind).Clamp01())
                + Settings.TargetDistanceCompatitionPowerCurve.Evaluate(target);
        }
    }

    IEnumerator DropBombs()
    {
        yield return Wait.Frame;
        while (true)
        {
            FindSpecialBombs();
            if (_availableSpecialBombs.Count > 0 && (Chance.Range(0f, 1f) < Power * Settings.SpecialBombUseProbability || !HasDefaultBomb))
            {
                yield return StartRoutine(Drop(_availableSpecialBombs[Chance.Range(0, _availableSpecialBombs.Count)]));
                yield return Wait.Seconds(Chance.Range(Settings.MinMaxSpecialBombCooldown.X, Settings.MinMaxSpecialBombCooldown.Y));
                continue;
            }
            if (!HasDefaultBomb) yield break;
            for (var left = Chance.Range(Settings.DefaultBombUseInRow.X, Settings.DefaultBombUseInRow.Y); left > 0
                && HasDefaultBomb; left--)
            {
                yield return StartRoutine(Drop(Unit.DefaultBomb!));
                var pause = Chance.Range(Settings.MinMaxDefaultBombCooldown.X, Settings.MinMaxDefaultBombCooldown.Y);
                yield return Wait.Seconds((RestlessPower - Power).Clamp01() * pause);
            }
            yield return Wait.Frame;
        }
    }

    void FindSpecialBombs()
    {
        _availableSpecialBombs.Clear();
        foreach (var pair in _specialBombsList.Pairs)
            if (_inventory.Required.GetItemCount(pair.KeyProvider!) > 0) _availableSpecialBombs.Add(pair.KeyProvider!);
    }

    IEnumerator Drop(ItemKeyProvider bomb)
    {
        Unit.SelectedBombKey = bomb;
        while (_isAirborne.Value) yield return Wait.Frame;
        _fireEvent.Raise(Actor, new(Vector2.Zero));
        while (Unit.ActiveUsableInstance.IsAlive()) yield return Wait.Frame;
    }
}
