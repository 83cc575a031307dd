namespace Blastrix;

/// <summary>Fills the section's header, and shows the banner when all missions are completed and claimed.</summary>
public class ACM_MissionSection_Control : MissionSectionBehaviour
{
    IMissionsClaimedInfoProvider _missionClaimedInfoProvider = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var missions = Display.RepresentationList;
        Display.CompleteCountText.Text = $"{MissionUtility.GetCompletedMissionList(missions).Count} / {missions.KeyDictionary.Count}";
        Display.NameText.Text = Section.SectionName;
        Display.DescriptionText.Text = Section.SectionDescription;
        _missionClaimedInfoProvider = Claims;
        _missionClaimedInfoProvider.OnMissionClaimed += ShowBanner;
        ShowBanner(null);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _missionClaimedInfoProvider.OnMissionClaimed -= ShowBanner;
    }

    void ShowBanner(ItemKeyProvider? claimed) => Display.Container_AllMissionsCompletedAndCollected.SetActive(
        MissionUtility.GetNonCompletedOrNotCollectedMissionList(Display.RepresentationList, Claims, 1).Count == 0);
}

/// <summary>Spawns a cell for each mission, and expands the first one that is not completed.</summary>
public class ACM_MissionSection_SpawnMissions : MissionSectionBehaviour
{
    [Authored] bool _resetOffsets;
    readonly List<DS_MissionItem> _missionBlueprintRequests = [];
    IMissionsClaimedInfoProvider _missionClaimedInfoProvider = null!;
    CancellationTokenSource? _runningCancellationTokenSource;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _runningCancellationTokenSource = _runningCancellationTokenSource.RefreshToken();
        _missionClaimedInfoProvider = Claims;
        Fill(_runningCancellationTokenSource.Token).Forget(this);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _runningCancellationTokenSource.CancelAndDispose();
        _runningCancellationTokenSource = null;
        foreach (var cell in Display.MissionInstances.Values)
        {
            cell.StopIfNot();
            cell.UnShareDataSet(_missionClaimedInfoProvider);
            Objects.Destroy(cell.sceneObject);
        }
        Display.MissionInstances.Clear();
        foreach (var item in _missionBlueprintRequests) item.DisplayBlueprint.RequestRelease(item, null);
        _missionBlueprintRequests.Clear();
    }

    async Task Fill(CancellationToken token)
    {
        foreach (var mission in Display.RepresentationList.KeyDictionary.Values)
        {
            var item = ItemOf(mission);
            _missionBlueprintRequests.Add(item);
            var blueprint = await item.DisplayBlueprint.RequestAsset(item, null);
            if (token.IsCancellationRequested) return;
            if (blueprint is not null) Spawn(mission, blueprint);
        }
        Display.MissionInstances.FirstOrDefault(cell => !ItemOf(cell.Key).IsCompleted).Value?.GetDataSet<IVar<bool>>().Value = true;
        Display.OnMissionInstancesUpdated?.Invoke();
    }

    void Spawn(ItemKeyProvider mission, SceneObject blueprint)
    {
        var rect = (RectTransform)Objects.Clone(blueprint, Display.MissionContent.transform).transform;
        rect.sceneObject.name = mission.name;
        if (_resetOffsets)
        {
            RectUtility.ResetRectTransformOffsets(rect);
            for (var axis = 0; axis < 2; axis++) rect.SetSize(axis, rect.ParentRect!.Size[axis]);
        }

        var cell = rect.sceneObject.GetComponent<IActor>()!;
        cell.InitializeIfNot();
        cell.ShareDataSet(_missionClaimedInfoProvider);
        cell.UserActor = Actor;
        cell.GetDataSet<IVar<ItemKeyProvider>>().Value = mission;
        cell.BeginIfNot();
        Display.MissionInstances.Add(mission, cell);
    }
}

/// <summary>Shows the reward that can be claimed, or else the next one. If there are several kinds, shows the first.</summary>
public class ACM_MissionSection_SetRewardText : MissionSectionBehaviour
{
    [Authored] EventField _claimedNotification = new();
    IconRequester_Images? _iconRequester;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        Display.OnMissionInstancesUpdated += Refresh;
        _claimedNotification.Register(Actor, OnClaimed);
        Refresh();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        Display.OnMissionInstancesUpdated -= Refresh;
        _claimedNotification.Unregister(Actor, OnClaimed);
        _iconRequester?.Release();
        _iconRequester = null;
    }

    void OnClaimed(EventArgs _) => Refresh();

    void Refresh()
    {
        var reward = SumRewards(Waiting).FirstOrDefault() ?? Unfinished.FirstOrDefault()?.Reward;
        Display.RewardText.Text = $"{reward?.Count ?? 0}";
        _iconRequester?.Release();
        _iconRequester = reward?.ShowIcon(Display.RewardImage);
    }
}

/// <summary>Shows one button: claim, travel to the next mission's map, or a disabled "in progress".</summary>
public class ACM_MissionSection_ButtonsControl : MissionSectionBehaviour
{
    const float FlightDelay = 0.15f, ClaimSeconds = 1.5f;

    [Authored] EventField<ItemKeyProvider> _openMapPanelAndFocusOnMapEvent = new();
    [Authored] EventField _claimRequest = new();
    [Authored] EventField _claimedNotification = new();
    ItemKeyProvider? _teleportRequestedMap;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        CheckButtons();
        Display.ClaimButton.Clicked += Claim;
        Display.TeleportToMapButton.Clicked += Travel;
        Display.OnMissionInstancesUpdated += CheckButtons;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        Display.ClaimButton.Clicked -= Claim;
        Display.TeleportToMapButton.Clicked -= Travel;
        Display.OnMissionInstancesUpdated -= CheckButtons;
        Display.CollectParticle.sceneObject.SetActive(false);
        StopAllRoutines();
    }

    void CheckButtons()
    {
        var map = Unfinished.FirstOrDefault(item => item.IsMissionAvailable)?.MissionRequestingMap;
        _teleportRequestedMap = map == DS_MapLoad.GlobalSingle.ActiveMap ? null : map;
        var shown = Waiting.Any() ? Display.ClaimButton
            : _teleportRequestedMap is not null ? Display.TeleportToMapButton
            : Unfinished.Any() ? Display.MissionInProgressButton
            : null;

        Button[] buttons = [Display.ClaimButton, Display.TeleportToMapButton, Display.MissionInProgressButton];
        foreach (var button in buttons) button.sceneObject.SetActive(button == shown);
        Display.ButtonsContainer.SetActive(shown is not null);
    }

    void Travel()
    {
        Display.TeleportToMapButton.Clicked -= Travel;
        _openMapPanelAndFocusOnMapEvent.Raise(Actor, _teleportRequestedMap!);
    }

    void Claim()
    {
        // Hide them until the next check, because a reward can complete another mission.
        Display.ButtonsContainer.SetActive(false);
        var rewards = SumRewards(Section.ClaimCompletedMissions().Select(ItemOf));
        foreach (var cell in Display.MissionInstances.Values) _claimRequest.Raise(cell);

        StopAllRoutines();
        Display.CollectParticle.sceneObject.SetActive(true);
        Display.CollectParticle.Play();
        StartRoutine(ShowClaim(rewards));
    }

    IEnumerator ShowClaim(ItemKeyProviderCountPack[] rewards)
    {
        foreach (var reward in rewards)
            GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
            {
                MovementArgs = new() { SpawnTransform = Display.ClaimButton.transform, InitialDelay = FlightDelay },
                ItemFlowArgs = new()
                {
                    GivenItems = [reward],
                    SpawnCountRange = new(Math.Min(reward.Count, 30), Math.Min(reward.Count + 1, 40)),
                    SpawnPositionRandomnessForAxises = new(60, 30),
                    DestinationPositionRandomnessForAxises = new(20, 20),
                },
            });
        yield return Wait.Seconds(ClaimSeconds);
        CheckButtons();
        _claimedNotification.Raise(Actor);
    }
}
