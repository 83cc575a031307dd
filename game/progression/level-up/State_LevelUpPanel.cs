namespace Blastrix;

/// <summary>
/// Creates a card for each level around the player's, and closes the panel when the rewards have been collected and shown.
/// </summary>
public class State_LevelUpPanel : MonoStateComponentWithCancellationToken
{
    const int MinLevelOffset = 5, MaxLevelOffset = 5;
    const float PopSeconds = 0.15f, SecondsBetweenPops = 0.1f, SecondsBeforeScroll = 0.05f, ScrollSeconds = 0.5f;

    [Authored, Resolved] DSGetter<DS_LevelUpPanel> _levelUpPanel = new();
    [Authored] AsyncEventField<ItemObtainShowRequest> _showObtainedItems = new();
    readonly List<LevelUpDisplay> _displayInstances = [];
    IPlayerExpService _playerExpService = null!;

    public DS_LevelUpPanel LevelUpPanel => _levelUpPanel.Required;

    protected override void OnGetData() => _playerExpService = GlobalServices.GetService<IPlayerExpService>();

    protected override void OnEnter()
    {
        base.OnEnter();
        _playerExpService.OnLevelUpRewardsCollected += OnRewardsCollected;
        _showObtainedItems.TryRegisterEvent(Actor, OnShowRewards, ObtainedRequestPriorities.ItemFlow + 1, "LevelUpPanel");
        SpawnRewards(_runningTokenSource!.Token).Forget(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _playerExpService.OnLevelUpRewardsCollected -= OnRewardsCollected;
        _showObtainedItems.TryUnregisterEvent(Actor);
        foreach (var card in _displayInstances) Objects.Destroy(card.sceneObject);
        _displayInstances.Clear();
        LevelUpPanel.LevelUpDisplayBlueprint.RequestRelease(this, null);
    }

    async Task SpawnRewards(CancellationToken token)
    {
        var blueprint = await LevelUpPanel.LevelUpDisplayBlueprint.RequestAsset(this, null);
        token.ThrowIfCancellationRequested();
        if (blueprint is null)
        {
            Close();
            return;
        }

        var playerLevel = _playerExpService.PlayerLevel;
        for (var level = Math.Max(playerLevel - MinLevelOffset, 0); level <= playerLevel + MaxLevelOffset; level++)
        {
            AddCard(blueprint, level);
            await Wait.Frame.For(token);
        }
        await Wait.Frame.For(token);
        await Wait.Frame.For(token);

        for (var i = 0; i < _displayInstances.Count; i++)
        {
            _ = _displayInstances[i].transform.ScaleTo(1, PopSeconds).Eased(Ease.OutBack).Delayed(i * SecondsBetweenPops);
            await Wait.Frame.For(token);
        }
        await Wait.Seconds(SecondsBeforeScroll).For(token);

        if (_displayInstances.Find(card => card.IsUnlocked && card.IsCollectable) is { } first)
            LevelUpPanel.LevelUpScrollRect.ScrollTo((RectTransform)first.transform, ScrollSeconds);
    }

    void AddCard(SceneObject blueprint, int level)
    {
        var card = Objects.Clone(blueprint, LevelUpPanel.RewardSpawn).GetComponent<LevelUpDisplay>()!;
        _displayInstances.Add(card);
        card.Configure(level);
        card.sceneObject.name = $"LevelUpDisplay_{level}";
        card.transform.LocalScale = Vector3.Zero;
    }

    // Rewards fly from a button, but the experience service does not know which one was pressed.
    void OnShowRewards(IEventContext? context, ItemObtainShowRequest request)
    {
        request.Button ??= _displayInstances.Find(card => card.WasPressed)?.CollectButton;
        _showObtainedItems.FinishOperation();
    }

    void OnRewardsCollected((List<ItemKeyProvider>, Dictionary<ItemKeyProvider, int>) collected) => Close();
    void Close() => ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
}

public class DS_LevelUpPanel : DataSet
{
    public LoadableReferenceHandlerSceneObject LevelUpDisplayBlueprint = new();
    public ScrollRectScrollTo LevelUpScrollRect;
    /// <summary>The parent of the cards.</summary>
    public Transform RewardSpawn;
}

public class MNF_LevelUpPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_LevelUpPanel> _levelUpPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _levelUpPanel.InstallField(actor);
}
