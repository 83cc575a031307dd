/*
 * Reacts to a card selection in the armory by handing the card's bomb to the info panel's actor
 * and starting a routine that opens the panel, plays the bomb's film and builds the attribute
 * rows. OnCardSelected does the immediate part and Open the rest, after a short delay if the panel
 * is still closed. Rows and separators share one list, which is emptied before a rebuild and when
 * the state exits. Exiting also closes the panel and stops the film.
 */
namespace Blastrix;

/// <summary>Opens the info panel for the selected card's bomb, with one row for each of its attributes.</summary>
public class State_ArmoryInfoControl : MonoStateComponent
{
    static readonly Wait _openDelay = Wait.Seconds(0.15f);

    [Authored, Resolved] DSGetter<DS_PlayerLogic> _playerLogic = DSGetter<DS_PlayerLogic>.SingleGlobal();
    [Authored] EventField<IActor> _cardSelected = new();
    [Authored] Transform _attributeDisplayParent;
    [Authored] SceneObject? _damageAttributeDisplay;
    [Authored] SceneObject? _durationAttributeDisplay;
    [Authored] SceneObject? _maxStackAttributeDisplay;
    [Authored] SceneObject? _radiusAttributeDisplay;
    [Authored] SceneObject? _rangeAttributeDisplay;
    [Authored] SceneObject? _projectileCountAttributeDisplay;
    [Authored] SceneObject? _spawnCountAttributeDisplay;
    [Authored] SceneObject _seperatorBlueprint;
    /// <summary>Plays a video of the bomb.</summary>
    [Authored] CoreActor _film;
    readonly List<SceneObject> _rows = [];
    DS_IToggleable _armoryInfoPanelToggleable = null!;
    Routine? _opening;

    protected override void OnEnter()
    {
        base.OnEnter();
        _armoryInfoPanelToggleable = Actor.GetDataSet<DS_IToggleable>();
        RegisterToEventField(_cardSelected, OnCardSelected);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Stopped first, so that an opening still waiting out its delay cannot open the panel
        // again after it is closed below.
        StopRoutine(_opening);
        _armoryInfoPanelToggleable.CloseIfNot(default);
        _film.StopIfNot();
        DestroyRows();
    }

    /// <summary>
    /// Until the special bomb tutorial is completed, a selection changes nothing, and the bomb also
    /// stays in the list of newly unlocked items.
    /// </summary>
    void OnCardSelected(EventArgs args, IActor card)
    {
        if (GlobalDataSets.GetDataSet<DS_TutorialPersistent>().SpecialBombStage != SpecialBombTutorialStage.Completed) return;
        var bomb = card.GetDataSet<IVar<ItemKeyProvider>>().Value;
        Actor.GetDataSet<IVar<ItemKeyProvider>>().Value = bomb;
        _playerLogic.Required.NewUnlockedArmoryItems.Remove(bomb);
        this.StartCleanRoutine(Open(bomb), ref _opening);
    }

    IEnumerator Open(ItemKeyProvider bomb)
    {
        // If the panel is already open, it shows the new bomb's name at once, so update the rows at once too.
        if (!_armoryInfoPanelToggleable.IsOpeningOrOpened) yield return _openDelay;
        _armoryInfoPanelToggleable.OpenIfNot(default);
        // The film is stopped before it gets the new bomb and begun after, so one still running
        // for the previous card starts over with this one.
        _film.StopIfNot();
        _film.InitializeIfNot();
        _film.GetDataSet<IVar<ItemKeyProvider>>().Value = bomb;
        _film.BeginIfNot();
        DestroyRows();
        foreach (var (index, shown) in bomb.GetDataSet<DS_BombAttributesItem>().PanelShownAttributeTypes.Index())
        {
            if (index > 0) Add(_seperatorBlueprint);
            if (RowFor(shown.AttributeType) is not { } row) continue;
            Add(row).GetComponent<ACM_BombAttributeDisplay>()!
                .Configure(bomb, !shown.IsSubBomb, shown.SubBombIndex, shown.AttributeType, shown.UpgradeAmountTextType);
        }
    }

    /// <summary>
    /// Gives null for a type that has no display here or whose optional display is not assigned,
    /// and Open then adds no attribute row for it.
    /// </summary>
    SceneObject? RowFor(BombAttributeType type) => type switch
    {
        BombAttributeType.Radius => _radiusAttributeDisplay,
        BombAttributeType.MaxStack => _maxStackAttributeDisplay,
        BombAttributeType.Duration => _durationAttributeDisplay,
        BombAttributeType.SpawnCount => _spawnCountAttributeDisplay,
        BombAttributeType.ProjectileCount => _projectileCountAttributeDisplay,
        BombAttributeType.Range => _rangeAttributeDisplay,
        BombAttributeType.Damage => _damageAttributeDisplay,
        _ => null,
    };

    /// <summary>
    /// Separators are added through here too, so DestroyRows removes them along with the attribute
    /// rows.
    /// </summary>
    SceneObject Add(SceneObject blueprint)
    {
        _rows.Add(Objects.Clone(blueprint, _attributeDisplayParent));
        return _rows[^1];
    }

    void DestroyRows()
    {
        foreach (var row in _rows)
        {
            // Objects are destroyed at the end of the frame, but the layout would still include this one.
            row.SetActive(false);
            Objects.Destroy(row);
        }
        _rows.Clear();
    }
}
