namespace Blastrix;

/// <summary>One active boost. Containers share the instance, and only its owner updates its time and removes it.</summary>
public class BoostInstanceData
{
    public GenericKey BoostKey;
    /// <summary>The effect to show on the unit.</summary>
    public SceneObject? ActorBlueprintToSpawn;
    /// <summary>A note for content authors.</summary>
    public string Identifier = "";
    public string ObtainedPanelDescription = "";
    public bool IsTimeLimited;
    /// <summary>In seconds, like <see cref="RemainingTime"/>.</summary>
    public float MaxDuration;

    public float RemainingTime { get; set; }
    /// <summary>True if an item of the player's gives it for good. Some chambers also lend boosts without a time limit.</summary>
    public bool IsOwned { get; set; }

    public BoostInstanceData CreateInstanceCopy() => (BoostInstanceData)MemberwiseClone();

    /// <summary>A routine that ends when the time is up. The time stops while a panel covers the run, but not at the base.</summary>
    public IEnumerator CountDown()
    {
        while (RemainingTime > 0)
        {
            yield return null;
            if (!BrixGameStateProvider.IsPlayerReleased || !PlayArea.IsCovered) RemainingTime -= Clock.Delta;
        }
    }
}

/// <summary>One kind of boost. It is active while it has at least one instance.</summary>
public class BoostTypeData
{
    public GenericKey BoostKey;
    /// <summary>The global container uses it for instances without a description.</summary>
    public string DefaultObtainedPanelDescription = "";
    SceneObject? _activeActorBlueprint;

    public event Action<bool>? OnBoostActiveStateChanged;
    /// <summary>Raised with the type, the old blueprint and the new one.</summary>
    public event Action<BoostTypeData, SceneObject?, SceneObject?>? OnActiveActorBlueprintChanged;

    public List<BoostInstanceData> ActiveBoosts { get; } = [];
    public bool IsActive => ActiveBoosts.Count > 0;
    public bool HasInfiniteInstance => ActiveBoosts.Exists(static instance => !instance.IsTimeLimited);

    /// <summary>The remaining seconds of the longest timed instance, at least 0.</summary>
    public float LongestRemainingTime
    {
        get
        {
            var longest = 0f;
            foreach (var instance in ActiveBoosts)
                if (instance.IsTimeLimited) longest = MathF.Max(longest, instance.RemainingTime);
            return longest;
        }
    }

    /// <summary>The effect of the first instance that has one.</summary>
    public SceneObject? ActiveActorBlueprint
    {
        get => _activeActorBlueprint;
        set
        {
            var old = _activeActorBlueprint;
            if (old == value) return;
            _activeActorBlueprint = value;
            OnActiveActorBlueprintChanged?.Invoke(this, old, value);
        }
    }

    public bool AddActiveBoost(BoostInstanceData instance)
    {
        if (ActiveBoosts.Contains(instance)) return false;
        ActiveBoosts.Add(instance);
        if (ActiveBoosts.Count == 1) OnBoostActiveStateChanged?.Invoke(true);
        UpdateActiveActorBlueprint();
        return true;
    }

    public bool RemoveActiveBoost(BoostInstanceData instance)
    {
        if (!ActiveBoosts.Remove(instance)) return false;
        UpdateActiveActorBlueprint();
        if (ActiveBoosts.Count == 0) OnBoostActiveStateChanged?.Invoke(false);
        return true;
    }

    public void UpdateActiveActorBlueprint() =>
        ActiveActorBlueprint = ActiveBoosts.Find(static instance => instance.ActorBlueprintToSpawn is not null)?.ActorBlueprintToSpawn;
}

/// <summary>Gives a panel the variable with the boost that it shows.</summary>
public class MNF_BoostInstanceVar : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<RefVar<BoostInstanceData>> _boostInstance = new();

    public override void OnInstallManifestData(IActor? actor) => _boostInstance.InstallField(actor);
}
