/*
 * Pays all open rewards of a chapter with one click, for both reward points and single items.
 * After a short delay the routine asks the chapter what is collectable, marks each index as
 * collected, and gathers the rewards into one pack for a single inventory save and a single panel.
 * The collection events refresh the button's visibility, including when a reward is collected
 * elsewhere.
 */
namespace Blastrix;

/// <summary>Collects all available rewards of a chapter. The button is only visible while there are any.</summary>
public class State_ItemDiscoveryPanel_CollectAllButton : DiscoveryChapterState
{
    static readonly Wait _collectDelay = Wait.Seconds(0.15f);

    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedPanel = new();
    [Authored] Button _collectAllButton;

    protected override void OnEnter()
    {
        base.OnEnter();
        UpdateButton();
        _collectAllButton.Clicked += OnClicked;
        Collected.OnRewardPointCollected += OnCollected;
        Collected.OnSingularRewardCollected += OnCollected;
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _collectAllButton.Clicked -= OnClicked;
        Collected.OnRewardPointCollected -= OnCollected;
        Collected.OnSingularRewardCollected -= OnCollected;
    }

    void OnCollected(int index) => UpdateButton();

    void UpdateButton() => _collectAllButton.sceneObject.SetActive(Chapter.HasCollectableRewards);

    void OnClicked()
    {
        // Prevents a second collection from starting during the delay. OnEnter adds the handler
        // again.
        _collectAllButton.Clicked -= OnClicked;
        StartRoutine(CollectAll());
    }

    IEnumerator CollectAll()
    {
        yield return _collectDelay;
        // Asked only after the delay, so a reward that a card has paid in the meantime is not paid
        // again.
        var (points, items) = Chapter.GetCollectableItems();
        ItemKeyProviderCountPackArray rewards = [];
        foreach (var index in points)
        {
            Collected.AddCollectedRewardPointIndex(index);
            foreach (var reward in Chapter.RewardPoints[index]) rewards.AddUnique(reward.ItemKey, reward.Count);
        }
        foreach (var index in items)
        {
            Collected.AddCollectedItemRewardIndex(index);
            rewards.AddUnique(Chapter.SingularDiscoveryRewardKey, Chapter.GetSingularRewardCount(index));
        }
        // Empty if the last open reward was collected during the delay. Nothing is saved then and
        // no panel is shown.
        if (rewards.Count == 0) yield break;

        Collected.SaveData(null);
        DefaultPlayerInventory.AddItem(rewards.Counts, saveImmediately: true);
        _obtainedPanel.Enqueue(new(rewards, Actor, _collectAllButton, ItemObtainShowRequest.RewardHeader));
    }
}
