/*
 * Ties the unit's fuel attribute to the charge stored with the cell in use. FuelState picks the
 * cell in ChooseCell, which has to run before UsedFuelKey, UsedCellItem or UsedCellItemPersistent
 * is read. State_BaseHandleFuel copies the stored charge into the attribute.
 * State_ReleaseHandleFuel goes the other way: it lowers the attribute while the player steers, and
 * its change callback writes each new value back to the cell and swaps the cell at 0.
 * State_LowEnergyWarning only listens to the attribute.
 */
namespace Blastrix;

/// <summary>Base class for states that connect the unit's fuel attribute with the current energy cell.</summary>
public abstract class FuelState : AttributeHandleOwnerState
{
    [Authored, Resolved] protected DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _shellItemKey = new();
    [Authored] GenericKey _infiniteEnergyKey;

    public DS_BlastrixSkinFuelHandler FuelHandler => _shellItemKey.Value.GetDataSet<DS_BlastrixSkinFuelHandler>();
    public ItemKeyProvider UsedFuelKey { get; private set; } = null!;
    public DS_CellItem UsedCellItem => UsedFuelKey.GetDataSet<DS_CellItem>();
    public DS_CellItemPersistent UsedCellItemPersistent { get; private set; } = null!;
    public bool HasUnlimitedUsage => Actor.FinalUser.ContainsTag(_infiniteEnergyKey.ID);

    protected override bool RegisterModificationApplied => false;

    /// <summary>Calls back now and on every change of the skin, until the state exits.</summary>
    protected void FollowSkin(Action onChanged)
    {
        // Kept in a local so that the handler is removed from the same object it was added to.
        var skin = _shellItemKey.Required;
        skin.onValueChanged += OnChanged;
        UntilExit(() => skin.onValueChanged -= OnChanged);
        onChanged();

        void OnChanged(IDataSetContext? context, ItemKeyProvider old, ItemKeyProvider now) => onChanged();
    }

    /// <summary>Joker cells are used first.</summary>
    protected void ChooseCell()
    {
        var cells = FuelHandler;
        UsedFuelKey = cells.JokerFuelCellCount > 0 ? cells.JokerCell : cells.FuelCellKey;
        // Belongs to the key chosen above, so the two must be set together; otherwise the charge
        // of one kind of cell would be written to another.
        UsedCellItemPersistent = UsedFuelKey.GetDataSet<DS_CellItemPersistent>();
    }

    /// <summary>
    /// The energy is a difference, not a target: positive values fill the attribute, negative ones
    /// use it up.
    /// </summary>
    protected AttributeModificationArgs NewRequest(float energy) => new(energy, Actor.FinalUser, Actor, Actor);
}

/// <summary>Fills the fuel attribute from the current cell, on entry and when the skin changes.</summary>
public class State_BaseHandleFuel : FuelState
{
    protected override bool RegisterValueChange => false;

    protected override void OnEnter()
    {
        base.OnEnter();
        FollowSkin(ShellItemKeyChanged);
        FinishIfNot();
    }

    void ShellItemKeyChanged()
    {
        // Drops what the previous skin left in the attribute before the new charge is applied.
        _handle.Required.ResetToDefault();
        FuelHandler.RemoveEmptyCells();
        // Follows the removal, so that the choice is made from the cells that remain.
        ChooseCell();
        // Requests the gap to the stored charge: with 30 stored and a current value of 100 it asks
        // for -70. With unlimited usage the attribute stays at its default.
        if (!HasUnlimitedUsage)
            _handle.Required.RequestHandle(NewRequest(UsedCellItemPersistent.RemainingEnergy - _attribute.Required.Current));
    }
}

/// <summary>Uses fuel while the player steers, replaces empty cells with full ones, and stops the unit after the last one.</summary>
public class State_ReleaseHandleFuel : FuelState, IDelegationObject
{
    const float MaxTilt = 30, EjectSpeed = 10, GrowSeconds = 0.25f;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new();
    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new();
    [Authored, Resolved] DSGetter<IBlastrixMovementController> _movementDataset = new();
    [Authored, Resolved(Optional = true)]
    DSGetter<ListDataSet<Rect>> _fuelForbiddenArea = DSGetter<ListDataSet<Rect>>.Global(DataSetInstallType.Key);
    [Authored] EventField<LauncherSpawnArgs> _launchEvent = new();
    [Authored] EventField<Actor> _fuelLaunchedGlobal = new();
    [Authored] SceneObject _movementBlockBlueprint;
    /// <summary>
    /// One object, refilled for each frame's use, which saves an allocation per frame.
    /// </summary>
    AttributeModificationArgs? _fuelModification;

    public event Action<IDelegationObject>? DelegationEnded;

    public int Priority => 0;
    public bool CanDelegate { get; set; }

    protected override bool RegisterValueChange => true;

    protected override void OnEnter()
    {
        base.OnEnter();
        _fuelModification ??= NewRequest(0);
        FollowSkin(ChooseCell);
        // The tag is read here once per entry. With unlimited usage no update is registered, so
        // steering costs nothing.
        if (!HasUnlimitedUsage) RegisterUpdate(UpdateMode.Update, OnUpdate);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // The movement block names this state as its duration delegation, and this event tells it
        // that the state has ended.
        DelegationEnded?.Invoke(this);
    }

    void OnUpdate()
    {
        var movement = _movementDataset.Required;
        if (!_inputDataset.Required.HasDirectionalInput || movement.IsMovementFrozen || IsInFreeArea()) return;
        // Also returns when there is no active module, because the pattern does not match null.
        if (movement.ActiveModuleData is not { FuelConsumption: > 0 and var rate }) return;
        // The rate is per second: a rate of 5 and a frame of 0.02 seconds use 0.1.
        _fuelModification!.ReinitializeValues(-rate * Clock.Delta);
        _handle.Required.RequestHandle(_fuelModification);
    }

    bool IsInFreeArea()
    {
        // The dataset is optional; without it there is no area in which steering is free.
        if (_fuelForbiddenArea.Data is not { } areas) return false;
        var position = _physicsDataset.Required.Rigidbody!.Position;
        foreach (var area in areas.List)
            if (area.Contains(position)) return true;
        return false;
    }

    /// <summary>
    /// Runs for the drain and for the refill alike. The refill arrives as a nested call after
    /// ChooseCell, so its value is stored with the new cell.
    /// </summary>
    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue)
    {
        UsedCellItemPersistent.RemainingEnergy = newValue;
        // Only the step from above 0 to 0 or less empties a cell: 0.05 to 0 goes on, while the
        // refill from 0 to 100 stops here.
        if (oldValue <= 0 || newValue > 0) return;

        // The order matters: DiscardCell needs the old key, and ChooseCell must see the counts
        // after the removal.
        EjectFuelCell();
        DiscardCell();
        ChooseCell();
        // This is called during the request that uses the fuel, so the refill needs a separate request.
        if (_inventory.Required.GetItemCount(UsedFuelKey) > 0) _handle.Required.RequestHandle(NewRequest(UsedCellItem.TotalEnergy));
        else
            Actor.FinalUser.TryAddEffect(Actor.FinalUser, Actor, _movementBlockBlueprint, beginEffect: true, setParentOnEnter: true,
                snapPosRotToParent: true, durationDelegation: this);
    }

    void DiscardCell()
    {
        var inventory = _inventory.Required;
        if (inventory.GetItemCount(UsedFuelKey) > 0) inventory.RemoveItem(UsedFuelKey, 1, saveImmediately: false);
        // The charge now belongs to the next cell of this kind, even if that is yet to be earned. If it stayed at 0, that cell would be
        // removed at the base.
        UsedCellItemPersistent.RemainingEnergy = UsedCellItem.TotalEnergy;
    }

    void EjectFuelCell()
    {
        var tilt = Chance.Range(0, MaxTilt);
        // Leans up to 30 off the vertical, to a side that depends on the horizontal velocity. A
        // unit at rest is treated like one moving left.
        var direction = Vector2.UnitY.Rotate(_physicsDataset.Required.Rigidbody!.Velocity.X > 0 ? -tilt : tilt).XYZ();
        // The direction has length 1, so the cell appears one unit away from the user.
        _launchEvent.Raise(Actor,
            new(OnSpawned, Actor, Actor.FinalUser.MovementTransform.Position + direction, GunShots.Facing(direction), UseAmmo: false));
    }

    void OnSpawned(IActor cell)
    {
        var moved = cell.MovementTransform;
        _fuelLaunchedGlobal.Raise(Actor, moved.GetComponent<Actor>()!);
        // The cell was spawned facing the tilted direction, so its up axis is the way it should
        // fly.
        cell.GetDataSet<BasePhysicsDataSet>().Rigidbody.SetVelocity(moved.Up.XY() * EjectSpeed);
        moved.LocalScale = Vector3.Zero;
        moved.ScaleTo(Vector3.One, GrowSeconds).Eased(Ease.OutBack);
    }
}

/// <summary>Plays a sound when the last cell is nearly empty.</summary>
public class State_LowEnergyWarning : FuelState
{
    const float Low = 0.25f;

    [Authored] AudioClip _sound;

    protected override bool RegisterValueChange => true;

    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue)
    {
        var low = Low * _attribute.Required.CurrentMax;
        // Plays only on the way down through the threshold. With a maximum of 100, 26 to 24
        // passes, but 24 to 23 does not, nor does a drop straight to 0.
        if (oldValue <= low || newValue > low || newValue <= 0) return;
        // The cell in use is discarded only at 0, so a total of 1 means there is no spare.
        if (FuelHandler.JokerFuelCellCount + FuelHandler.ShellFuelCellCount <= 1) PlaySoundExtension.Play(_sound, 1);
    }
}
