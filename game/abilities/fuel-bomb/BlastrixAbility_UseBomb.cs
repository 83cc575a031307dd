/*
 * Passes a request for the bomb's blueprint to the unit's explosion controller and counts the
 * ability as used only if the controller accepts. From then on bomb and ability end together: the
 * bomb's end clears IsAbilityActive, and deactivating the ability stops the bomb. ReleaseBomb cuts
 * the link on both paths.
 */
namespace Blastrix;

/// <summary>Makes the unit throw one specific bomb, under the same conditions as any other throw. It is active while the bomb is.</summary>
public class BlastrixAbility_UseBomb : BlastrixAbility
{
    [Authored] DSGetter<IBlastrixExplosionController> _explosionController = OfUnit<IBlastrixExplosionController>();
    [Authored] ItemKeyProvider _usedBombKey;
    DS_BlastrixUsableItem _usableItem = null!;
    IActor? _bombInstance;

    protected override void OnBegin()
    {
        base.OnBegin();
        _usableItem = _usedBombKey.GetDataSet<DS_BlastrixUsableItem>();
    }

    public override bool TryUseAbility(Action? onBeforeUse)
    {
        if (!CanUseAbility || !_explosionController.TryGetDataSet(this)) return false;
        // Runs before the request is made, so it has already happened even if the controller then
        // refuses.
        onBeforeUse?.Invoke();
        var request = new BlastrixUseBombRequestArgs
        {
            UseRequestedBombBlueprint = _usableItem.UsedObject,
            Direction = Vector3.UnitY,
            Requester = this,
        };
        if (!_explosionController.Required.TryExplode(request, out var bomb)) return false;

        OnAbilityUsed();
        // The bomb may be over by the time TryExplode returns. Its end event would then not
        // arrive, and the ability would stay active.
        if (!bomb.IsRunning || bomb.IsFinishedOrCancelled) return true;
        _bombInstance = bomb;
        bomb.onActorCancelOrFinish += OnUsedItemActiveChanged;
        IsAbilityActive = true;
        return true;
    }

    /// <summary>
    /// The handler is removed before the bomb is stopped, so stopping it does not call back into
    /// this ability.
    /// </summary>
    protected override void OnAbilityDeactivated() => ReleaseBomb()?.StopIfNot();

    void OnUsedItemActiveChanged(UsableActorEventArgs args)
    {
        // Forget the bomb first, so that a deactivation caused by the next line finds nothing to
        // stop.
        ReleaseBomb();
        IsAbilityActive = false;
    }

    IActor? ReleaseBomb()
    {
        var bomb = _bombInstance;
        bomb?.onActorCancelOrFinish -= OnUsedItemActiveChanged;
        _bombInstance = null;
        return bomb;
    }
}

/// <summary>Also shows the blast radius of the ability's bomb.</summary>
public class Actor_AbilityUpgradeDisplay_UseBomb : Actor_AbilityUpgradeDisplay
{
    [Authored] ItemKeyProvider _bombKey;

    protected override void SetAttributeFieldDisplays(int upgradeLevel, bool isMaxLevel)
    {
        base.SetAttributeFieldDisplays(upgradeLevel, isMaxLevel);
        var bomb = _bombKey.GetDataSet<DS_BombAttributesItem>();
        SetAttributeFieldDisplay(Display.AbilityAttributeFieldDictionary["Radius"], isMaxLevel, RadiusAt(upgradeLevel),
            RadiusAt(upgradeLevel + 1));

        float RadiusAt(int level) => bomb.GetBaseBomAttributesAtLevel(level).Radius;
    }
}
