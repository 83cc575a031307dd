/*
 * Records what the player does in each run as one journey entry. The base class listens for
 * release and rebase from the start of the game mode until destruction, and on release fetches the
 * stat pack of the current attempt. The derived recorder takes a snapshot at release, adds up
 * experience while the run lasts, and at rebase fills in the totals and stores the entry. Consent
 * is checked at release and whenever the consent flow closes; without it there is no active entry,
 * and the later steps do nothing.
 */
namespace Blastrix;

/// <summary>Base class for recorders that act at the start and the end of each run.</summary>
public abstract class PlayerJourneyBase : AmbrelGameModeBehaviour
{
    protected IActor? PlayerActor { get; private set; }
    protected AttemptStatPack? AttemptStatPack { get; private set; }
    /// <summary>
    /// Read live from the progression, so it can change during a run; the stat pack and the entry
    /// both keep the value read at release.
    /// </summary>
    protected static int AttemptCount => GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelIndex;
    protected static DS_PlayerJourney PlayerJourney => DS_PlayerJourney.GlobalSingle;
    protected static double TotalPlayTime => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration;

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        PlayerActor = BRIXPlayerHelper_Blastrix.BlastrixActor;
        BrixGameStateEventProvider.OnReleased += OnReleased;
        BrixGameStateEventProvider.OnRebased += OnRebased;
    }

    /// <summary>
    /// The events are static, so a recorder that stayed subscribed would be kept alive and still be
    /// called after its destruction.
    /// </summary>
    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        BrixGameStateEventProvider.OnReleased -= OnReleased;
        BrixGameStateEventProvider.OnRebased -= OnRebased;
    }

    protected virtual void OnRebased() { }
    protected virtual void OnReleased() =>
        AttemptStatPack = GlobalDataSets.GetDataSet<DS_AttemptStatPersistent>().GetOrAddStat(AttemptCount);

    protected static int GetCoinCount() => DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory();

    /// <summary>
    /// The attribute must exist in the global set, since a missing one would fail on the null
    /// result.
    /// </summary>
    protected static int GetUpgradeLevel(BlastrixAttributeType attributeType) =>
        DS_BlastrixAttributes.GlobalSingle.GetAttribute(attributeType)!.GetCountInDefaultInventory();
}

/// <summary>Records each run, if the player allows statistics. Without the player's consent, the old records are deleted too.</summary>
public class PlayerJourney_ReleaseState : PlayerJourneyBase
{
    [Authored] ItemKeyProvider _sonarAbilityKey;
    [Authored] ItemKeyProvider _jumpAbilityKey;
    [Authored] ItemKeyProvider _hookAbilityKey;
    [Authored] ItemKeyProvider _flyAbilityKey;
    float _startDepth;
    int _startCoin;
    /// <summary>
    /// Null while no run is being recorded: before the first release, or when consent is missing or
    /// withdrawn.
    /// </summary>
    JourneyReleaseState? _activeJourneyReleaseState;
    IPlayerExpService _playerExpService = null!;
    DS_UserConsent? _consent;

    static bool HasConsent => DS_UserConsent_Persistent.GlobalSingle.AnalyticsConsentGranted;

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        _playerExpService = GlobalServices.GetService<IPlayerExpService>();
        _consent = DS_UserConsent.GlobalSingle;
        _consent.OnUserConsentFlowClosed += FollowConsent;
        // Consent may already be missing when the mode starts, so the old records go now instead
        // of when the flow next closes.
        FollowConsent();
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        // Null means that the mode never started. The service is assigned before the consent, so
        // past this line it is set too.
        if (_consent is null) return;
        _consent.OnUserConsentFlowClosed -= FollowConsent;
        _playerExpService.OnExpGained -= OnExpGained;
    }

    void FollowConsent()
    {
        // Consent given in the middle of a run starts nothing here; recording begins with the next
        // release.
        if (HasConsent) return;
        _activeJourneyReleaseState = null;
        PlayerJourney.Clear();
    }

    protected override void OnReleased()
    {
        base.OnReleased();
        _activeJourneyReleaseState = !HasConsent ? null : new()
        {
            Attempt = AttemptCount,
            StartPlayTime = TotalPlayTime,
            PowerUpgradeLevel = GetUpgradeLevel(BlastrixAttributeType.Power),
            CountUpgradeLevel = GetUpgradeLevel(BlastrixAttributeType.CountMultiplier),
            CargoUpgradeLevel = GetUpgradeLevel(BlastrixAttributeType.Cargo),
            PlayerLevel = _playerExpService.PlayerLevel,
        };
        _startDepth = MathF.Abs(PlayerActor!.MovementTransform.Position.Y);
        _startCoin = GetCoinCount();
        // Removing first leaves a single subscription if two releases come without a rebase
        // between them, otherwise each gain would count twice.
        _playerExpService.OnExpGained -= OnExpGained;
        _playerExpService.OnExpGained += OnExpGained;
    }

    protected override void OnRebased()
    {
        base.OnRebased();
        _playerExpService.OnExpGained -= OnExpGained;
        // Experience is already disconnected above, so gains after the rebase stay out of the
        // entry even when this returns early.
        if (_activeJourneyReleaseState is not { } run || AttemptStatPack is not { } stats) return;
        run.CollectedCoin = GetCoinCount() - _startCoin;
        run.CollectedMineCount = stats.CollectedMineCount;
        run.CollectedItems = []; // the last one may be being saved
        foreach (var (item, count) in stats.CollectedTerrainSpawnedChestCounts) run.CollectedItems[item] = count;
        foreach (var (item, count) in stats.CollectedTerrainSpawnedItemGiverCounts) run.CollectedItems[item] = count;
        // Fossils and artifacts come without counts, so each one is entered as 1.
        foreach (var fossil in stats.CollectedFossils) run.CollectedItems[fossil] = 1;
        foreach (var artifact in stats.CollectedArtifacts) run.CollectedItems[artifact] = 1;
        run.BombUsageCount = stats.UsedBombCount;
        run.MaxDepth = stats.MaxDepth;
        // Both depths are positive distances: a start at height -3 and a maximum depth of 40 give
        // a change of 37.
        run.DepthChange = run.MaxDepth - _startDepth;
        run.SonarUsageCount = UsesOf(_sonarAbilityKey);
        run.JumpUsageCount = UsesOf(_jumpAbilityKey);
        run.HookUsageCount = UsesOf(_hookAbilityKey);
        run.FlyUsageCount = UsesOf(_flyAbilityKey);
        run.EndPlayTime = TotalPlayTime;
        PlayerJourney.AddReleaseState(run);

        // An ability that was not used has no entry in the dictionary and counts as 0.
        int UsesOf(ItemKeyProvider ability) => stats.UsedAbilityDictionary.GetValueOrDefault(ability.MinimizedKey);
    }

    void OnExpGained(int amount)
    {
        if (_activeJourneyReleaseState is { } run) run.GainedExp += amount;
    }
}
