namespace Blastrix;

/// <summary>Fills the mission panel with the unlocked sections, and updates their positions while cells expand and collapse.</summary>
public class State_MissionPanelControl : MonoStateComponentWithCancellationToken
{
    const string SectionRequestID = "MapSection";
    const float GrowSeconds = 0.15f, KeyScrollSpeed = 2600;
    const float ClaimSeconds = 0.9f, GlideSeconds = 0.35f;

    [Authored, Resolved] DSGetter<DS_MissionPanel> _missionPanelDS = new();
    [Authored, Resolved] DSGetter<ActorUserDataSet> _actorUserDataset = new();
    [Authored] ItemRepresentationList _story;
    readonly List<LoadableReferenceHandlerSceneObject> _requestedBlueprints = [];
    readonly List<IActor> _sectionInstances = [];

    DS_MissionPanel Panel => _missionPanelDS.Required;
    ActorUserDataSet User => _actorUserDataset.Required;
    RectTransform Content => (RectTransform)Panel.MissionSectionsContent.transform;

    protected override void OnEnter()
    {
        base.OnEnter();
        User.RequestStartAnActor(Panel.PathfOfEarthCoreSection.sceneObject, out _, doNotParentToUser: true);
        Content.AnchoredPosition = Vector2.Zero;
        SpawnSections(_runningTokenSource!.Token).Forget(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Clear();
        User.RequestCancelAnActor(Panel.PathfOfEarthCoreSection.sceneObject);
    }

    async Task SpawnSections(CancellationToken token)
    {
        Panel.MissionSectionLayout.enabled = true;
        var missions = GlobalServices.GetService<IMissionsController>();
        var sections = DS_MissionGlobal.GlobalSingle.StoryMissionSections.OwnItems().Where(missions.IsMissionSectionUnlocked)
            .ToLookup(HasNothingLeft);
        foreach (var section in sections[false].Concat(sections[true].Reverse()))
        {
            await Spawn(section, token);
            if (token.IsCancellationRequested) return;
            await Wait.Frame.For(token); // late in the story, creating all sections in one frame would delay the panel
        }
        StartRoutine(Reveal());
    }

    static bool HasNothingLeft(ItemKeyProvider section) => MissionUtility.GetNonCompletedOrNotCollectedMissionList(
        section.GetDataSet<DS_MissionSection>().Missions, section.GetDataSet<IMissionsClaimedInfoProvider>(), 1).Count == 0;

    async Task Spawn(ItemKeyProvider key, CancellationToken token)
    {
        var section = key.GetDataSet<DS_MissionSection>();
        _requestedBlueprints.Add(section.SectionBlueprint);
        var blueprint = await section.SectionBlueprint.RequestAsset(this, null);
        if (token.IsCancellationRequested) return;
        if (blueprint is null)
        {
            Log.Exception(new("Failed to load mission section blueprint: " + key));
            return;
        }

        var copy = Objects.Clone(blueprint, Content);
        copy.name = key.name;
        copy.transform.LocalScale = Vector3.Zero;
        if (User.RequestStartAnActor(copy, out var entry, SectionRequestID, Prepare, doNotParentToUser: true))
        {
            _sectionInstances.Add(entry!);
            _ = copy.transform.ScaleTo(1, GrowSeconds); // shown at once, because the last ones take a while
        }
        else Objects.Destroy(copy);

        void Prepare(IActor block)
        {
            block.GetDataSet<DS_MissionDisplaySection>().RepresentationList = section.Missions;
            block.GetDataSet<IVar<ItemKeyProvider>>().Value = key;
        }
    }

    IEnumerator Reveal()
    {
        yield return Wait.Frame;
        yield return Wait.EndOfFrame;
        Panel.MissionSectionLayout.enabled = false;
        for (var i = 0; i < _sectionInstances.Count; i++)
        {
            var rect = RectOf(i);
            rect.Pivot = rect.AnchorMin = rect.AnchorMax = new(0.5f, 1);
        }
        Stack();
        // The list is long. Scroll from the top to the reward that the tab's badge has announced, so that the player sees where it is. If
        // there is none, scroll to the goal that the base shows.
        if ((_sectionInstances.Find(HasReward) ?? _sectionInstances.Find(IsStory) ?? _sectionInstances.Find(LeadsOn)) is { } first)
            GlideTo(first);
        foreach (var block in _sectionInstances)
        {
            var claims = SectionOf(block).GetDataSet<IMissionsClaimedInfoProvider>();
            claims.OnMissionClaimed += OnMissionClaimed;
            UntilExit(() => claims.OnMissionClaimed -= OnMissionClaimed);

            void OnMissionClaimed(ItemKeyProvider mission) => StartRoutine(GoToNextReward(block));
        }
        RegisterUpdate(UpdateMode.Update, ScrollByKeys);
        // The sections have subscribed earlier, so their heights are already updated and the list does not lag a frame behind.
        RegisterUpdate(UpdateMode.LateUpdate, Stack);
    }

    /// <summary>Shows the next reward to who has claimed one with a key. Under the mouse nothing moves, or it would click something else.</summary>
    IEnumerator GoToNextReward(IActor claimed)
    {
        if (!Pointers.IsPlayedWithKeys) yield break;
        yield return Wait.Seconds(ClaimSeconds); // the animation of the claimed reward is still running
        if (!HasReward(claimed) && _sectionInstances.Find(HasReward) is { } next) GlideTo(next);
    }

    void GlideTo(IActor block)
    {
        var top = -((RectTransform)block.transform).AnchoredPosition.Y;
        Content.MoveAnchoredTo(PlaceAt(top - Panel.MissionSectionLayout.Padding.Top), GlideSeconds);
    }

    bool IsStory(IActor block) => _story.KeyDictionary.ContainsKey(SectionOf(block).Key) && !HasNothingLeft(SectionOf(block));

    static bool LeadsOn(IActor block) => SectionOf(block).GetDataSet<DS_MissionSection>().Missions.KeyDictionary.Values
        .Any(mission => mission.GetDataSet<DS_MissionItem>() is { LeadsOn: true, IsCompleted: false });

    static bool HasReward(IActor block)
    {
        var section = SectionOf(block);
        return MissionUtility.GetCompletedAndNotCollectedMissionList(
            section.GetDataSet<DS_MissionSection>().Missions, section.GetDataSet<IMissionsClaimedInfoProvider>()).Any();
    }

    static ItemKeyProvider SectionOf(IActor block) => block.GetDataSet<IVar<ItemKeyProvider>>().Value;

    RectTransform RectOf(int entry) => (RectTransform)_sectionInstances[entry].transform;

    void Stack()
    {
        var layout = Panel.MissionSectionLayout;
        var y = layout.Padding.Top;
        for (var i = 0; i < _sectionInstances.Count; i++)
        {
            RectOf(i).AnchoredPosition = new(0, -y);
            y += RectOf(i).Size.Y + layout.Spacing;
        }
        var height = y - layout.Spacing + layout.Padding.Bottom;
        if (height.RoundToInt() == Content.Size.Y.RoundToInt()) return;
        Content.SetSize(1, height);
        ScrollBy(0);
    }

    void ScrollByKeys()
    {
        var direction = Held(Key.Down, Key.S) - Held(Key.Up, Key.W);
        if (direction != 0) ScrollBy(direction * KeyScrollSpeed * Clock.Delta);

        static int Held(Key arrow, Key letter) => Keyboard.IsHeld(arrow) || Keyboard.IsHeld(letter) ? 1 : 0;
    }

    void ScrollBy(float distance) => Content.AnchoredPosition = PlaceAt(Content.AnchoredPosition.Y + distance);

    Vector2 PlaceAt(float distance) => new(0, Math.Clamp(distance, 0, Math.Max(Content.Size.Y - Content.ParentRect!.Size.Y, 0)));

    void Clear()
    {
        User.CancelAllRunningInstancesByRequestID(SectionRequestID);
        foreach (var entry in _sectionInstances) Objects.Destroy(entry.sceneObject);
        _sectionInstances.Clear();
        foreach (var blueprint in _requestedBlueprints) blueprint.RequestRelease(this, null);
        _requestedBlueprints.Clear();
    }
}

public class DS_MissionPanel : DataSet
{
    public SceneObject MissionSectionsContent;
    public VerticalLayout MissionSectionLayout;
    /// <summary>The only entry that is part of the panel's blueprint.</summary>
    public Actor PathfOfEarthCoreSection;
}

public class MNF_MissionPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MissionPanel> _missionPanelDS = new();

    public override void OnInstallManifestData(IActor? actor) => _missionPanelDS.InstallField(actor);
}

/// <summary>Hides the name of the boss on the path to the core until the player has met it.</summary>
public class RazivodMissionDecoration : Component
{
    [Authored] SceneObject _hasMetRazivod;
    [Authored] SceneObject _hasNotMetRazivod;

    protected override void WhenEnabled()
    {
        var hasMet = GlobalDataSets.GetDataSet<DS_StoryFlowPersistent>().BeforeRazivodDialogueShown;
        _hasMetRazivod.SetActive(hasMet);
        _hasNotMetRazivod.SetActive(!hasMet);
    }
}
