namespace Blastrix;

/// <summary>Base class for states of a map's card.</summary>
public abstract class State_MapDisplayBase : ItemKeyOwnerBaseState
{
    protected DS_MapLoad MapGlobal { get; private set; } = null!;
    protected DS_MapDisplay MapDisplay { get; private set; } = null!;
    protected DS_MapItem MapItem { get; private set; } = null!;
    protected ItemKeyProvider Map => _itemKeyDataset.Value;
    protected bool IsSelected => Map == MapGlobal.RequestedMap;

    protected override void OnGetData()
    {
        base.OnGetData();
        MapGlobal = DS_MapLoad.GlobalSingle;
        MapDisplay = Actor.GetDataSet<DS_MapDisplay>();
        MapItem = Map.GetDataSet<DS_MapItem>();
    }

    protected void ActivateButtons(bool hasClaimable)
    {
        MapDisplay.Button_Claim.sceneObject.SetActive(hasClaimable);
        MapDisplay.Button_SelectedMap.sceneObject.SetActive(!hasClaimable && IsSelected);
        MapDisplay.Button_Teleport.sceneObject.SetActive(!hasClaimable && !IsSelected);
    }
}

/// <summary>Shows the map's picture, name and tagline on its card.</summary>
public class State_MapDisplayPostcard : State_MapDisplayBase
{
    [Authored] MapPostcard _postcard;

    protected override void OnEnter()
    {
        base.OnEnter();
        _postcard.Show(Map);
    }
}

/// <summary>Travels to the card's map.</summary>
public class State_MapDisplaySelectControl : State_MapDisplayBase
{
    [Authored] AsyncEventField<MapRequestArgs> _mapRequest = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        MapDisplay.Button_Teleport.Clicked += Travel;
        UntilExit(() => MapDisplay.Button_Teleport.Clicked -= Travel);
    }

    void Travel()
    {
        MapDisplay.Button_Teleport.Clicked -= Travel;
        _mapRequest.TryStartSequencedEvent(Actor, null, new(Map));
    }
}

/// <summary>
/// Shows a badge on the card while a star can be claimed, or if the next mission of a section is on this map. It tells the story's missions
/// from the others, which can wait on several maps.
/// </summary>
public class State_MapDisplayNotification : State_MapDisplayBase
{
    [Authored] ItemRepresentationList _storySections;

    static IMissionsController MissionsController => GlobalServices.GetService<IMissionsController>();

    protected override void OnEnter()
    {
        base.OnEnter();
        var sections = MissionsController.GetActiveMissionSections().Where(LeadsHere).ToArray();
        MapDisplay.HasMissionNotification.SetActive(!IsSelected && sections.Length > 0);
        MapDisplay.HasMissionNotification.GetComponentInChildren<Label>(true)!.Text =
            sections.Any(section => _storySections.KeyDictionary.ContainsKey(section.Key)) ? "Mission" : "Side mission";
        MapDisplay.HasClaimableNotification.SetActive(MapDisplay.HasAnyClaimableReward);
        MapDisplay.onHasAnyClaimableRewardChanged += MapDisplay.HasClaimableNotification.SetActive;
        UntilExit(() => MapDisplay.onHasAnyClaimableRewardChanged -= MapDisplay.HasClaimableNotification.SetActive);
    }

    bool LeadsHere(ItemKeyProvider section)
    {
        var progress = section.GetDataSet<DS_MissionSectionPersistent>();
        if (!progress.IsUnlocked) return false;
        var next = section.GetDataSet<DS_MissionSection>().Missions.OwnItems()
            .FirstOrDefault(mission => !progress.IsMissionClaimed(mission) && !MissionsController.IsMissionCompleted(mission));
        return next?.GetDataSet<DS_MissionItem>().MissionRequestingMap == Map;
    }
}

/// <summary>Sells the card's map.</summary>
public class State_MapDisplayDLCControl : State_MapDisplayBase
{
    static readonly Wait _purchaseDelay = Wait.Seconds(0.2f);

    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _iapKey = new();
    [Authored] EventField<IAPRequestArgs> _purchaseRequest = new();
    bool _isBuying;

    protected override void OnEnter()
    {
        base.OnEnter();
        MapDisplay.BadgeImage.Color = MapItem.MapDisplayBadgeColor;
        ActivateButtons(hasClaimable: false);
        _isBuying = false;
        MapDisplay.Button_IAPPurchase?.Clicked += OnPurchaseClicked;
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        MapDisplay.Button_IAPPurchase?.Clicked -= OnPurchaseClicked;
    }

    void OnPurchaseClicked()
    {
        if (!_isBuying) StartRoutine(Purchase());
    }

    IEnumerator Purchase()
    {
        _isBuying = true;
        yield return _purchaseDelay;
        _purchaseRequest.Raise(Actor, new()
        {
            IAPItemKey = _iapKey.Value,
            OnPurchaseCompleted = _ => { if (IsRunning) ActivateButtons(hasClaimable: false); },
            OnPurchaseFailed = () => _isBuying = false,
        });
    }
}

/// <summary>Enlarges a card while it is expanded.</summary>
public class State_MapDisplayExpand : MonoStateComponent
{
    [Authored] ExpandSection _card;

    protected override void OnEnter()
    {
        base.OnEnter();
        _card.Expand();
        UntilExit(_card.Collapse);
        UntilExit(IndexedRewardPoint.HideAllDetails);
    }
}
