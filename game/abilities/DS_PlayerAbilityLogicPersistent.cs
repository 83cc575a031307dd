namespace Blastrix;

/// <summary>Saves whether there is an unlocked ability that the player has not looked at yet.</summary>
public class DS_PlayerAbilityLogicPersistent : DataSet
{
    [Authored] bool _hasNewUnlockedAbilityNotification;

    public event Action<bool>? onHasNewUnlockedAbilityNotificationChanged;

    public bool HasNewUnlockedAbilityNotification
    {
        get => _hasNewUnlockedAbilityNotification;
        set => Change(ref _hasNewUnlockedAbilityNotification, value, onHasNewUnlockedAbilityNotificationChanged);
    }
}
