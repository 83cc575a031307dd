namespace Blastrix;

/// <summary>A path through nested tabs, such as the store and then its packs page.</summary>
public class PanelNavigationRequest(float delay, string args, params GenericKey[] tabKeys)
{
    public Action<GenericKey, IActor>? OnNavigatedToPanel;
    /// <summary>Called when the navigation ends, with true if the last panel was opened.</summary>
    public Action<bool>? OnCompleted;

    /// <summary>The panels still to open.</summary>
    public Queue<GenericKey> TabNavigationQueue { get; set; } = new(tabKeys);
    /// <summary>Seconds to wait after each panel has opened.</summary>
    public float DelayBetweenPanelNavigation { get; set; } = delay;
    /// <summary>Free text for the destination, such as the section to scroll to.</summary>
    public string NavigateArgs { get; set; } = args;

    public void EnqueueTabNavigation(GenericKey tabKey) => TabNavigationQueue.Enqueue(tabKey);
    public bool TryDequeueTabNavigation([NotNullWhen(true)] out GenericKey? tabKey) => TabNavigationQueue.TryDequeue(out tabKey);
}
