/*
 * Clones panels from blueprints into a toggleable group once challenges are available, and removes
 * them when the state exits. The base class waits for availability and calls SpawnPanels once per
 * entry. Derived classes pick the blueprints and pass them to Spawn, which registers the clean-up
 * itself. Panels stay until the exit, even if the challenges become unavailable before.
 */
namespace Blastrix;

/// <summary>Base class for states that add panels to a group while challenges are available.</summary>
public abstract class ChallengePanelSpawner : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _bindGroup = new();
    /// <summary>Defaults to the group's own.</summary>
    [Authored] Transform? _spawnTransform;

    protected override void OnEnter()
    {
        base.OnEnter();
        var challenge = DS_CollectChallengeGlobal.GlobalSingle;
        if (challenge.ChallengeAvailable) SpawnPanels();
        else
        {
            challenge.onChallengeAvailableChanged += OnChallengeAvailableChanged;
            // Harmless if the handler has already removed itself, since removing an absent handler
            // does nothing.
            UntilExit(() => challenge.onChallengeAvailableChanged -= OnChallengeAvailableChanged);
        }
    }

    void OnChallengeAvailableChanged(bool isAvailable)
    {
        if (!isAvailable) return;
        // Without this, availability that goes and comes back would add a second set of panels.
        DS_CollectChallengeGlobal.GlobalSingle.onChallengeAvailableChanged -= OnChallengeAvailableChanged;
        SpawnPanels();
    }

    protected abstract void SpawnPanels();

    /// <summary>Adds the panel until the state exits.</summary>
    protected SceneObject Spawn(SceneObject blueprint)
    {
        var group = _bindGroup.Required;
        var panel = Objects.Clone(blueprint, _spawnTransform ?? group.SpawnTransform);
        panel.name = blueprint.name;
        panel.transform.ResetLocalValues();
        (panel.transform as RectTransform)?.Fill();
        // The blueprint needs an actor on its root object. It is initialized before the group gets
        // the panel, so the group never holds an unprepared one.
        panel.GetComponent<IActor>()!.InitializeIfNot();
        group.AddToggleable(panel);
        UntilExit(() =>
        {
            // The panel can be destroyed before the state exits, for example together with its
            // parent.
            if (!panel.IsAlive()) return;
            group.RemoveToggleable(panel);
            Objects.Destroy(panel);
        });
        return panel;
    }
}

/// <summary>Adds the panels that stand before a challenge.</summary>
public class State_MineChallengePanelSpawner : ChallengePanelSpawner
{
    [Authored] SceneObject _searchingPanel;
    [Authored] SceneObject _joinPanel;

    protected override void SpawnPanels()
    {
        Spawn(_searchingPanel);
        // Decided once, at the time of spawning: a challenge that ends later doesn't add the join
        // panel during this entry.
        if (DS_CollectChallengeGlobalPersistent.GlobalSingle.CurrentChallenge is null) Spawn(_joinPanel);
    }
}

/// <summary>Adds the panel that explains the challenge.</summary>
public class State_CollectChallengeInfoPanelSpawner : ChallengePanelSpawner
{
    [Authored] SceneObject _panelBlueprint;

    protected override void SpawnPanels() => Spawn(_panelBlueprint);
}
